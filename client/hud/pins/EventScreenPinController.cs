using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

public enum EventPin { Explosion, Death, Helicopter }

/// <summary>Points for a moment to where something was heard. A player who sees the place needs no pin.</summary>
public sealed class EventScreenPinController : ScreenPinController
{
    const float GoSeconds = .5f;

    Vector3 place;
    float _elapsedTime;
    bool _isFadingOut;

    public required EventPin Kind { get; init; }
    public float _duration { get; init; } = 3;

    /// <summary>The distance is rounded to a multiple of this: a player who only hears an event doesn't know exactly how far away it is.</summary>
    public int _roundDistanceToNearest { get; init; } = 50;

    protected override Vector3? Target => place;
    protected override Vector2 LabelSide => new(0, 1);

    (int Icon, Color Color) Look => Kind switch
    {
        EventPin.Explosion => (Icon.Bomb, Theme.Accent),
        EventPin.Death => (Icon.Skull, Theme.Danger),
        _ => (Icon.Helicopter, Theme.Text),
    };

    public static EventScreenPinController Build(EventPin kind, Vector3 place)
    {
        var pin = new EventScreenPinController
        {
            Kind = kind, place = place, TargetWorldOffset = new(0, 1, 0), _minMaxScale = new(.6f, 1), _minMaxDisplayDistance = new(10, 70),
        };
        pin.Dress();
        return pin;
    }

    public void FadeOut()
    {
        if (_isFadingOut) return;
        _isFadingOut = true;
        Tweens.Kill(_content);
        _content.Scale(0, GoSeconds).Ease(Ease.InBack).OnComplete(Node.Destroy);
    }

    protected override void OnEnabled() => PopIn();

    protected override void OnFrame()
    {
        if ((_elapsedTime += RaidPause.Delta) >= _duration) FadeOut();
    }

    protected override void SwitchToInsideScreenState() => FadeOut();

    protected override void PaintAtEdge(Painter paint, Vector2 centre)
    {
        var (icon, color) = Look;
        Pin.Draw(paint, centre, Direction, color);
        paint.Icon(icon, Theme.MediumIcon, centre, Theme.Text);
        var rounded = (int)MathF.Ceiling(Distance / _roundDistanceToNearest) * _roundDistanceToNearest;
        Pin.DrawWords(paint, centre + new Vector2(0, Pin.Radius + 22), $"~{rounded}m", Theme.Text);
    }
}
