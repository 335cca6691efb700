namespace Draskel.Accounts;

/// A building while the player is in the headquarters. Nothing closes it again.
public sealed class Building
{
    /// The next building is the one that players are told about, and that the builder works at.
    public enum State { Closed = 0, NextBuilding = 1, Open = 2 }

    private readonly BuildingData _data;
    private readonly Buildings _all;
    private readonly Requirement[] _unlockRequirements;

    internal Building(BuildingData data, Progress player, Buildings all)
    {
        (_data, _all) = (data, all);
        _unlockRequirements = [.. data.unlockRequirements.Select(requirement => requirement.For(player))];
    }

    public event Action<State>? OnStateChange;

    public string Id => _data.Name;
    public string Name => _data.Title;
    public string description => _data.description;
    public NPCRole TenantType => _data.tenantType;
    public IReadOnlyList<Requirement> UnlockRequirements => _unlockRequirements;
    public State state { get; private set; }

    public bool CanUnlock() => Array.TrueForAll(_unlockRequirements, requirement => requirement.IsMet());

    /// What the story still has to bring. Empty: nothing more. Levels come on the way there.
    public string StoryStep => _unlockRequirements.OfType<Requirement_ProgressStory>().All(story => story.IsMet()) ? "" : _data.storyStep;

    /// The last thing that it waits for.
    public string Need => StoryStep is { Length: > 0 } step ? step : $"Reach level {LevelUnlock()}";

    /// -1: none is asked for.
    public int LevelUnlock() => _unlockRequirements.OfType<Requirement_LevelPlayer>().FirstOrDefault()?.levelNeeded ?? -1;
    public int StoryIndexUnlock() =>
        _unlockRequirements.OfType<Requirement_ProgressStory>().FirstOrDefault() is { } story ? Story.PlaceOf(story.compareData.Value) : -1;

    /// Its saved state is told once more, so that everybody who is new here hears it.
    internal void Init()
    {
        state = _all.Register(Id);
        SetStatus(state);
        if (state == State.Open) return;
        foreach (var requirement in _unlockRequirements.Where(requirement => !requirement.IsMet()))
        {
            requirement.Register();
            requirement.OnRequirementUpdate += OnRequirementUpdate;
        }

        OnRequirementUpdate();
    }

    internal void SetStatus(State newstate)
    {
        (var previous, state) = (state, newstate);
        if (newstate == State.Open) StopWatching();
        _all.Tell(this, previous);
        OnStateChange?.Invoke(newstate);
        if (previous == State.NextBuilding && newstate == State.Open) _all.TellBuilt(this);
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
        if (state != State.Open && CanUnlock()) SetStatus(State.Open);
    }
}
