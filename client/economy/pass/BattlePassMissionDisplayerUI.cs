using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A mission of the battle pass: how far it is, and what it pays.</summary>
public sealed class BattlePassMissionDisplayerUI(Mission mission) : Component
{
    public const float Width = 720, Height = 112, Room = Width - Left - Right;
    private const float Left = 96, Right = 200;

    private readonly Text _textMission = HudParts.Label(Theme.Body);
    private readonly CollectButton _buttonCollect = new();

    public Mission Mission => mission;
    public string TextReward { get; private set; } = "";
    public string TextProgress { get; private set; } = "";

    /// <summary>What the mission pays, or what becomes of it now that it has paid. While the pass is complete, daily missions pay nothing, and the points of
    /// others wait for the next pass.</summary>
    public string Prospect => mission.State == Mission.MissionState.Ended ? (IsDaily ? "New tomorrow" : "Done")
        : !BattlePassManager.Instance!.Current.IsComplete || BattlePassMissionUI.CanCollect(mission) ? TextReward
        : IsDaily ? "Pass complete"
        : mission.State == Mission.MissionState.Completed ? "Next pass"
        : TextReward;

    private bool IsDaily => mission.Type == Mission.TypeMission.DailyBattlePass;

    public UiRect Dress()
    {
        _textMission.Align = Corner.Left;
        return new("Mission", At.Size(Width, Height))
        {
            this, HudParts.Drawing(Paint), new UiRect("Words", At.Full(Left, 12, Right, 56)) { _textMission },
            new UiRect("Collect", At.Right(-104, 0, 176, 64)) { _buttonCollect },
        };
    }

    public void SetState(bool isFirst)
    {
        _buttonCollect.Node.Active = BattlePassMissionUI.CanCollect(mission);
        _buttonCollect.IsFirst = isFirst;
        // Shows no more than the goal: a heap of gold may have brought the player beyond it.
        TextProgress = $"{Math.Min(mission.CurrentProgress, mission.TargetProgress):N0} / {mission.TargetProgress:N0}";
    }

    public void ActionOnDisplayer()
    {
        if (!BattlePassMissionUI.CanCollect(mission)) return;
        MissionManager.Instance!.Collect(mission);
        Sounds.Play("ui.sell");
    }

    protected override void OnCreated()
    {
        var points = Array.Find(mission.Rewards, static reward => reward.Type == TypeReward.XPBattlePass);
        _textMission.Value = mission.GetDescription();
        TextReward = points == null ? "No reward" : $"{points.Amount} points";
        _buttonCollect.Clicked.Subscribe(this, ActionOnDisplayer);
    }

    private void Paint(Painter paint, Rect area)
    {
        var (isEnded, isOpen) = (mission.State == Mission.MissionState.Ended, mission.State == Mission.MissionState.Started);
        using var faded = paint.Faded(isEnded ? .55f : 1);
        var disc = new Vector2(area.X + 50, area.Centre.Y);
        paint.Panel(area);
        paint.Disc(disc, 30, isOpen ? new Ramp(Theme.Line, Theme.Raised) : Theme.Good);
        paint.Icon(isOpen ? Icon.Crosshairs : Icon.Check, Theme.SmallIcon, disc, isOpen ? Theme.Accent.Lighter(.2f) : Theme.Ink);
        var progress = Math.Min(1, mission.CurrentProgress / (float)mission.TargetProgress);
        Bar.Draw(paint, new(area.X + 96, area.Bottom - 42, area.Width - 450, 18), progress, Theme.Own);

        // When the mission can be collected, its reward stands where the progress was, because the button that collects it covers the reward's usual place.
        var beside = new Vector2(area.Right - 216, area.Bottom - 33);
        if (BattlePassMissionUI.CanCollect(mission))
        {
            paint.Text(Theme.Label, TextReward, beside, Theme.Accent.Lighter(.2f), Align.Right);
            return;
        }
        paint.Text(Theme.Caption, TextProgress, beside, Theme.Muted.Lighter(.2f), Align.Right);
        var right = new Vector2(area.Right - 28, area.Centre.Y);
        if (Prospect == TextReward) paint.Text(Theme.Label, Prospect, right, Theme.Accent.Lighter(.2f), Align.Right);
        else paint.Text(Theme.Caption, Prospect, right, Theme.Muted, Align.Right);
    }
}
