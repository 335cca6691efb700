using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// How long somebody who is down still has, while nobody helps him.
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
