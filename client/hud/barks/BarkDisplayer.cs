using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The bubble of a call. It turns in, stays to be read, and turns away.</summary>
public sealed class BarkDisplayer
{
    private const float InSeconds = .25f, Seconds = 2.5f, OutSeconds = .125f, Punch = .1f;

    private double _shownAt = double.NegativeInfinity;
    private SquadCall _bark;

    public bool IsShown => Age < Seconds + OutSeconds;
    public string Prompt => _bark.Text;

    private float Age => (float)(Clock.SinceStart - _shownAt);

    /// <summary>Shows this bark in place of the one before.</summary>
    public void Show(BarkType type)
    {
        _bark = ScreenPinsManager.GetBarkData(type).Look;
        _shownAt = Clock.SinceStart;
    }

    public void Paint(Painter paint, Vector2 centre)
    {
        if (!IsShown) return;
        var turn = Age < InSeconds ? .25f * (1 - Age / InSeconds) : Math.Clamp((Age - Seconds) / OutSeconds, 0, 1) * .5f;
        var size = 1 + Punch * Easing.Pulse(Math.Clamp(Age / InSeconds, 0, 1));
        using var turned = paint.Scaled(centre, MathF.Max(.01f, MathF.Cos(MathF.PI * turn)) * size, size);
        Pin.DrawBark(paint, centre, _bark);
    }
}
