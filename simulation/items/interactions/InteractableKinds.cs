namespace Draskel.Simulation;

[AssetFolder("interactables/containers")]
public sealed class ItemContainerInteractableConfig : InteractableConfig
{
    public enum ContainerType { Solo, Multi, Drop }

    public ContainerType Type { get; init; }

    /// <summary>False while the container opens: pressing again would only call more enemies.</summary>
    public override bool IsOfUse(Frame frame, EntityHandle actor, EntityHandle entity) =>
        !frame.TryGet(entity, out Container container) || !container.TriggeredOpening || container.OpeningTimer <= 0;

    public override void Interact(Frame frame, EntityHandle actor, EntityHandle entity)
    {
        if (!frame.Has<Inventory>(entity) || !frame.Has<Container>(entity)) return;
        ref var container = ref frame.Ref<Container>(entity);
        if (container.IsSolo) Burst(frame, entity);
        else if (container.OpeningTimer <= 0) frame.Events.InventoryOpened(actor, frame.Ref<Inventory>(entity));
        else StartOpening(frame, actor, entity, ref container);
    }

    /// <summary>Throws all items out of a container that only one player can open.</summary>
    private static void Burst(Frame frame, EntityHandle entity)
    {
        ref var inventory = ref frame.Ref<Inventory>(entity);
        while (frame.Heap.List(inventory.InventoryItems) is { Count: > 0 } items)
        {
            var item = items[0];
            inventory.DropItem(frame, item);
            frame.Events.InventoryItemDropped(inventory, item.InstanceId);
        }
    }

    /// <summary>Starts to open a container. Nobody has to stand by until it is open.</summary>
    private static void StartOpening(Frame frame, EntityHandle actor, EntityHandle entity, ref Container container)
    {
        container.TriggeredOpening = true;
        RaidSpawner.HearNoise(frame, actor, entity);
        frame.Events.ContainerStartOpening(entity, actor);
        if (frame.Has<Interactable>(entity)) frame.Ref<Interactable>(entity).Stop(frame);
    }
}

/// <summary>Another character on the ground: mates help it up, and opponents of other teams finish it off.</summary>
[AssetFolder("interactables/characters")]
public sealed class PlayerInteractableConfig : InteractableConfig
{
    public override bool IsOfUse(Frame frame, EntityHandle actor, EntityHandle entity) => frame.IsDown(entity);

    public override void Interact(Frame frame, EntityHandle actor, EntityHandle entity)
    {
        if (!frame.TryGet(actor, out PlayerLink link) || !frame.Has<LastStand>(entity) || !frame.Has<Health>(entity)) return;

        ref var lastStand = ref frame.Ref<LastStand>(entity);
        if (!lastStand.IsActive || !lastStand.AssistingEntity.IsNone) return;
        if (frame.TryGet(entity, out PlayerLink other) && other.TeamId == link.TeamId)
        {
            lastStand.AssistingEntity = actor;
            frame.Events.StartedAssistingCharacterInLastStand(actor, entity);
            frame.Signals.OnStartedAssistingCharacterInLastStand(actor, entity);
        }
        else if (frame.Has<PlayerCharacter>(entity) && !frame.Global.Friendly)
        {
            Execute(frame, actor, entity);
        }
    }

    private static void Execute(Frame frame, EntityHandle actor, EntityHandle victim)
    {
        // A second aggressor would take the place of the first, whom nothing would ever set free.
        if (frame.IsBeingExecuted(victim)) return;

        ref var character = ref frame.Ref<PlayerCharacter>(victim);
        character.LastDamageSource = actor;
        var ways = frame.Heap.List(character.ExecutionConfigs);
        if (ways.Count > 0 && ways[frame.RNG.Next(0, ways.Count)].Find(frame) is { } way)
            frame.Signals.OnExecutionStarted(actor, victim, way);
    }
}

[AssetFolder("interactables/healing-stations")]
public sealed class HealingStationInteractableConfig : InteractableConfig
{
    public AssetRefEntityPrototype HealingAreaPrototype { get; init; }

    /// <summary>A station heals only once, even if two players press in the same moment.</summary>
    public override bool IsOfUse(Frame frame, EntityHandle actor, EntityHandle entity) =>
        frame.Ref<Interactable>(entity).InteractionsCount == 0;

    public override void Interact(Frame frame, EntityHandle actor, EntityHandle entity)
    {
        if (!frame.TryGet(entity, out Transform3D transform)) return;
        frame.SpawnFor(actor, HealingAreaPrototype.Id, transform.Position, FixedQuaternion.Identity);
    }
}

/// <summary>Takes a turret over. While that lasts, it holds its fire.</summary>
[AssetFolder("interactables/turrets")]
public sealed class AutomaticTurretInteractableConfig : InteractableConfig
{
    public LayerMask OnHackedTargetsLayerMask { get; init; }

    /// <summary>False for a turret that was destroyed, which may happen while a player takes it over.</summary>
    public override bool IsOfUse(Frame frame, EntityHandle actor, EntityHandle entity) => !frame.IsDead(entity);

    public override void InteractionAnticipation(Frame frame, EntityHandle actor, EntityHandle entity)
    {
        if (!frame.Has<AutomaticTurret>(entity)) return;
        ref var turret = ref frame.Ref<AutomaticTurret>(entity);
        turret.HasStartedDeploying = false;
        turret.IsDeployed = false;
        turret.IsTryingToUseWeapon = false;
        turret.DeploymentElapsedTime = 0;
        turret.ElapsedTimeSinceDeployed = 0;
        if (frame.TryGet(entity, out Transform3D transform)) turret.CurrentAimDirection = transform.Forward;
    }

    public override void Interact(Frame frame, EntityHandle actor, EntityHandle entity)
    {
        if (!frame.Has<PlayerLink>(actor) || !frame.Has<AutomaticTurret>(entity) || !frame.Has<TargetProvider>(entity)) return;

        // The turret forgets its target. Otherwise, it could go on firing at the player who took it over.
        ref var provider = ref frame.Ref<TargetProvider>(entity);
        provider.TargetsLayerMask = OnHackedTargetsLayerMask;
        provider.TargetEntity = EntityHandle.None;
        frame.Signals.OnClaimed(entity, actor);
        frame.Ref<AutomaticTurret>(entity).StartDeploying(frame, entity);
    }
}
