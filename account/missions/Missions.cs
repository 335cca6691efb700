namespace Draskel.Accounts;

/// <summary>The player's current missions: a list of each type, and one mission of the story.</summary>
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
        Rules = rules;
        Progress = progress;
        Timers = timers;
        Rewards = rewards;
        Buildings = buildings;
        _passes = passes;
        var types = Enum.GetValues<Mission.TypeMission>().Where(type => type != Mission.TypeMission.Story);
        ListCurrentMission = [.. types.Select(type => new CurrentMissions(type))];
        passes.OnBegun += Begin;

        // The tutorial clears all lists. They are filled again as soon as it is over, so that the player has something to do before the next start of the game.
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

    /// <summary>Calls that designers have written, such as "Tutorial.SetIndexStory FirstRaid".</summary>
    public event Action<string[]>? OnCall;
    public event Action<Dialogue>? OnDialogue;

    /// <summary>The lists of current missions, in the order of their types.</summary>
    public IReadOnlyList<CurrentMissions> ListCurrentMission { get; }

    /// <summary>Null: no mission of the story runs now.</summary>
    public Mission? CurrentStoryMission { get; private set; }

    /// <summary>The player is in his headquarters.</summary>
    public Func<bool> IsHome { get; set; } = static () => false;

    /// <summary>The player is in his first raid, where only the story's mission makes progress.</summary>
    public Func<bool> IsFirstRaid { get; set; } = static () => false;

    /// <summary>The weapon that the player carries.</summary>
    public Func<WeaponConfig?> Weapon { get; set; } = static () => null;

    /// <summary>What players call an item.</summary>
    public Func<AssetGuid, string> NameOf { get; set; } = static _ => "";

    internal RuleContext Rules { get; }
    internal Progress Progress { get; }
    internal Timers Timers { get; }
    internal Rewards Rewards { get; }
    internal Buildings Buildings { get; }

    public void Tell(Deed deed) => OnDeed?.Invoke(deed);

    /// <summary>Null: the mission doesn't exist.</summary>
    public MissionScriptable? Find(AssetRefMissionScriptable mission) => Rules.Assets.Find<MissionScriptable>(mission.Id);

    public void StartTemplateMission(MissionScriptable template) => StartMission(template.Mission.For(this));

    public void StartMission(Mission mission)
    {
        // Completes the current mission of the story. If it has no rewards, it also ends here, and the mission that follows it starts before the new one.
        if (mission.Type == Mission.TypeMission.Story && CurrentStoryMission is { CanAutoComplete: true } before) before.CompleteMission();
        AddCurrentMission(mission);
        mission.StartMission();
    }

    public void AddCurrentMission(Mission mission)
    {
        if (mission.Type == Mission.TypeMission.Story)
        {
            // Cancels the current mission of the story. Otherwise, it would go on counting, and the mission that follows it could replace the new one.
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

    public bool AlreadyStartedMission(Mission mission) => All().Any(other => other.IdMission == mission.IdMission);

    /// <summary>Missions that bring points for the battle pass.</summary>
    public List<Mission> GetBattlePassMission() => [.. All().Where(static mission => mission.Type != Mission.TypeMission.Normal)];

    /// <summary>Call it when the raid is over, or when the player's connection to it has broken.</summary>
    public void EndRaid()
    {
        foreach (var mission in All().Append(CurrentStoryMission))
            if (mission is { IsOnlyRaid: true }) mission.CancelMission();
    }

    internal bool Counts(Mission mission)
    {
        if (mission.ProgressOnlyRaid && IsHome()) return false;
        if (mission.Type != Mission.TypeMission.Story && IsFirstRaid()) return false;
        return !mission.IsBattlePassMission || _passes.Current.CurrentState == BattlePass.StateBP.OnGoing;
    }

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

    /// <summary>Called when a battle pass begins, or goes on after a restart of the game. If it is a new season, the season's missions restart.
    /// <c>PassBegun</c> then completes each <c>MissionReachLevel</c> whose level the player had reached before.</summary>
    private void Begin(bool isNew)
    {
        if (isNew && !_passes.Current.Data.IsStarter) Renew(Mission.TypeMission.SeasonBattlePass);
        Tell(new PassBegun());
    }

    /// <summary>Restarts the missions of a list. The player first gets the rewards that he has earned and not collected.</summary>
    private void Renew(Mission.TypeMission type)
    {
        foreach (var mission in ListOf(type).ToArray()) mission.CollectMission();
        ReStartMissionsFromType(type);
    }

    /// <summary>A copy of all lists, so that missions can end while the caller goes through them.</summary>
    private Mission[] All() => [.. ListCurrentMission.SelectMany(static list => list.CurrentMission)];

    private List<Mission> ListOf(Mission.TypeMission type) => ListCurrentMission.First(list => list.TypeMission == type).CurrentMission;

    private MissionData? DataOf(CurrentMissions list) =>
        Rules.Assets.All.OfType<MissionData>().FirstOrDefault(data => data.TypeMissions == list.TypeMission);
}
