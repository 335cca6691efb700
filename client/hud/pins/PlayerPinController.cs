using Draskel.Engine.Drawing;

namespace Draskel.Client;

/// <summary>The pin of a player or bot: his name, his health, and what he calls out.</summary>
public abstract class PlayerPinController : ScreenPinController
{
    // `OverPlate`: how high words stand above the foot of the name's plate. `OverWords`: how high they stand above other words.
    protected const float OverPlate = 66, OverWords = 36;

    private static readonly At Plate = At.Middle(0, 22, 96, 44), PlateWithWords = At.Middle(0, 41, 160, 82);

    private float _armor;
    private bool _isCovered;

    /// <summary>Whether the pin is hidden because the player is still on the rope, has left the raid, or executes another player.</summary>
    private bool _isAway = true;

    protected HealthDisplayer HealthDisplayer { get; } = new() { AlwaysVisible = true };
    protected BarkDisplayer BarkDisplayer { get; } = new();
    protected string Pseudo { get; private set; } = "";
    protected EntityHandle Entity => TargetView!.Entity;
    protected bool IsDead { get; private set; }

    /// <summary>The player is dead, and isn't being revived.</summary>
    public bool IsLost { get; private set; }

    public override bool IsDue => !_isAway && !_isCovered;

    protected override bool IsInSight => TargetTransform.OrNone() is { } figure
        && CameraRig.Game.ToViewport(figure.Position + Vector3.UnitY) is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 };

    /// <summary>Whether words over the player's name say that he is busy with something.</summary>
    protected virtual bool IsBusy => false;

    /// <summary>Whether the pin would cover a hint over the local player's own head. Then the pin is hidden.</summary>
    protected bool IsUponHint => IsUpon(ScreenPinsManager.Instance!.Hint);

    protected UiRect Dress(EntityView view)
    {
        SetTargetEntityView(view);
        HealthDisplayer.SetEntityView(view);
        var pin = Dress();
        pin.Add(HealthDisplayer);
        return pin;
    }

    /// <summary>Whether this pin shows the bark now.</summary>
    protected abstract bool ShowsBark { get; }

    protected override void OnCreated() => SimulationEvents.Subscribe<EventPlayerBarked>(this, barked =>
    {
        if (barked.Source == Entity && ShowsBark) BarkDisplayer.Show(barked.BarkType);
    });

    protected override void OnViewUpdate(Game game)
    {
        if (Pseudo.Length == 0) Pseudo = GameManager.Instance?.GetName(Entity) is { Length: > 0 } name ? name : "Bot";
        IsDead = game.Verified.IsDead(Entity);
        IsLost = game.Verified.IsDeadForGood(Entity);
        _armor = ArmorDisplayer.ShareOf(game.Verified, Entity);
        _isAway = game.Verified.Global.TimeSpentInRaid.ToFloat() < PlayerView.SecondsOfLanding
            || game.Verified.IsAboard(Entity)
            || !IsDead && GameManager.Instance?.GetPlayerView(Entity)?.CharacterView.IsBusy(CharacterView.Busy.Executing) == true;
        base.OnViewUpdate(game);
        _isCovered = false;
        if (State != PinState.InsideScreen || IsLocal) return;
        Covered.Place(IsBusy ? PlateWithWords : Plate);
        _isCovered = ScreenPinsManager.Instance!.IsCovered(Covered) || IsUponHint || IsUpon(ScreenPinsManager.Instance.Ring);
    }

    private bool IsUpon(UiRect told) => told.Active && RectOverlaps(told, Covered, out _, 0, 0);

    protected void PaintPlate(Painter paint, Vector2 foot, Color color) =>
        Pin.DrawPlate(paint, foot, Pseudo, HealthDisplayer.GetFillAmount(), HealthDisplayer.GetDelayedFillAmount(), _armor, color);
}
