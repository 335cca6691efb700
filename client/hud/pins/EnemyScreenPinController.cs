using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The pin of another team's player who is near. Hidden players have none.</summary>
public sealed class EnemyScreenPinController : PlayerPinController
{
    private bool _isHidden, _isDown;

    protected override bool ShowsBark => State == PinState.InsideScreen;
    protected override Vector2 LabelSide => new(0, 1);
    public override bool IsDue => base.IsDue && !_isHidden && !IsDead;

    public static EnemyScreenPinController Build(EntityView view)
    {
        var pin = new EnemyScreenPinController
        {
            TargetWorldOffset = new(0, 2.4f, 0), MinMaxScale = new(.7f, 1), MinMaxDisplayDistance = new(6, 20),
        };
        pin.Dress(view);
        return pin;
    }

    protected override void OnViewUpdate(Game game)
    {
        _isHidden = game.Verified.TryGet(Entity, out Target target) && !target.IsVisible(game.Verified);
        _isDown = game.Verified.TryGet(Entity, out LastStand fall) && fall.IsActive && !fall.IsGettingUp;
        base.OnViewUpdate(game);
    }

    protected override void PaintInside(Painter paint, Vector2 centre)
    {
        // The name's plate is hidden while the player is down: the ring that counts his last seconds stands at the same place.
        if (!_isDown) PaintPlate(paint, centre, Theme.Danger);
        BarkDisplayer.Paint(paint, centre - new Vector2(0, OverPlate + 8));
    }

    protected override void PaintAtEdge(Painter paint, Vector2 centre)
    {
        Pin.Draw(paint, centre, Direction, Theme.Danger);
        paint.Icon(Icon.Person, Theme.MediumIcon, centre, Theme.Text);

        // Draws the name in its full size, so that it stays readable: the pin itself shrinks when the player is far away.
        using var readable = paint.Scaled(centre + new Vector2(0, Pin.Radius + 11), 1 / Node.LocalScale.X);
        PaintPlate(paint, centre + new Vector2(0, Pin.Radius + 54), Theme.Danger);
    }
}
