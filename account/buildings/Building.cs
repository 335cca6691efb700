namespace Draskel.Accounts;

/// <summary>One building of the headquarters. This object exists only while the player is there; <c>Buildings</c> keeps the saved state. Once open, a building
/// stays open.</summary>
public sealed class Building
{
    /// <summary><c>NextBuilding</c>: a sign shows players what the building waits for, and the builder may be at work there.</summary>
    public enum BuildingState { Closed = 0, NextBuilding = 1, Open = 2 }

    private readonly BuildingData _data;
    private readonly Buildings _all;
    private readonly Requirement[] _unlockRequirements;

    internal Building(BuildingData data, Progress player, Buildings all)
    {
        (_data, _all) = (data, all);
        _unlockRequirements = [.. data.UnlockRequirements.Select(requirement => requirement.For(player))];
    }

    public event Action<BuildingState>? OnStateChange;

    public string Id => _data.Name;
    public string Name => _data.Title;
    public string Description => _data.Description;
    public NPCRole TenantType => _data.TenantType;
    public IReadOnlyList<Requirement> UnlockRequirements => _unlockRequirements;
    public BuildingState State { get; private set; }

    public bool CanUnlock() => Array.TrueForAll(_unlockRequirements, requirement => requirement.IsMet());

    /// <summary>The step of the story that the building still waits for. Empty: none.</summary>
    public string StoryStep => _unlockRequirements.OfType<RequirementProgressStory>().All(story => story.IsMet()) ? "" : _data.StoryStep;

    /// <summary>What players still have to do for the building. This is the story's step until it is done, and then the level. The step comes first because
    /// players usually reach the level on their way to it.</summary>
    public string Need => StoryStep is { Length: > 0 } step ? step : $"Reach level {LevelUnlock()}";

    /// <summary>The level that opens the building, counted from 1 as players see it. -1: it needs no level.</summary>
    public int LevelUnlock() => _unlockRequirements.OfType<RequirementLevelPlayer>().FirstOrDefault()?.LevelNeeded ?? -1;
    public int StoryIndexUnlock() =>
        _unlockRequirements.OfType<RequirementProgressStory>().FirstOrDefault() is { } story ? Story.PlaceOf(story.CompareData.Value) : -1;

    /// <summary>Called when the player comes home. Announces the building's saved state, so that the headquarters can show it. If the building isn't open yet,
    /// it opens as soon as its requirements are met.</summary>
    internal void Init()
    {
        State = _all.Register(Id);
        SetStatus(State);
        if (State == BuildingState.Open) return;
        foreach (var requirement in _unlockRequirements.Where(requirement => !requirement.IsMet()))
        {
            requirement.Register();
            requirement.OnRequirementUpdate += OnRequirementUpdate;
        }

        OnRequirementUpdate();
    }

    internal void SetStatus(BuildingState state)
    {
        var previous = State;
        State = state;
        if (state == BuildingState.Open) StopWatching();
        _all.Tell(this, previous);
        OnStateChange?.Invoke(state);
        if (previous == BuildingState.NextBuilding && state == BuildingState.Open) _all.TellBuilt(this);
    }

    internal void StopWatching()
    {
        foreach (var requirement in _unlockRequirements)
        {
            requirement.Unregister();
            requirement.OnRequirementUpdate -= OnRequirementUpdate;
        }
    }

    private void OnRequirementUpdate()
    {
        if (State != BuildingState.Open && CanUnlock()) SetStatus(BuildingState.Open);
    }
}
