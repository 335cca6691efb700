using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>How far the revival of a character who is down has come.</summary>
public sealed class LastStandRecoveryTimerView : LastStandTimerView
{
    bool wasDown;

    public ParticleEffect _healEffect { get; } = new() { Look = EffectLooks.Healing, Loop = true };
    public ParticleEffect _recoverEffect { get; } = new() { Look = EffectLooks.Revived };

    protected override bool IsDue(in LastStand fallen) => true;

    protected override void OnFollowed(in LastStand state, bool isDown)
    {
        var isHelped = isDown && state.IsRecovering;
        if (isHelped && !_healEffect.IsPlaying) _healEffect.Play();
        else if (!isHelped && _healEffect.IsPlaying) _healEffect.Stop();

        if (wasDown && state.IsGettingUp) _recoverEffect.Play();
        wasDown = isDown;
    }

    protected override void Read(in LastStand state) => SetFillAmount(Share(state.RecoveryTimer.ToFloat(), state.RecoveryDuration.ToFloat()));

    protected override void Paint(Painter paint, Rect area)
    {
        paint.Glass(area, area.Height / 2);
        paint.Arc(area.Centre, area.Height / 2, Theme.Gauge, FillAmount, Theme.Good);
        if (_healEffect.IsPlaying) paint.Icon(Icon.Heart, Theme.MediumIcon, area.Centre, Theme.Good);
    }
}
