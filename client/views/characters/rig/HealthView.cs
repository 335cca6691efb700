/*
 * Copies the predicted health of the entity into a text, and writes only when the number has
 * changed.
 */
namespace Draskel.Client;

/// <summary>Writes the health of the entity above it as a number.</summary>
public sealed class HealthView : SessionCallbacks
{
    private EntityView? _entityView;
    /// <summary>
    /// Null until the first write, so even a first value of 0 is shown.
    /// </summary>
    private int? _shown;

    public required Text HpText { get; init; }

    protected override void OnStarted() => _entityView = Node.InParents<EntityView>();

    protected override void OnViewUpdate(Game game)
    {
        if (_entityView == null || !game.Predicted.TryGet(_entityView.Entity, out Health health) || health.CurrentValue == _shown) return;
        _shown = health.CurrentValue;
        HpText.Value = $"{_shown}";
    }
}
