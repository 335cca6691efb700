namespace Draskel.Simulation;

/// <summary>Items on the ground: how they come there, who touches them, and when they vanish.</summary>
public sealed partial class PickableSystem : TickSystem, IAdded<Pickable>, ISignalOnTriggerEnter3D, ISignalOnTriggerExit3D
{
    private const int SecondsOfCoins = 25;

    public void OnAdded(Frame frame, EntityHandle entity, ref Pickable pickable) => pickable.Source = entity;

    public override void Update(Frame frame)
    {
        foreach (var player in frame.Each<PlayerLink>())
        {
            switch (frame.GetPlayerCommand(frame.Ref<PlayerLink>(player).Player))
            {
                case TryPickUpAndEquipCommand equip: Take(frame, player, equip.PickableEntity, isWorn: true); break;
                case TryPickUpAndLootCommand loot: Take(frame, player, loot.PickableEntity, isWorn: false); break;
            }
        }

        if (frame.DeltaTime == 0) return;
        foreach (var entity in frame.Each<Pickable, PhysicsCollider3D, Timer>()) GrowOlder(frame, entity);
    }

    public void OnTriggerEnter3D(Frame frame, TriggerContact contact)
    {
        if (!frame.Has<Pickable>(contact.Entity)) return;
        var toucher = contact.Other;
        if (!frame.Has<PlayerCharacter>(toucher))
        {
            // Drones are after coins alone: they must not take an item from the player who stands there.
            if (!IsCoin(frame, contact.Entity) || !frame.TryGet(toucher, out Drone drone)) return;
            if (drone.Config.Find(frame) is not { CanPickUpCoins: true }) return;
        }
        else if (frame.IsWalledOff(contact.Entity, toucher))
        {
            frame.Physics.TurnAway(contact.Entity, toucher);
            return;
        }

        ref var pickable = ref frame.Ref<Pickable>(contact.Entity);
        frame.Events.PickableTriggerEnter(contact.Entity, toucher, pickable);
        pickable.TargetCharacter = toucher;

        if (ConfigOf(frame, contact.Entity) is not { } config) return;

        // An item with `IsKept` is ignored if the character has just dropped it. Otherwise, a player who makes room in his backpack would have it back at once.
        if (toucher == pickable.Source && config.IsKept && IsNew(frame, contact.Entity)) return;
        config.PickableAction(frame, contact.Entity, ref pickable);
    }

    public void OnTriggerExit3D(Frame frame, TriggerContact contact)
    {
        if (frame.TryGet(contact.Entity, out Pickable pickable) && frame.Has<PlayerCharacter>(contact.Other))
            frame.Events.PickableTriggerExit(contact.Entity, contact.Other, pickable);
    }

    /// <summary>Gives an item on the ground to the player who asks for it, if his character stands on it and has its hands free. The player gets what really
    /// lies there, whatever his client says about it.</summary>
    internal static void Take(Frame frame, EntityHandle character, EntityHandle entity, bool isWorn)
    {
        if (!frame.Has<Pickable>(entity) || !frame.HasFreeHands(character) || !IsTouchedBy(frame, entity, character)) return;
        ref var pickable = ref frame.Ref<Pickable>(entity);
        pickable.TargetCharacter = character;
        if (isWorn) ConfigOf(frame, entity)?.TryPickUpAndEquip(frame, entity, ref pickable);
        else ConfigOf(frame, entity)?.TryPickUpAndLoot(frame, entity, ref pickable);
    }

    private static void GrowOlder(Frame frame, EntityHandle entity)
    {
        ref var pickable = ref frame.Ref<Pickable>(entity);
        ref var collider = ref frame.Ref<PhysicsCollider3D>(entity);
        ref var timer = ref frame.Ref<Timer>(entity);
        var isCoin = IsCoin(frame, entity);
        ref var item = ref pickable.InventoryItem;
        if (item.Type == ItemType.QuickActionItem && item.Config.Find(frame) is QuickActionItemConfig config)
            config.Reload(frame, ref item.Data.QuickActionItem, frame.DeltaTime);

        if (collider.Enabled && pickable.Config.Find(frame) is HealPickableConfig) HealHurtCharacter(frame, entity, ref pickable);
        if (!timer.HasExpired(frame)) return;
        if (!collider.Enabled)
        {
            collider.Enabled = true;
            if (isCoin) timer.SetFromTime(frame, SecondsOfCoins, scaled: false);
        }
        else if (isCoin && pickable.TargetCharacter.IsNone)
        {
            frame.Destroy(entity);
        }
    }

    /// <summary>Heals a hurt character that stands on the item. It may have been healthy when it came.</summary>
    private static void HealHurtCharacter(Frame frame, EntityHandle entity, ref Pickable pickable)
    {
        foreach (ref readonly var guest in frame.Physics.GuestsOf(entity))
        {
            if (!HealPickableConfig.CanHeal(frame, guest.Other)) continue;
            pickable.TargetCharacter = guest.Other;
            ConfigOf(frame, entity)!.PickableAction(frame, entity, ref pickable);
            return;
        }
    }

    /// <summary>Whether the character stands on the item, and no thin wall is between them.</summary>
    public static bool IsTouchedBy(Frame frame, EntityHandle entity, EntityHandle character)
    {
        foreach (ref readonly var guest in frame.Physics.GuestsOf(entity))
        {
            if (guest.Other == character) return !frame.IsWalledOff(entity, character);
        }

        return false;
    }

    /// <summary>Whether the item became touchable just now. A character that touches it at this moment already stood there before.</summary>
    private static bool IsNew(Frame frame, EntityHandle entity) =>
        frame.TryGet(entity, out Timer timer) && frame.Clock - timer.Tick <= 2;

    private static bool IsCoin(Frame frame, EntityHandle entity) =>
        frame.Ref<Pickable>(entity).InventoryItem.Config.Find(frame) is CoinConfig;

    private static PickableConfig? ConfigOf(Frame frame, EntityHandle entity) => frame.Ref<Pickable>(entity).Config.Find(frame);
}
