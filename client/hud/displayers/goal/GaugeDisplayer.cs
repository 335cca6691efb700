using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A bar that makes a sound while it fills: the fuller it is, the higher the sound.</summary>
public sealed class GaugeDisplayer : Graphic
{
    private float _lastAudioPlayTime = float.NegativeInfinity;

    public GaugeDisplayer() => HitTarget = false;

    /// <summary>At least how long between two sounds, in seconds.</summary>
    public float AudioPlayMinDelay { get; init; } = .05f;

    /// <summary>The sound's pitch when the bar is empty, and when it is full.</summary>
    public Vector2 AudioClipPitchBounds { get; init; } = new(.8f, 1.6f);
    public AudioSource? AudioSource { get; init; }
    public float Fill { get; private set; }

    /// <summary>How full the bar was before it last grew. What has been added since then is drawn paler.</summary>
    public float Before { get; set; } = 1;

    public void SetFillAmount(float fillAmount, bool playSound)
    {
        Fill = Math.Clamp(fillAmount, 0, 1);
        if (!playSound || AudioSource?.Clip is not { } clip || Clock.Time - _lastAudioPlayTime <= AudioPlayMinDelay) return;
        AudioSource.Pitch = float.Lerp(AudioClipPitchBounds.X, AudioClipPitchBounds.Y, Fill);
        AudioSource.PlayOnce(clip);
        _lastAudioPlayTime = Clock.Time;
    }

    protected override void Paint(Painter paint, Rect area) => Bar.Draw(paint, area, MathF.Min(Before, Fill), Theme.Accent, ghost: Fill);
}
