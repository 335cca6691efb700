using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>How long a character who is down still has, while nobody helps him.</summary>
public sealed class LastStandDeathCountdownView : LastStandTimerView
{
    int seconds = -1;

    public Text _countdownText { get; } = HudParts.Label(Theme.Label);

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

    protected override bool IsDue(in LastStand fallen) => !fallen.IsRecovering;

    protected override void Read(in LastStand state)
    {
        var left = Q.SecondsToHelp(_entityRef);
        SetFillAmount(Share(left, state.DelayBeforeDeath.ToFloat()));
        if ((int)MathF.Ceiling(left) != seconds) SetCountdownText($"{seconds = (int)MathF.Ceiling(left)}");
    }

    protected override void Paint(Painter paint, Rect area)
    {
        paint.Glass(area, area.Height / 2);
        paint.Arc(area.Centre, area.Height / 2, Theme.Gauge, FillAmount, Theme.Danger);
    }
}
