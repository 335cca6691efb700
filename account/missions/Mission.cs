using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// A small counter with a goal: it hears of deeds, pays when it is done, and may lead on to another one.
/// Designers' own never run: each start makes a copy.
public abstract partial class Mission : IChecked
{
    public enum TypeMission { Normal = 0, Story = 1, StarterBattlePass = 2, DailyBattlePass = 3, SeasonBattlePass = 4 }

    public enum MissionState { NotStarted = 0, Started = 1, Completed = 2, Ended = 3, Failed = 4 }

    private const int MostProgress = 9_999_999;

    private Missions? _missions;
    private bool _alreadyProgressHalf;

    public event Action? OnMissionStarted;
    public event Action? OnMissionCompleted;
    public event Action? OnMissionCollected;
    public event Action? OnMissionProgressChanged;

    /// The asset's name. Saves know the mission by it.
    public string IDMission { get; internal set; } = "";

    /// Of the list that names it. Those that no list names belong to the story.
    public TypeMission Type { get; internal set; } = TypeMission.Story;
    public MissionState State { get; private set; }
    public int CurrentProgress { get; private protected set; }
    public bool IsBattlePassMission => Type is TypeMission.StarterBattlePass or TypeMission.DailyBattlePass or TypeMission.SeasonBattlePass;

    /// Where designers write none.
    protected virtual string UsualDescription => "";

    /// Where it runs. Designers' own run nowhere.
    protected Missions Player => _missions ?? throw new InvalidOperationException("Designers' own missions know no player: ask a copy.");

    /// False, and nothing happens, where it doesn't count now.
    public bool SetProgress(int progress)
    {
        if (!Player.Counts(this)) return false;
        CurrentProgress = Math.Clamp(progress, 0, MostProgress);
        OnMissionProgressChanged?.Invoke();
        Player.TellProgress(this);
        if (CurrentProgress >= TargetProgress / 2 && CurrentProgress < TargetProgress && !_alreadyProgressHalf)
        {
            _alreadyProgressHalf = true;
            Player.TellHalf(this);
        }

        if (CurrentProgress >= TargetProgress) CompleteMission();
        return true;
    }

    public void StartMission()
    {
        (CurrentProgress, State, _alreadyProgressHalf) = (0, MissionState.Started, false);
        Player.TellStarted(this);
        OnMissionStarted?.Invoke();
        Player.Call(OnEventMissionStarted);
        TryDisplayDialogue(DialogueInteraction.TypeEntry.Start);

        // Whoever heard of its start may have ended it.
        if (State == MissionState.Started) RegisterProgress();
    }

    /// Once. Without rewards it ends at once; otherwise it waits for the player to collect them.
    public void CompleteMission()
    {
        if (State is MissionState.Completed or MissionState.Ended) return;
        State = MissionState.Completed;
        UnRegisterProgress();
        Player.TellCompleted(this);
        OnMissionCompleted?.Invoke();
        Player.Call(OnEventMissionCompleted);
        TryDisplayDialogue(DialogueInteraction.TypeEntry.Complete);
        if (Rewards.Length == 0 && State == MissionState.Completed) EndMission(success: true);
    }

    public void CollectMission()
    {
        if (State != MissionState.Completed) return;
        Player.Rewards.CollectRewards(Rewards);
        Player.TellCollected(this);
        OnMissionCollected?.Invoke();
        Player.Call(OnEventMissionCollected);
        TryDisplayDialogue(DialogueInteraction.TypeEntry.Collect);
        EndMission(success: true);
    }

    /// Only a success leads on to the next one.
    public void EndMission(bool success)
    {
        State = MissionState.Ended;
        UnRegisterProgress();
        if (!DeleteManually) Player.RemoveCurrentMission(this);
        if (success && Player.Find(NextMission) is { } next) Player.StartTemplateMission(next);
        Player.TellEnded(this);
    }

    public void CancelMission() => EndMission(success: false);

    /// What players read.
    public string GetDescription() => Description != "" ? Description : UsualDescription;

    public JsonObject ToSave() => new()
    {
        ["ID"] = IDMission, ["Type"] = GetType().Name, ["State"] = $"{State}", ["CurrentProgress"] = CurrentProgress,
        ["AlreadyProgressHalf"] = _alreadyProgressHalf,
    };

    /// Fails on a state that doesn't exist.
    internal void FromSave(JsonNode saved)
    {
        State = Enum.Parse<MissionState>((string?)saved["State"] ?? nameof(MissionState.NotStarted));
        (CurrentProgress, _alreadyProgressHalf) = ((int?)saved["CurrentProgress"] ?? 0, (bool?)saved["AlreadyProgressHalf"] ?? false);
    }

    /// After loading: nobody is told of a start.
    internal void GoOn()
    {
        if (State == MissionState.Started) RegisterProgress();
    }

    internal virtual Mission For(Missions player)
    {
        var copy = (Mission)MemberwiseClone();
        copy._missions = player;
        return copy;
    }

    /// Once for each start: what is so already counts here.
    protected virtual void RegisterProgress() => Player.OnDeed += Hear;

    /// By how much this brings the mission on.
    protected abstract int Worth(Deed deed);

    protected virtual void Advance(Deed deed, int steps) => SetProgress(CurrentProgress + steps);

    private void UnRegisterProgress() => Player.OnDeed -= Hear;

    // One deed may end several missions, of which some would still hear of it.
    private void Hear(Deed deed)
    {
        if (State == MissionState.Started && Worth(deed) is not 0 and var steps) Advance(deed, steps);
    }

    private void TryDisplayDialogue(DialogueInteraction.TypeEntry entry)
    {
        foreach (var interaction in DialogueEntry)
        {
            if (interaction.Type != entry) continue;
            Player.Say(interaction.Dialogue);
            return;
        }
    }
}

/// One that counts deeds of a kind.
public abstract class Mission<T> : Mission where T : Deed
{
    protected sealed override int Worth(Deed deed) => deed is T done ? Worth(done) : 0;
    protected virtual int Worth(T deed) => 1;
}
