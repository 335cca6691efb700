namespace Draskel.Client;

/// <summary>The missions that pay points for the battle pass, shown in place of its track.</summary>
public sealed class BattlePassMissionUI : Component
{
    private const int Columns = 2;
    private const float Gap = 20;

    private readonly List<BattlePassMissionDisplayerUI> _displayerMissions = [];
    private readonly ScrollArea _list = new();
    private readonly UiRect _parentMission = new("Rows", At.Size(0, 0))
    {
        new Grid { CellSize = new(BattlePassMissionDisplayerUI.Width, BattlePassMissionDisplayerUI.Height), Spacing = new(Gap), Columns = Columns },
    };

    public IReadOnlyList<BattlePassMissionDisplayerUI> Displayers => _displayerMissions;

    /// <summary>How many missions can be collected now.</summary>
    public static int CountCompleted() => MissionManager.Instance?.Missions?.GetBattlePassMission().Count(CanCollect) ?? 0;

    /// <summary>Whether the mission is completed and pays something now. Points don't, once the pass is complete.</summary>
    public static bool CanCollect(Mission mission) => mission.State == Mission.MissionState.Completed
        && (!BattlePassManager.Instance!.Current.IsComplete || Array.Exists(mission.Rewards, static reward => reward.Type != TypeReward.XPBattlePass));

    public UiRect Dress(At at) => new UiRect("Missions", at) { this, _list, new ScrollBar(), _parentMission }.Inactive();

    public void Show()
    {
        Node.Active = true;
        ListMissions();

        // Scrolls to the first mission that can be collected.
        if (FindCompleted() is { } first) _list.ScrollTo((UiRect)first.Node);
    }

    public void Hide() => Node.Active = false;

    protected override void OnCreated()
    {
        MissionManager.OnAddCurrentMission.Subscribe(this, mission =>
        {
            if (!Node.Active) return;
            OnMissionAdded(mission);
            UpdateMissions();
        });
        foreach (var change in new[]
        {
            MissionManager.OnStaticMissionStarted, MissionManager.OnStaticMissionProgressChanged,
            MissionManager.OnStaticMissionCompleted, MissionManager.OnStaticMissionEnded,
        })
            change.Subscribe(this, _ => UpdateMissions());
    }

    private BattlePassMissionDisplayerUI? FindCompleted() => _displayerMissions.Find(static row => CanCollect(row.Mission));

    private void UpdateMissions()
    {
        if (!Node.Active) return;
        var first = FindCompleted();
        foreach (var row in _displayerMissions) row.SetState(isFirst: row == first);
    }

    private void ListMissions()
    {
        _parentMission.DestroyChildren();
        _displayerMissions.Clear();
        foreach (var mission in MissionManager.Instance!.GetBattlePassMission()) OnMissionAdded(mission);

        // Moves finished missions below the open ones. Some of them never come again.
        foreach (var row in _displayerMissions)
            if (row.Mission.State == Mission.MissionState.Ended) ((UiRect)row.Node).SetLast();
        UpdateMissions();
    }

    private void OnMissionAdded(Mission mission)
    {
        if (!mission.IsBattlePassMission) return;
        var row = new BattlePassMissionDisplayerUI(mission);
        _displayerMissions.Add(row);
        _parentMission.Add(row.Dress());
        var rows = (_displayerMissions.Count + Columns - 1) / Columns;
        _parentMission.SizeDelta = new(Columns * (BattlePassMissionDisplayerUI.Width + Gap), rows * (BattlePassMissionDisplayerUI.Height + Gap));
    }
}
