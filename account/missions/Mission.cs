using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>A task for the player: it counts his deeds, pays when it is done, and may lead on to another mission. The missions of the designers' data never run
/// themselves: the player gets copies of them.</summary>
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

    /// <summary>The asset's name. Saves know the mission by it.</summary>
    public string IdMission { get; internal set; } = "";

    /// <summary>The type of the list (<c>MissionData</c>) to which the mission belongs. It belongs to a list that names it, or that names a mission before it
    /// (see <c>NextMission</c>). All other missions belong to the story.</summary>
    public TypeMission Type { get; internal set; } = TypeMission.Story;
    public MissionState State { get; private set; }
    public int CurrentProgress { get; private protected set; }
    public bool IsBattlePassMission => Type is TypeMission.StarterBattlePass or TypeMission.DailyBattlePass or TypeMission.SeasonBattlePass;

    /// <summary>The description if designers have written none.</summary>
    protected virtual string UsualDescription => "";

    /// <summary>The player's missions, to which this one belongs. Fails on missions of the designers' data, which belong to no player.</summary>
    protected Missions Player => _missions ?? throw new InvalidOperationException("Designers' own missions know no player: ask a copy.");

    /// <summary>False: nothing has changed, since the mission makes no progress now.</summary>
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
        CurrentProgress = 0;
        State = MissionState.Started;
        _alreadyProgressHalf = false;
        Player.TellStarted(this);
        OnMissionStarted?.Invoke();
        Player.Call(OnEventMissionStarted);
        TryDisplayDialogue(DialogueInteraction.TypeEntry.Start);

        // The listeners and calls above may already have ended the mission. It must not count deeds then.
        if (State == MissionState.Started) RegisterProgress();
    }

    /// <summary>Completes the mission, unless that was done before. Without rewards it ends at once. Otherwise, it waits for the player to collect them.</summary>
    public void CompleteMission()
    {
        if (State is MissionState.Completed or MissionState.Ended) return;
        State = MissionState.Completed;
        UnregisterProgress();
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

    /// <summary>Ends the mission. Only after a success does the next mission start.</summary>
    public void EndMission(bool success)
    {
        State = MissionState.Ended;
        UnregisterProgress();
        if (!DeleteManually) Player.RemoveCurrentMission(this);
        if (success && Player.Find(NextMission) is { } next) Player.StartTemplateMission(next);
        Player.TellEnded(this);
    }

    public void CancelMission() => EndMission(success: false);

    /// <summary>The description that players read: the designers' or, if they have written none, the usual one.</summary>
    public string GetDescription() => Description != "" ? Description : UsualDescription;

    /// <summary>The mission's class as saves name it: with an underscore, as in "Mission_KillEnemies".</summary>
    private string KindInSaves => $"Mission_{GetType().Name["Mission".Length..]}";

    public JsonObject ToSave() => new()
    {
        ["ID"] = IdMission, ["Type"] = KindInSaves, ["State"] = $"{State}", ["CurrentProgress"] = CurrentProgress, ["AlreadyProgressHalf"] = _alreadyProgressHalf,
    };

    /// <summary>Loads the mission's progress. Throws if this game doesn't know the saved state.</summary>
    internal void FromSave(JsonNode saved)
    {
        State = Enum.Parse<MissionState>((string?)saved["State"] ?? nameof(MissionState.NotStarted));
        CurrentProgress = (int?)saved["CurrentProgress"] ?? 0;
        _alreadyProgressHalf = (bool?)saved["AlreadyProgressHalf"] ?? false;
    }

    /// <summary>Continues a mission that was loaded from a save, without the events of a start.</summary>
    internal void Resume()
    {
        if (State == MissionState.Started) RegisterProgress();
    }

    internal virtual Mission For(Missions player)
    {
        var copy = (Mission)MemberwiseClone();
        copy._missions = player;
        return copy;
    }

    /// <summary>Called when the mission starts, and when it continues from a save. Missions whose goal may already be reached check that here.</summary>
    protected virtual void RegisterProgress() => Player.OnDeed += Hear;

    /// <summary>How many steps of progress a deed is worth. Below zero: it takes some back.</summary>
    protected abstract int Worth(Deed deed);

    protected virtual void Advance(Deed deed, int steps) => SetProgress(CurrentProgress + steps);

    private void UnregisterProgress() => Player.OnDeed -= Hear;

    // Checks the state first: another listener may just have ended this mission because of the same deed.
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

/// <summary>A mission that counts deeds of one kind.</summary>
public abstract class Mission<T> : Mission where T : Deed
{
    protected sealed override int Worth(Deed deed) => deed is T done ? Worth(done) : 0;
    protected virtual int Worth(T deed) => 1;
}
