using System.Text.RegularExpressions;
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The team's score on its way to the goal, the rewards on that way, and how much is missing until the way out opens.</summary>
public sealed partial class GoalDisplay : Component
{
    private const float Width = 560, FeedbackWay = 8, FeedbackGap = 8, FeedbackSeconds = .5f;

    private readonly List<RewardRaidUIElement> _rewardRaidUIElements = [];
    private readonly UiRect _gaugeScoreStreak = new("Gauge", At.Full()), _rewardRaidParent = new("Rewards", At.Left(0, -42, Width, 44));
    private readonly UiRect _gains = new("Gains", At.Full());
    private readonly Text _exitText = HudParts.Label(Theme.Caption);
    private int _goal, _score;
    private int? _exitScore;
    private bool _countsGold, _hasMissedExit;
    private RewardRaidUIElement? _keyCard;
    private IReadOnlyList<ScoreStreakConfigStruct>? _marks;
    private string _aim = "";

    public float Fill { get; private set; }
    public Text GoalProgressAmountText { get; } = HudParts.Label(Theme.Caption);
    public IReadOnlyList<RewardRaidUIElement> Markers => _rewardRaidUIElements;

    /// <summary>What the display says about the way out: how much score is missing until it opens, that it is open, or that the helicopter has left. In a
    /// match: what wins it. Empty: no score opens a way out.</summary>
    public string ExitHint => _exitText.Value;

    public static GoalDisplay Build(At at)
    {
        var display = new GoalDisplay();
        var gauge = display._gaugeScoreStreak;
        display._rewardRaidParent.Pivot = Corner.Left;
        gauge.Add(HudParts.Drawing(display.Paint));
        gauge.Add(display._rewardRaidParent);
        var count = HudParts.Pill("Score", At.Left(-12, 0, 100, 32), display.GoalProgressAmountText, Corner.Right);
        count.Add(display._gains);
        gauge.Add(count);
        gauge.Add(HudParts.Pill("Way out", At.Left(-12, -42, 100, 32), display._exitText, Corner.Right).Inactive());
        display.AddHints();
        _ = new UiRect("Goal", at) { display, gauge };
        return display;
    }

    /// <summary>Restarts the display for a new raid. <c>scored</c>: the team's score before this player came. <c>aim</c>: what wins a match, shown if no score
    /// opens a way out.</summary>
    public void Begin(ScoreMode mode, int limit, IEnumerable<(int Score, ScoreStreakConfig Config)> steps, int scored = 0, string aim = "")
    {
        foreach (var marker in _rewardRaidUIElements) marker.Node.Destroy();
        _rewardRaidUIElements.Clear();
        _gains.DestroyChildren();
        _goal = limit;
        _score = scored;
        _exitScore = null;
        _countsGold = mode == ScoreMode.Gold;
        _hasMissedExit = false;
        _aim = aim;
        _keyCard = null;
        _marks = null;
        if (mode != ScoreMode.None)
            foreach (var step in steps) AddMarker(step.Score, step.Config);
        SpreadMarkers();
        SetScore(scored);
    }

    public void SetScore(int now)
    {
        var gain = now - _score;
        _score = now;
        Fill = ShareOf(now);
        var unit = _countsGold ? "<sprite name=gold>" : "";

        // Beyond the goal the number stands alone: "6 / 5" reads like a mistake.
        GoalProgressAmountText.Value = _goal > 0 && _score <= _goal ? $"{_score} / {_goal}{unit}" : $"{_score}{unit}";
        GoalProgressAmountText.Node.Punch(.15f, .5f, 1, 0);
        if (gain > 0) ShowGain(gain);
        foreach (var marker in _rewardRaidUIElements) marker.CheckActivate(now);
        ShowExit();
    }

    protected override void OnCreated()
    {
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ => BeginRaid());
        GameManager.OnRunningRaidEntered.Subscribe(this, BeginRaid);
    }

    /// <summary>Reads the verified frame: a kill that was only predicted must not open the way out.</summary>
    protected override void OnLateFrame()
    {
        if (!Q.IsPlaying || !Q.FV.TryGetTeam(Q.Me, out var team)) return;

        // A mate who comes late may still need a keycard: then the team's last reward is another one.
        if (_marks != null && _marks != ScoreSystem.MarksOf(Q.FP, team)) BeginRaid();
        var now = ScoreOf(Q.FV, team);
        _keyCard?.IsLost = KeyCards.AreLost(Q.FV);
        var hasMissed = IsExitClosed(Q.FV);
        if (now == _score && hasMissed == _hasMissedExit) return;
        _hasMissedExit = hasMissed;
        SetScore(now);
    }

    [GeneratedRegex("(?<!^)([A-Z])")]
    private static partial Regex InnerCapital();

    private static int IconOf(ScoreStreakConfig config) => config.Type switch
    {
        TypeScoreStreak.Extract => Icon.Helicopter,
        TypeScoreStreak.DropPodKey => Icon.KeyCard,
        TypeScoreStreak.RandomPerk => Icon.Bolt,
        _ => Icon.Airdrop,
    };

    /// <summary>Whether the helicopter has left without the local player. False if his team's way out was closed before any helicopter had come: this happens
    /// when no player is left to fetch.</summary>
    private static bool IsExitClosed(Frame verified)
    {
        if (verified.IsAboard(Q.Me)) return false;
        foreach (var exit in verified.Each<Extraction>())
        {
            ref readonly var zone = ref verified.Ref<Extraction>(exit);
            if (!GameManager.Instance!.IsInSameTeamAsLocal(zone.TeamId)) continue;
            return zone.State == ExtractionState.Closed && zone.ElapsedTimeSinceReady > 0;
        }
        return false;
    }

    private static int ScoreOf(Frame frame, int team)
    {
        if (frame.RuntimeConfig.GameMode != GameMode.Deathmatch) return frame.Heap.List(frame.Global.Teams)[team].Score;
        foreach (ref var score in frame.Heap.List(frame.Global.ListDeathmatchScores))
            if (score.TeamId == team) return score.Score;
        return 0;
    }

    private float ShareOf(int amount) => _goal > 0 ? Math.Clamp(amount / (float)_goal, 0, 1) : 0;

    /// <summary>Starts the display with the goals of this raid. They are read from the session's config, which is the same for all players: the player's own
    /// game mode may have another last reward.</summary>
    private void BeginRaid()
    {
        var frame = Q.FP;
        var config = Q.FP.RuntimeConfig;
        var hasTeam = frame.TryGetTeam(Q.Me, out var team);
        var scored = hasTeam ? ScoreOf(frame, team) : 0;
        if (config.GameMode == GameMode.Deathmatch)
        {
            const int goal = DeathmatchSystem.KillsToWin;
            Begin(ScoreMode.None, goal, [], scored, $"{goal} team kills win");
            return;
        }
        var marks = hasTeam ? ScoreSystem.MarksOf(frame, team) : config.KillStreakConfigs;
        var steps = marks.Select(step => (step.Score, Config: frame.FindAsset<ScoreStreakConfig>(step.Action.Id)!));
        var limit = marks is [.., var last] ? last.Score : config.ScoreGoal;
        Begin(config.ScoreModeCode, limit, steps.Where(step => step.Config != null), scored);
        _marks = marks;
    }

    private void AddMarker(int amount, ScoreStreakConfig config)
    {
        Log.Info($"ScoreStreakConfigStruct : {config.Id} - {amount}");
        var marker = RewardRaidUIElement.Build();
        _rewardRaidParent.Add(marker.Node);
        marker.Init(Sprite.Of(IconOf(config)), InnerCapital().Replace(config.NameDisplay, "\n$1"), amount);
        _rewardRaidUIElements.Add(marker);
        if (config is ScoreStreakConfigExtract) _exitScore ??= amount;
        if (config.Type == TypeScoreStreak.DropPodKey) _keyCard ??= marker;
    }

    /// <summary>Puts each marker under its tick on the gauge. If it would cover the next marker, it moves to the left.</summary>
    private void SpreadMarkers()
    {
        var end = float.PositiveInfinity;
        var room = 0f;
        foreach (var marker in _rewardRaidUIElements.OrderByDescending(static marker => marker.Amount))
        {
            var place = MathF.Min(Width * ShareOf(marker.Amount), end - (room + marker.Room) / 2);
            marker.Node.LocalPosition = new(place, 0, 0);
            end = place;
            room = marker.Room;
        }
    }

    private void ShowExit()
    {
        _exitText.Node.Active = _exitScore != null || _aim.Length > 0;
        _exitText.Value = (_exitScore - _score) switch
        {
            null => _aim,
            _ when _hasMissedExit => "The helicopter has left",
            <= 0 => "Extraction open",
            var left when _countsGold => $"Extraction in {left} gold",
            1 => "Extraction in 1 kill",
            var left => $"Extraction in {left} kills",
        };
        _exitText.Color = _hasMissedExit ? Theme.Danger : _score >= _exitScore ? Theme.Own : Theme.Text;
    }

    /// <summary>Shows how much the score has grown, to the left of the score. Below the bar, the gain would cover characters who fight there.</summary>
    private void ShowGain(int gain)
    {
        var text = HudParts.Label(Theme.Caption);
        var group = new Engine.FadeGroup();
        text.Value = $"+{gain}";
        text.Color = Theme.Accent.Lighter(.2f);
        var label = HudParts.Pill("Gain", At.Left(FeedbackWay, 0, 60, 32), text, Corner.Right);
        label.Add(group);
        _gains.Add(label);
        label.SetFirst();
        label.Anchored(new Vector2(-FeedbackGap, 0), FeedbackSeconds).Ease(Ease.OutBack);
        group.Fade(0, FeedbackSeconds).Delay(FeedbackSeconds).OnComplete(label.Destroy);
    }

    private void Paint(Painter paint, Rect area)
    {
        Bar.Draw(paint, area, Fill, Theme.Accent);
        foreach (var marker in _rewardRaidUIElements)
            if (marker.Amount < _goal) GoalGauge.DrawTick(paint, area, ShareOf(marker.Amount), _score >= marker.Amount);
    }
}
