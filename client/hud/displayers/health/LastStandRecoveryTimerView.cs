/*
 * Fills a ring with the progress of the revival, and plays two effects according to the
 * character's state, which the base class hands over in each late frame.
 */
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>How far the revival of a character who is down has come.</summary>
public sealed class LastStandRecoveryTimerView : LastStandTimerView
{
    private bool _wasDown;

    public ParticleEffect HealEffect { get; } = new() { Look = EffectLooks.Healing, Loop = true };
    public ParticleEffect RecoverEffect { get; } = new() { Look = EffectLooks.Revived };

    protected override bool IsDue(in LastStand fallen) => true;

    /// <summary>
    /// Runs even while the ring is hidden, so the effects don't depend on it.
    /// </summary>
    protected override void OnFollowed(in LastStand state, bool isDown)
    {
        var isHelped = isDown && state.IsRecovering;
        if (isHelped && !HealEffect.IsPlaying) HealEffect.Play();
        else if (!isHelped && HealEffect.IsPlaying) HealEffect.Stop();

        // isDown is false once he is getting up, so _wasDown is still true only in the first such
        // frame, and the effect plays once.
        if (_wasDown && state.IsGettingUp) RecoverEffect.Play();
        _wasDown = isDown;
    }

    protected override void Read(in LastStand state) => SetFillAmount(Share(state.RecoveryTimer.ToFloat(), state.RecoveryDuration.ToFloat()));

    protected override void Paint(Painter paint, Rect area)
    {
        paint.Glass(area, area.Height / 2);
        paint.Arc(area.Centre, area.Height / 2, Theme.Gauge, FillAmount, Theme.Good);
        if (HealEffect.IsPlaying) paint.Icon(Icon.Heart, Theme.MediumIcon, area.Centre, Theme.Good);
    }
}
