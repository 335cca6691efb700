namespace Draskel.Client;

/// <summary>Writes the health of the entity above it as a number.</summary>
public sealed class HealthView : SessionCallbacks
{
    EntityView? _entityView;
    int? shown;

    public required Text _hpText { get; init; }

    protected override void OnStarted() => _entityView = Node.InParents<EntityView>();

    protected override void OnViewUpdate(Game game)
    {
        if (_entityView == null || !game.Predicted.TryGet(_entityView.Entity, out Health health) || health.CurrentValue == shown) return;
        shown = health.CurrentValue;
        _hpText.Value = $"{shown}";
    }
}
