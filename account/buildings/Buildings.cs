using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>The buildings of the headquarters: which are open, and which come next.</summary>
public sealed class Buildings(RuleContext rules, Progress player)
{
    public const string BuildingShopId = "HQ_Shop", BuildingMissionBoardId = "HQ_MissionBoard";

    /// <summary>The saved state of a building. Buildings that the headquarters no longer have stay in the save.</summary>
    public sealed class BuildingSaveData
    {
        public required string Id { get; init; }
        public Building.BuildingState State { get; internal set; }
        public string? TimerId { get; init; }
    }

    private readonly List<BuildingSaveData> _records = [];
    private Building[] _here = [];

    /// <summary>Raised with a building, its last state and its new one. Both are the same when the player comes home: the saved state is announced
    /// again.</summary>
    public event Action<Building, Building.BuildingState, Building.BuildingState>? OnStaticStateChange;

    /// <summary>The builder has finished a building.</summary>
    public event Action<Building>? OnBuildingUnlocked;
    public event Action<BuildingSaveData>? OnSetId;

    /// <summary>The buildings of the headquarters. Empty while the player is in a raid.</summary>
    public IReadOnlyList<Building> Here => _here;
    public UnreadableRecords Unread { get; } = new();

    public BuildingSaveData? GetBuildingData(string id) => _records.Find(record => record.Id == id);
    public bool IsOpen(string id) => GetBuildingData(id)?.State == Building.BuildingState.Open;
    public bool IsNextBuilding(string id) => GetBuildingData(id)?.State == Building.BuildingState.NextBuilding;

    /// <summary>Call it when the player comes home.</summary>
    public void Enter()
    {
        Leave();
        var all = rules.Assets.All.OfType<BuildingData>().OrderBy(data => data.Name, StringComparer.Ordinal);
        _here = [.. all.Select(data => new Building(data, player, this))];
        foreach (var building in _here) building.Init();
    }

    public void Leave()
    {
        foreach (var building in _here) building.StopWatching();
        _here = [];
    }

    public void SetStateBuilding(string id, Building.BuildingState state)
    {
        Register(id);
        var record = GetBuildingData(id)!;
        record.State = state;
        OnSetId?.Invoke(record);
    }

    /// <summary>Chooses which closed buildings players see as the next ones (<c>NextBuilding</c>): those that wait for the earliest chapter of the story. Call
    /// it again after a new level or chapter.</summary>
    public void PreviewNextBuilding()
    {
        foreach (var building in _here.Where(building => building.State == Building.BuildingState.NextBuilding && !building.CanUnlock()))
            building.SetStatus(Building.BuildingState.Closed);
        Building[] waiting = [.. _here.Where(building => building.StoryIndexUnlock() > 0 && !building.CanUnlock() && !IsOpen(building.Id))];
        foreach (var next in waiting.Where(building => building.StoryIndexUnlock() == waiting.Min(other => other.StoryIndexUnlock())))
            next.SetStatus(Building.BuildingState.NextBuilding);
    }

    /// <summary>The building that the builder works at: the one that opens first. He leaves out buildings in which another character works.</summary>
    public Building? GetPriorityBuilding()
    {
        Building[] next = [.. _here.Where(building => building is { State: Building.BuildingState.NextBuilding, TenantType: NPCRole.None })];
        return Array.Find(next, building => building.UnlockRequirements.Count == 0)
            ?? next.Where(building => building.LevelUnlock() >= 0).MinBy(building => building.LevelUnlock()) ?? next.FirstOrDefault();
    }

    public JsonArray ToSave() => Unread.WriteAll(_records.Select(record =>
        new JsonObject { ["id"] = record.Id, ["state"] = (int)record.State, ["timerID"] = record.TimerId }));

    public void FromSave(JsonNode? saved)
    {
        Unread.Clear();
        _records.Clear();
        _records.AddRange(Unread.ReadAll(saved, record => new BuildingSaveData
        {
            Id = (string?)record["id"] ?? throw new FormatException("a building without its id"),
            State = (Building.BuildingState)(int)record["state"]!, TimerId = (string?)record["timerID"],
        }));
    }

    internal Building.BuildingState Register(string id)
    {
        if (GetBuildingData(id) is { } known) return known.State;
        _records.Add(new() { Id = id });
        return Building.BuildingState.Closed;
    }

    internal void Tell(Building building, Building.BuildingState previous)
    {
        SetStateBuilding(building.Id, building.State);
        OnStaticStateChange?.Invoke(building, previous, building.State);
    }

    internal void TellBuilt(Building building) => OnBuildingUnlocked?.Invoke(building);
}
