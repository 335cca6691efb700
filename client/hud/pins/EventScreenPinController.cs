using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

public enum EventPin { Explosion, Death, Helicopter }

/// <summary>Points for a moment to where something was heard. A player who sees the place needs no pin.</summary>
public sealed class EventScreenPinController : ScreenPinController
{
    private const float GoSeconds = .5f;

    private Vector3 _place;
    private float _elapsedTime;
    private bool _isFadingOut;

    public required EventPin Kind { get; init; }
    public float Duration { get; init; } = 3;

    /// <summary>The distance is rounded to a multiple of this: a player who only hears an event doesn't know exactly how far away it is.</summary>
    public int RoundDistanceToNearest { get; init; } = 50;

    protected override Vector3? Target => _place;
    protected override Vector2 LabelSide => new(0, 1);

    private (int Icon, Color Color) Look => Kind switch
    {
        EventPin.Explosion => (Icon.Bomb, Theme.Accent),
        EventPin.Death => (Icon.Skull, Theme.Danger),
        _ => (Icon.Helicopter, Theme.Text),
    };

    public static EventScreenPinController Build(EventPin kind, Vector3 place)
    {
        var pin = new EventScreenPinController
        {
            Kind = kind, _place = place, TargetWorldOffset = new(0, 1, 0), MinMaxScale = new(.6f, 1), MinMaxDisplayDistance = new(10, 70),
        };
        pin.Dress();
        return pin;
    }

    public void FadeOut()
    {
        if (_isFadingOut) return;
        _isFadingOut = true;
        Tweens.Kill(Content);
        Content.Scale(0, GoSeconds).Ease(Ease.InBack).OnComplete(Node.Destroy);
    }

    protected override void OnEnabled() => PopIn();

    protected override void OnFrame()
    {
        if ((_elapsedTime += RaidPause.Delta) >= Duration) FadeOut();
    }

    protected override void SwitchToInsideScreenState() => FadeOut();

    protected override void PaintAtEdge(Painter paint, Vector2 centre)
    {
        var (icon, color) = Look;
        Pin.Draw(paint, centre, Direction, color);
        paint.Icon(icon, Theme.MediumIcon, centre, Theme.Text);
        var rounded = (int)MathF.Ceiling(Distance / RoundDistanceToNearest) * RoundDistanceToNearest;
        Pin.DrawWords(paint, centre + new Vector2(0, Pin.Radius + 22), $"~{rounded}m", Theme.Text);
    }
}
