using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// A ring over somebody who is down.
public abstract class LastStandTimerView : EntityDisplayer
{
    protected const float PopSeconds = .25f;

    public bool IsVisible { get; private set; }
    public float FillAmount { get; private set; }

    /// What pops in and out. The view itself stays awake: it has to hear of the next fall.
    protected UiRect Ring { get; } = new UiRect("Ring", At.Full()).Inactive();

    /// Both rings and their effects, to be put into a character's view.
    public static Node BuildBoth(float height = 2.2f)
    {
        var recovery = new LastStandRecoveryTimerView();
        var canvas = HudParts.Above("Rings", height, new(84));
        canvas.Add(recovery.Dress(At.Full()));
        canvas.Add(new LastStandDeathCountdownView().Dress(At.Full(10)));
        return new("Last stand") { canvas, new Node("Healing") { recovery._healEffect }, new Node("Recovered") { recovery._recoverEffect } };
    }

    public void SetFillAmount(float value) => FillAmount = Math.Clamp(value, 0, 1);

    public void Show()
    {
        IsVisible = true;
        Ring.PopIn(PopSeconds);
    }

    protected abstract void Read(in LastStand state);
    protected abstract void Paint(Painter paint, Rect area);

    protected virtual UiRect Dress(At at)
    {
        Ring.Add(HudParts.Drawing(Paint));
        return new(GetType().Name, at) { this, Ring };
    }

    protected void Shrink(float duration)
    {
        Tweens.Kill(Ring);
        Ring.Scale(0, duration).Ease(Ease.InBack).OnComplete(() => IsVisible = Ring.Active = false);
    }

    protected static float Share(Fixed part, Fixed whole) => whole == 0 ? 0 : part.ToFloat() / whole.ToFloat();

    protected override void OnLateFrame()
    {
        if (IsVisible && Q.IsRunning && Q.FV.TryGet(_entityRef, out LastStand state)) Read(state);
    }
}

/// How long he still has, while nobody helps him.
public sealed class LastStandDeathCountdownView : LastStandTimerView
{
    int seconds = -1;

    public Text _countdownText { get; } = HudParts.Label(Theme.Label);

    public void Hide(float duration) => Shrink(duration);

    public void SetCountdownText(string text)
    {
        if (text == _countdownText.Value) return;
        _countdownText.Value = text;
        _countdownText.Node.Punch(.1f, PopSeconds, 10, 1);
    }

    protected override UiRect Dress(At at)
    {
        Ring.Add(new UiRect("Seconds", At.Full()) { _countdownText });
        return base.Dress(at);
    }

    protected override void OnCreated()
    {
        Hear<EventLastStandStarted>(static e => e.Source, _ => OnFallen());
        Hear<EventStartedRecoveringFromLastStand>(static e => e.Source, _ => Hide(PopSeconds));
        Hear<EventStoppedRecoveringFromLastStand>(static e => e.Source, _ => Show());
        Hear<EventRecoveredFromLastStand>(static e => e.Source, _ => Hide(PopSeconds));
        Hear<EventKilled>(static e => e.character, _ => Hide(PopSeconds));
        base.OnCreated();
    }

    protected override void OnBound()
    {
        if (Q.FV.TryGet(_entityRef, out LastStand state) && state.IsActive && !state.IsGettingUp) OnFallen();
    }

    protected override void Read(in LastStand state)
    {
        SetFillAmount(Share(state.DeathCountDown, state.DelayBeforeDeath));
        var left = (int)MathF.Ceiling(state.DeathCountDown.ToFloat());
        if (left != seconds) SetCountdownText($"{seconds = left}");
    }

    protected override void Paint(Painter paint, Rect area)
    {
        paint.Glass(area, area.Height / 2);
        paint.Arc(area.Centre, area.Height / 2, Theme.Gauge, FillAmount, Theme.Danger);
    }

    void OnFallen()
    {
        if (!Q.FV.TryGet(_entityRef, out LastStand state)) return;
        if (state.IsRecovering) Hide(PopSeconds);
        else Show();
    }
}

/// How far his helper has come.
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
