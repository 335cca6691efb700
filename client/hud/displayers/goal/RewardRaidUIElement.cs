using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>A marker below the gauge: a score to reach, and the reward for it. It is ticked once the team has that score.</summary>
public sealed class RewardRaidUIElement : Component
{
    private bool _alreadyValidate;

    public Image RewardIcon { get; } = new() { HitTarget = false };
    public Text Title { get; } = HudParts.Label(Theme.Caption);
    public Text AmountText { get; } = HudParts.Label(Theme.Caption);
    public UiRect DotValidate { get; } = new("Tick", At.Middle(18, -14, 24, 24));

    /// <summary>The reward has come, but another player has taken it.</summary>
    public bool IsLost { get; set; }

    /// <summary>The score to reach.</summary>
    public int Amount { get; private set; }

    /// <summary>The marker's width: that of its title, or of its disc with the score beside it.</summary>
    public float Room => MathF.Max(TextMeasure.Width(Theme.Caption, Title.Value) + 24, 92);

    public static RewardRaidUIElement Build()
    {
        var marker = new RewardRaidUIElement();
        marker.DotValidate.Add(HudParts.Drawing(marker.PaintTick));
        _ = new UiRect("Reward", At.Size(44, 44))
        {
            marker,
            HudParts.Pill("Title", At.Bottom(0, -4, 100, 28), marker.Title, Corner.Top, padding: 8),
            HudParts.Pill("Amount", At.Left(-2, 0, 40, 28), marker.AmountText, Corner.Right, padding: 6),
            new UiRect("Disc", At.Full()) { HudParts.Drawing(marker.PaintDisc) },
            new UiRect("Icon", At.Size(Theme.SmallIcon, Theme.SmallIcon)) { marker.RewardIcon },
            marker.DotValidate,
        };
        return marker;
    }

    public void Init(Sprite icon, string title, int amount)
    {
        RewardIcon.Sprite = icon;
        RewardIcon.Color = Theme.Text;
        Title.Value = title;
        AmountText.Value = $"{amount}";
        _alreadyValidate = false;
        Amount = amount;
        DotValidate.Active = false;
        IsLost = false;
    }

    /// <summary>Shows the marker's check mark if <c>score</c>, that of the local player's team, has reached <c>Amount</c>.</summary>
    public void CheckActivate(int score)
    {
        if (_alreadyValidate || score < Amount) return;
        _alreadyValidate = true;
        Activate();
    }

    public void Activate()
    {
        Title.Node.Active = AmountText.Node.Active = false;
        DotValidate.Active = true;
        RewardIcon.Color = Theme.OnAccent;
        DotValidate.Scale(1, .15f).Ease(Ease.OutBounce).From(new Vector3(1.5f));
    }

    private void PaintTick(Painter paint, Rect area)
    {
        paint.Disc(area.Centre, area.Width / 2, Theme.Ink);
        paint.Icon(IsLost ? Icon.Cross : Icon.Check, 16, area.Centre, IsLost ? Theme.Danger : Theme.Good);
    }

    private void PaintDisc(Painter paint, Rect area) => GoalGauge.DrawDisc(paint, area.Centre, DotValidate.Active);
}
