namespace Draskel.Accounts;

/// The missions that the player is on: a list of each type, and one of the story.
public sealed partial class Missions
{
    public sealed class CurrentMissions(Mission.TypeMission type)
    {
        public Mission.TypeMission TypeMission => type;
        public List<Mission> CurrentMission { get; } = [];
        internal UnreadableRecords Unread { get; } = new();
    }

    private readonly BattlePasses _passes;

    public Missions(RuleContext rules, Progress progress, Timers timers, Rewards rewards, BattlePasses passes, Buildings buildings)
    {
        (Rules, Progress, Timers, Rewards, Buildings, _passes) = (rules, progress, timers, rewards, buildings, passes);
        ListCurrentMission =
            [.. Enum.GetValues<Mission.TypeMission>().Where(type => type != Mission.TypeMission.Story).Select(type => new CurrentMissions(type))];
        passes.OnBegun += Begin;

        // The first lessons clear all lists. Whoever is through wants something to do at once, and not after a restart.
        progress.Story.OnStoryIndexSet += chapter =>
        {
            if (chapter == Story.LastChapter) FillLists();
        };
    }

    public event Action<Deed>? OnDeed;

    public event Action<Mission>? OnAddCurrentMission;
    public event Action<Mission>? OnRemoveCurrentMission;
    public event Action<Mission>? OnAddCurrentStoryMission;
    public event Action<Mission>? OnRemoveCurrentStoryMission;

    public event Action<Mission>? OnStarted;
    public event Action<Mission>? OnCompleted;
    public event Action<Mission>? OnCollected;
    public event Action<Mission>? OnEnded;
    public event Action<Mission>? OnProgressChanged;
    public event Action<Mission>? OnProgressHalfChanged;

    /// Calls that designers have written, such as "Tutorial.SetIndexStory FirstRaid".
    public event Action<string[]>? OnCall;
    public event Action<Dialogue>? OnDialogue;

    /// In the order of their types.
    public IReadOnlyList<CurrentMissions> ListCurrentMission { get; }

    /// None between two missions of the story.
    public Mission? CurrentStoryMission { get; private set; }

    /// The player is in his headquarters.
    public Func<bool> IsHome { get; set; } = static () => false;

    /// In the first raid only the story counts.
    public Func<bool> IsFirstRaid { get; set; } = static () => false;

    /// The one that the player has with him.
    public Func<WeaponConfig?> Weapon { get; set; } = static () => null;

    /// What players call an item.
    public Func<AssetGuid, string> NameOf { get; set; } = static _ => "";

    internal RuleContext Rules { get; }
    internal Progress Progress { get; }
    internal Timers Timers { get; }
    internal Rewards Rewards { get; }
    internal Buildings Buildings { get; }

    public void Tell(Deed deed) => OnDeed?.Invoke(deed);

    /// None for a mission that doesn't exist.
    public MissionScriptable? Find(AssetRefMissionScriptable mission) => Rules.Assets.Find<MissionScriptable>(mission.Id);

    public void StartTemplateMission(MissionScriptable template) => StartMission(template.mission.For(this));

    public void StartMission(Mission mission)
    {
        // Without rewards it ends here, and what follows it starts first.
        if (mission.Type == Mission.TypeMission.Story && CurrentStoryMission is { CanAutoComplete: true } before) before.CompleteMission();
        AddCurrentMission(mission);
        mission.StartMission();
    }

    public void AddCurrentMission(Mission mission)
    {
        if (mission.Type == Mission.TypeMission.Story)
        {
            // It would go on counting, and end in the new one's place.
            if (CurrentStoryMission is { } before)
            {
                before.CancelMission();
                RemoveCurrentMission(before);
            }

            CurrentStoryMission = mission;
            OnAddCurrentStoryMission?.Invoke(mission);
            return;
        }

        ListOf(mission.Type).Add(mission);
        OnAddCurrentMission?.Invoke(mission);
    }

    public void RemoveCurrentMission(Mission mission)
    {
        if (mission.Type != Mission.TypeMission.Story)
        {
            ListOf(mission.Type).Remove(mission);
            OnRemoveCurrentMission?.Invoke(mission);
            return;
        }

        if (CurrentStoryMission != mission) return;
        CurrentStoryMission = null;
        OnRemoveCurrentStoryMission?.Invoke(mission);
    }

    public void CompleteMission(Mission mission)
    {
        mission.CompleteMission();
        RemoveCurrentMission(mission);
    }

    public void CompleteAllCurrentMissions()
    {
        foreach (var mission in All()) CompleteMission(mission);
    }

    public void CleanAllMissions()
    {
        foreach (var mission in All())
        {
            mission.CancelMission();
            RemoveCurrentMission(mission);
        }

        CurrentStoryMission?.CancelMission();
    }

    public void ReStartMissionsFromType(Mission.TypeMission type)
    {
        foreach (var mission in ListOf(type).ToArray())
        {
            mission.CancelMission();
            if (!ListOf(type).Contains(mission)) AddCurrentMission(mission);
            mission.StartMission();
        }
    }

    public void ResetAllMissionDebug()
    {
        foreach (var list in ListCurrentMission) ReStartMissionsFromType(list.TypeMission);
    }

    public bool AlreadyStartedMission(Mission mission) => All().Any(other => other.IDMission == mission.IDMission);

    /// Those that pay for the battle pass.
    public List<Mission> GetBattlePassMission() => [.. All().Where(static mission => mission.Type != Mission.TypeMission.Normal)];

    /// The raid is over, or the line is lost.
    public void EndRaid()
    {
        foreach (var mission in All().Append(CurrentStoryMission))
            if (mission is { IsOnlyRaid: true }) mission.CancelMission();
    }

    internal bool Counts(Mission mission) =>
        !(mission.ProgressOnlyRaid && IsHome()) && (mission.Type == Mission.TypeMission.Story || !IsFirstRaid())
        && (!mission.IsBattlePassMission || _passes.Current.CurrentState == BattlePass.StateBP.onGoing);

    internal void TellStarted(Mission mission) => OnStarted?.Invoke(mission);
    internal void TellCompleted(Mission mission) => OnCompleted?.Invoke(mission);
    internal void TellCollected(Mission mission) => OnCollected?.Invoke(mission);
    internal void TellEnded(Mission mission) => OnEnded?.Invoke(mission);
    internal void TellProgress(Mission mission) => OnProgressChanged?.Invoke(mission);
    internal void TellHalf(Mission mission) => OnProgressHalfChanged?.Invoke(mission);
    internal void Say(in Dialogue dialogue) => OnDialogue?.Invoke(dialogue);

    internal void Call(string[] calls)
    {
        if (calls.Length > 0) OnCall?.Invoke(calls);
    }

    /// Each season has its missions anew. What was reached before the first pass counts from now on.
    private void Begin(bool isNew)
    {
        if (isNew && !_passes.Current.Data.IsStarter) Renew(Mission.TypeMission.SeasonBattlePass);
        Tell(new PassBegun());
    }

    /// What the player has earned and not fetched yet is his.
    private void Renew(Mission.TypeMission type)
    {
        foreach (var mission in ListOf(type).ToArray()) mission.CollectMission();
        ReStartMissionsFromType(type);
    }

    /// As they are now: whoever goes through them may end some.
    private Mission[] All() => [.. ListCurrentMission.SelectMany(static list => list.CurrentMission)];

    private List<Mission> ListOf(Mission.TypeMission type) => ListCurrentMission.First(list => list.TypeMission == type).CurrentMission;

    private MissionData? DataOf(CurrentMissions list) => Rules.Assets.All.OfType<MissionData>().FirstOrDefault(data => data.TypeMissions == list.TypeMission);
}
