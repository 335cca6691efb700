using Draskel.Engine.Drawing;

namespace Draskel.Client;

/// <summary>The pin of a player or bot: his name, his health, and what he calls out.</summary>
public abstract class PlayerPinController : ScreenPinController
{
    // `OverPlate`: how high words stand above the foot of the name's plate. `OverWords`: how high they stand above other words.
    protected const float OverPlate = 66, OverWords = 36;

    static readonly At plate = At.Middle(0, 22, 96, 44), plateWithWords = At.Middle(0, 41, 160, 82);

    float armor;
    bool isCovered;

    /// <summary>Whether the pin is hidden because the player is still on the rope, has left the raid, or executes another player.</summary>
    bool isAway = true;

    protected HealthDisplayer _healthDisplayer { get; } = new() { _alwaysVisible = true };
    protected BarkDisplayer _barkDisplayer { get; } = new();
    protected string _pseudo { get; private set; } = "";
    protected EntityHandle Entity => _targetView!.Entity;
    protected bool IsDead { get; private set; }

    /// <summary>The player is dead, and isn't being revived.</summary>
    public bool IsLost { get; private set; }

    public override bool IsDue => !isAway && !isCovered;

    protected override bool IsInSight => _targetTransform.OrNone() is { } figure
        && CameraRig.Game.ToViewport(figure.Position + Vector3.UnitY) is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 };

    /// <summary>Whether words over the player's name say that he is busy with something.</summary>
    protected virtual bool IsBusy => false;

    /// <summary>Whether the pin would cover a hint over the local player's own head. Then the pin is hidden.</summary>
    protected bool IsUponHint => IsUpon(ScreenPinsManager.Instance!.Hint);

    protected UiRect Dress(EntityView view)
    {
        SetTargetEntityView(view);
        _healthDisplayer.SetEntityView(view);
        var pin = Dress();
        pin.Add(_healthDisplayer);
        return pin;
    }

    /// <summary>Whether this pin shows the bark now.</summary>
    protected abstract bool ShowsBark { get; }

    protected override void OnCreated() => SimulationEvents.Subscribe<EventPlayerBarked>(this, barked =>
    {
        if (barked.Source == Entity && ShowsBark) _barkDisplayer.Show(barked.BarkType);
    });

    protected override void OnViewUpdate(Game game)
    {
        if (_pseudo.Length == 0) _pseudo = GameManager.Instance?.GetName(Entity) is { Length: > 0 } name ? name : "Bot";
        IsDead = game.Verified.IsDead(Entity);
        IsLost = game.Verified.IsDeadForGood(Entity);
        armor = ArmorDisplayer.ShareOf(game.Verified, Entity);
        isAway = game.Verified.Global.TimeSpentInRaid.ToFloat() < PlayerView.SecondsOfLanding
            || game.Verified.IsAboard(Entity)
            || !IsDead && GameManager.Instance?.GetPlayerView(Entity)?.CharacterView.IsBusy(CharacterView.Busy.Executing) == true;
        base.OnViewUpdate(game);
        isCovered = false;
        if (State != PinState.INSIDE_SCREEN || isLocal) return;
        Covered.Place(IsBusy ? plateWithWords : plate);
        isCovered = ScreenPinsManager.Instance!.IsCovered(Covered) || IsUponHint || IsUpon(ScreenPinsManager.Instance.Ring);
    }

    bool IsUpon(UiRect told) => told.Active && RectOverlaps(told, Covered, out _, 0, 0);

    protected void PaintPlate(Painter paint, Vector2 foot, Color color) =>
        Pin.DrawPlate(paint, foot, _pseudo, _healthDisplayer.GetFillAmount(), _healthDisplayer.GetDelayedFillAmount(), armor, color);
}
