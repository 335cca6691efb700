using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A row with a mission that the player follows. Once the mission is completed, the row turns green, and a press collects the reward.</summary>
public sealed class MissionDisplayer : Component
{
    public const float Width = 400, Height = 80, Step = 88;
    private const float CoinFromEdge = 50, Left = 76, Right = 20, Gap = 16;
    private const float PulseSize = 1.3f, PulseSeconds = .15f;

    private readonly UiRect _heading = new("Title", At.Full());
    private readonly Text _titleTask = HudParts.Label(Theme.Caption);

    /// <summary>Enabled while there is a reward to collect. Otherwise, presses go through the row.</summary>
    private readonly Button _buttonCollect = new();
    private string _title = "";
    private int _progress, _goal, _reward;
    private Mission.MissionState _state;

    /// <summary>True: the title takes two lines, and the bar leaves room for them.</summary>
    private bool _isLong;
    private Tween? _tweenScaleText;

    /// <summary>Null: the row is a sample without a mission.</summary>
    public Mission? MissionLink { get; private set; }

    /// <summary>How wide the reward is, with its coin and the gaps around it.</summary>
    private float WidthOfReward => _reward == 0 ? 0 : TextMeasure.Width(Theme.Label, $"+{_reward}") + Theme.SmallIcon + 2 * Gap;

    public UiRect Dress(At at)
    {
        _titleTask.Align = Corner.Left;
        _titleTask.Wraps = true;
        _buttonCollect.Clicked.Subscribe(this, ClickToCollect);
        var row = new UiRect("Mission", at) { this, HudParts.Drawing(Paint), _buttonCollect, _heading };
        _heading.Add(_titleTask);

        // The row stands at the screen's left edge, and only grows to the right when it pulses.
        row.Pivot = Corner.Left;
        row.Anchored -= new Vector2(at.SizeDelta.X / 2, 0);
        return row;
    }

    public void Set(Mission mission)
    {
        MissionLink = mission;
        Show();
        mission.OnMissionStarted += UpdateText;
        mission.OnMissionProgressChanged += UpdateText;
        mission.OnMissionCompleted += UpdateText;
        mission.OnMissionCollected += UpdateText;
    }

    /// <summary>Shows these values, with or without a mission behind them. <c>reward</c>: in gold.</summary>
    public void Show(string title, int progress, int goal, int reward = 0)
    {
        _title = title;
        _progress = progress;
        _goal = goal;
        _reward = reward;
        SetStateTask(progress < goal ? Mission.MissionState.Started : Mission.MissionState.Completed);
    }

    private void SetStateTask(Mission.MissionState now)
    {
        _state = now;
        _buttonCollect.Enabled = _state == Mission.MissionState.Completed;
        PlaceTitle();
    }

    /// <summary>Places the title beside the numbers or the reward, never under them. The title of a completed mission may be cut off.</summary>
    public void PlaceTitle()
    {
        var isDone = _state == Mission.MissionState.Completed;
        var hasBar = _goal > 1;
        var room = isDone ? Width - Left - Right - WidthOfReward : RoomBeside(_goal);
        _isLong = !isDone && hasBar && TextMeasure.Width(Theme.Caption, _title) > room;
        _titleTask.Value = isDone ? TextMeasure.Cut(Theme.Caption, _title, room) : _title;
        var top = _isLong ? 4 : 10;
        var bottom = _isLong ? 18 : isDone || hasBar ? 38 : 10;
        _heading.Place(At.Full(Left, top, Width - Left - room, bottom));
    }

    /// <summary>How wide a line of the title may be while the mission is in progress.</summary>
    public static float RoomBeside(int goal)
    {
        var numbers = goal > 1 ? TextMeasure.Width(Theme.Caption, $"{goal:N0} / {goal:N0}") + Gap : 0;
        return Width - Left - Right - numbers;
    }

    public void ClickToCollect()
    {
        if (MissionLink is not { State: Mission.MissionState.Completed } done) return;
        if (_reward > 0) Scenes.Find<DynamicCurrencyDisplayer>()?.FlyCoinsFrom(Node.ToWorld(new(Width - CoinFromEdge, 0, 0)));
        MissionManager.Instance!.Collect(done);
    }

    protected override void OnDestroyed()
    {
        if (MissionLink is not { } mission) return;
        mission.OnMissionStarted -= UpdateText;
        mission.OnMissionProgressChanged -= UpdateText;
        mission.OnMissionCompleted -= UpdateText;
        mission.OnMissionCollected -= UpdateText;
    }

    /// <summary>Lets the row pulse. Its text changes while it is largest.</summary>
    private void UpdateText()
    {
        _tweenScaleText?.Kill(complete: true);
        _tweenScaleText = Tweens.Sequence().Append(Node.Scale(PulseSize, PulseSeconds)).Callback(Show).Append(Node.Scale(1, PulseSeconds));
    }

    private void Show()
    {
        var mission = MissionLink!;
        var gold = mission.Rewards.Where(static reward => reward is { Type: TypeReward.Resource, Resource: ResourceType.Gold });
        Show(mission.GetDescription(), mission.CurrentProgress, mission.TargetProgress, gold.Sum(static reward => reward.Amount));
        SetStateTask(mission.State);
    }

    private void Paint(Painter paint, Rect area)
    {
        var disc = new Vector2(area.X + 40, area.Centre.Y);
        paint.Glass(area);
        if (_state == Mission.MissionState.Completed) PaintDone(paint, area, disc);
        else PaintProgress(paint, area, disc);
    }

    private void PaintProgress(Painter paint, Rect area, Vector2 disc)
    {
        if (_state == Mission.MissionState.Failed) paint.Icon(Icon.Cross, Theme.MediumIcon, disc, Theme.Danger);
        else paint.Icon(Icon.Crosshairs, Theme.MediumIcon, disc, Theme.Accent.Lighter(.2f));
        if (_goal == 1) return;
        var (line, top, height) = _isLong ? (18, 62, 10) : (26, 48, 16);
        var end = new Vector2(area.Right - Right, area.Y + line);
        paint.Text(Theme.Caption, $"{_progress:N0} / {_goal:N0}", end, Theme.Muted.Lighter(.2f), Align.Right);
        Bar.Draw(paint, new(area.X + 74, area.Y + top, area.Width - 92, height), _progress / (float)_goal, Theme.Own);
    }

    private void PaintDone(Painter paint, Rect area, Vector2 disc)
    {
        paint.Fill(area, Theme.Round, new Ramp(Theme.Good.Fade(.30f), Theme.Good.Fade(.12f)));
        paint.Stroke(area, Theme.Round, Theme.Border, Theme.Good);
        paint.Disc(disc, 22, Theme.Good);
        paint.Icon(Icon.Check, Theme.SmallIcon, disc, Theme.Ink);
        paint.Text(Theme.Caption, "Click to collect", new(area.X + Left, area.Y + 56), Theme.Good.Lighter(.45f));
        if (_reward == 0) return;
        var end = new Vector2(area.Right - Right, area.Centre.Y);
        var width = paint.Text(Theme.Label, $"+{_reward}", end, Theme.Gold.Lighter(.2f), Align.Right);
        paint.Icon(Icon.Coins, Theme.SmallIcon, end - new Vector2(width + 18, 0), Theme.Gold);
    }
}
