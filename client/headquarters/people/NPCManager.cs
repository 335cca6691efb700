namespace Draskel.Client;

/// <summary>The people of the headquarters. They are part of its session, as the player is.</summary>
public sealed class NPCManager : Manager<NPCManager>
{
    public enum NPCState { None = 0, Waiting = 1, working = 2, Fighting = 3 }

    /// <summary>A person of the headquarters. <c>view</c>: null until the person has appeared.</summary>
    public sealed class NPCData
    {
        public required NPCRole role { get; init; }
        public required AssetRefEntityPrototype prototype { get; init; }
        public NPCView? view { get; internal set; }
    }

    public static Notice<NPCData> OnNPCSpawnedEvent { get; } = new();

    public IReadOnlyList<NPCData> NPCDataList { get; } =
    [
        new() { role = NPCRole.Shopkeeper, prototype = AssetGuid.Of("npc_shopkeeper") },
        new() { role = NPCRole.Builder, prototype = AssetGuid.Of("npc_builder") },
        new() { role = NPCRole.Mentor, prototype = AssetGuid.Of("npc_mentor") },
    ];

    public NPCData? GetNPCData(NPCRole role) => NPCDataList.FirstOrDefault(data => data.role == role);

    protected override void OnCreated()
    {
        base.OnCreated();
        SimulationEvents.Subscribe<EventNPCSpawned>(this, spawned => OnNPCSpawned(spawned.Entity));
        SimulationEvents.Subscribe<EventNPCReachedItsDestination>(this, arrived => OnNPCReachedItsDestination(arrived.Entity));
    }

    void OnNPCSpawned(EntityHandle entity)
    {
        if (ViewOf(entity) is not { } view || GetNPCData(view.Role) is not { } data) return;
        data.view = view;
        OnNPCSpawnedEvent.Raise(data);
    }

    /// <summary>Lets a person who has arrived stand still. The builder also turns to the building on which he works.</summary>
    void OnNPCReachedItsDestination(EntityHandle entity)
    {
        if (ViewOf(entity) is not { } view) return;
        view.CharacterView.Animator.Play("WaitingIdle");
        if (view.Role != NPCRole.Builder || BuildingsManager.Instance?.Buildings.GetPriorityBuilding() is not { } building) return;
        if (BuildingsManager.WaitingSpot(building) is not { } spot) return;
        Q.Game.Send(new TeleportEntityCommand
        {
            entity = entity, position = view.Node.Position.ToFixed(), rotation = BuildingsManager.Turned(spot),
        });
    }

    static NPCView? ViewOf(EntityHandle entity) => EntityViews.Find(entity)?.Node.Get<NPCView>();
}
