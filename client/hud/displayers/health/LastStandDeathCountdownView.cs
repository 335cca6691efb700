/*
 * Draws a ring that empties with the time left and writes that time inside it in whole seconds;
 * the base class decides when the ring appears and calls Read while it is visible.
 */
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>How long a character who is down still has, while nobody helps him.</summary>
public sealed class LastStandDeathCountdownView : LastStandTimerView
{
    private int _seconds = -1;

    public Text CountdownText { get; } = HudParts.Label(Theme.Label);

    public void SetCountdownText(string text)
    {
        if (text == CountdownText.Value) return;
        CountdownText.Value = text;
        CountdownText.Node.Punch(.1f, PopSeconds, 10, 1);
    }

    protected override UiRect Dress(At at)
    {
        Ring.Add(new UiRect("Seconds", At.Full()) { CountdownText });
        return base.Dress(at);
    }

    /// <summary>
    /// Once a mate starts the revival, the base class shrinks this ring.
    /// </summary>
    protected override bool IsDue(in LastStand fallen) => !fallen.IsRecovering;

    protected override void Read(in LastStand state)
    {
        var left = Q.SecondsToHelp(EntityRef);
        SetFillAmount(Share(left, state.DelayBeforeDeath.ToFloat()));
        // Rounds up: 7.2 seconds left are shown as 8, while the ring uses the exact time. The text
        // is built only when the whole number changes.
        if ((int)MathF.Ceiling(left) != _seconds) SetCountdownText($"{_seconds = (int)MathF.Ceiling(left)}");
    }

    protected override void Paint(Painter paint, Rect area)
    {
        paint.Glass(area, area.Height / 2);
        paint.Arc(area.Centre, area.Height / 2, Theme.Gauge, FillAmount, Theme.Danger);
    }
}
