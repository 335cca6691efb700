using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The bubble of a call. It turns in, stays to be read, and turns away.</summary>
public sealed class BarkDisplayer
{
    const float InSeconds = .25f, Seconds = 2.5f, OutSeconds = .125f, Punch = .1f;

    double shownAt = double.NegativeInfinity;
    SquadCall bark;

    public bool IsShown => Age < Seconds + OutSeconds;
    public string Prompt => bark.Text;

    float Age => (float)(Clock.SinceStart - shownAt);

    /// <summary>Shows this bark in place of the one before.</summary>
    public void Show(BarkType type)
    {
        bark = ScreenPinsManager.GetBarkData(type).look;
        shownAt = Clock.SinceStart;
    }

    public void Paint(Painter paint, Vector2 centre)
    {
        if (!IsShown) return;
        var turn = Age < InSeconds ? .25f * (1 - Age / InSeconds) : Math.Clamp((Age - Seconds) / OutSeconds, 0, 1) * .5f;
        var size = 1 + Punch * Easing.Pulse(Math.Clamp(Age / InSeconds, 0, 1));
        using var turned = paint.Scaled(centre, MathF.Max(.01f, MathF.Cos(MathF.PI * turn)) * size, size);
        Pin.DrawBark(paint, centre, bark);
    }
}
