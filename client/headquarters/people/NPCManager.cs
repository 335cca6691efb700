namespace Draskel.Client;

/// <summary>The people of the headquarters. They are part of its session, as the player is.</summary>
public sealed class NPCManager : Manager<NPCManager>
{
    public enum NPCState { None = 0, Waiting = 1, Working = 2, Fighting = 3 }

    /// <summary>A person of the headquarters. <c>View</c>: null until the person has appeared.</summary>
    public sealed class NPCData
    {
        public required NPCRole Role { get; init; }
        public required AssetRefEntityPrototype Prototype { get; init; }
        public NPCView? View { get; internal set; }
    }

    public static Notice<NPCData> OnNPCSpawnedEvent { get; } = new();

    public IReadOnlyList<NPCData> NPCDataList { get; } =
    [
        new() { Role = NPCRole.Shopkeeper, Prototype = AssetGuid.Of("npc_shopkeeper") },
        new() { Role = NPCRole.Builder, Prototype = AssetGuid.Of("npc_builder") },
        new() { Role = NPCRole.Mentor, Prototype = AssetGuid.Of("npc_mentor") },
    ];

    public NPCData? GetNPCData(NPCRole role) => NPCDataList.FirstOrDefault(data => data.Role == role);

    protected override void OnCreated()
    {
        base.OnCreated();
        SimulationEvents.Subscribe<EventNPCSpawned>(this, spawned => OnNPCSpawned(spawned.Entity));
        SimulationEvents.Subscribe<EventNPCReachedItsDestination>(this, arrived => OnNPCReachedItsDestination(arrived.Entity));
    }

    private void OnNPCSpawned(EntityHandle entity)
    {
        if (ViewOf(entity) is not { } view || GetNPCData(view.Role) is not { } data) return;
        data.View = view;
        OnNPCSpawnedEvent.Raise(data);
    }

    /// <summary>Lets a person who has arrived stand still. The builder also turns to the building on which he works.</summary>
    private void OnNPCReachedItsDestination(EntityHandle entity)
    {
        if (ViewOf(entity) is not { } view) return;
        view.CharacterView.Animator.Play("WaitingIdle");
        if (view.Role != NPCRole.Builder || BuildingsManager.Instance?.Buildings.GetPriorityBuilding() is not { } building) return;
        if (BuildingsManager.WaitingSpot(building) is not { } spot) return;
        Q.Game.Send(new TeleportEntityCommand
        {
            Entity = entity, Position = view.Node.Position.ToFixed(), Rotation = BuildingsManager.Turned(spot),
        });
    }

    private static NPCView? ViewOf(EntityHandle entity) => EntityViews.Find(entity)?.Node.Get<NPCView>();
}
