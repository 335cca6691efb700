using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// How far the helper of somebody who is down has come.
public sealed class LastStandRecoveryTimerView : LastStandTimerView
{
    public ParticleEffect _healEffect { get; } = new() { Look = EffectLooks.Healing, Loop = true };
    public ParticleEffect _recoverEffect { get; } = new() { Look = EffectLooks.Revived };

    public void PlayHealEffect() => _healEffect.Play();
    public void StopHealEffect() => _healEffect.Stop();

    public void Hide(bool showEffect, float duration)
    {
        StopHealEffect();
        if (showEffect) _recoverEffect.Play();
        Shrink(duration);
    }

    protected override void OnCreated()
    {
        Hear<EventLastStandStarted>(static e => e.Source, _ => Show());
        Hear<EventStartedRecoveringFromLastStand>(static e => e.Source, _ => PlayHealEffect());
        Hear<EventStoppedRecoveringFromLastStand>(static e => e.Source, _ => StopHealEffect());
        Hear<EventRecoveredFromLastStand>(static e => e.Source, _ => Hide(showEffect: true, PopSeconds));
        Hear<EventKilled>(static e => e.character, _ => Hide(showEffect: false, PopSeconds));
        base.OnCreated();
    }

    protected override void OnBound()
    {
        if (Q.FV.TryGet(_entityRef, out LastStand state) && state.IsActive && !state.IsGettingUp) Show();
    }

    protected override void Read(in LastStand state) => SetFillAmount(Share(state.RecoveryTimer, state.RecoveryDuration));

    protected override void Paint(Painter paint, Rect area)
    {
        paint.Glass(area, area.Height / 2);
        paint.Arc(area.Centre, area.Height / 2, Theme.Gauge, FillAmount, Theme.Good);
        if (_healEffect.IsPlaying) paint.Icon(Icon.Heart, Theme.MediumIcon, area.Centre, Theme.Good);
    }
}
