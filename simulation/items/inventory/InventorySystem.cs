namespace Draskel.Simulation;

/// <summary>Gives grids and slots to their owners, and does what players ask for in their backpacks.</summary>
public sealed partial class InventorySystem : TickSystem, ISignalOnKilled, ISignalOnQuickActionItemConsumed,
    IAdded<Inventory>, IRemoved<Inventory>, IRemoved<PlayerCharacter>, IAdded<Pot>,
    IAdded<WeaponSlot>, IAdded<ArmorSlot>, IAdded<DroneSlot>, IAdded<OutfitSlot>,
    IAdded<PassiveItemSlot1>, IAdded<PassiveItemSlot2>, IAdded<QuickActionItemSlot1>, IAdded<QuickActionItemSlot2>
{
    public void OnAdded(Frame frame, EntityHandle entity, ref Inventory inventory) => inventory.Init(frame, entity);

    public void OnRemoved(Frame frame, EntityHandle entity, ref Inventory inventory) => frame.Heap.Free(ref inventory.InventoryItems);

    /// <summary>Removes the character's pocket with the character. A pocket is an entity of its own, and everybody could empty it once it has no
    /// owner.</summary>
    public void OnRemoved(Frame frame, EntityHandle entity, ref PlayerCharacter character) => frame.Destroy(character.PocketSlots);

    /// <summary>Prepares and loads a weapon that its holder has from the start, since such a weapon is never put on.</summary>
    public void OnAdded(Frame frame, EntityHandle entity, ref WeaponSlot slot)
    {
        slot.Owner = entity;
        if (slot.WeaponInventoryItem.Data.Kind != 0 || slot.WeaponInventoryItem.IsNull()) return;
        WeaponSlot.Prepare(frame, entity, ref slot.WeaponInventoryItem);
    }

    public void OnAdded(Frame frame, EntityHandle entity, ref ArmorSlot slot) => slot.Owner = entity;
    public void OnAdded(Frame frame, EntityHandle entity, ref DroneSlot slot) => slot.Owner = entity;
    public void OnAdded(Frame frame, EntityHandle entity, ref OutfitSlot slot) => slot.Owner = entity;
    public void OnAdded(Frame frame, EntityHandle entity, ref PassiveItemSlot1 slot) => slot.Owner = entity;
    public void OnAdded(Frame frame, EntityHandle entity, ref PassiveItemSlot2 slot) => slot.Owner = entity;
    public void OnAdded(Frame frame, EntityHandle entity, ref QuickActionItemSlot1 slot) => slot.Owner = entity;
    public void OnAdded(Frame frame, EntityHandle entity, ref QuickActionItemSlot2 slot) => slot.Owner = entity;

    /// <summary>Fills a pot with gold, and by chance with something that heals.</summary>
    public void OnAdded(Frame frame, EntityHandle entity, ref Pot pot)
    {
        if (!frame.Has<Inventory>(entity) || frame.GameplaySettings is not { } settings) return;

        var range = frame.Global.PotGoldRange;
        PutNew(frame, entity, settings.CoinConfig, frame.RNG.Next(range.X.ToInt(), range.Y.ToInt()));
        if (frame.RNG.Next(0, 100) < frame.Global.PotsHealDropChances) PutNew(frame, entity, settings.HealConfig, 1);
    }

    public override void Update(Frame frame)
    {
        OpenContainers(frame);
        if (!frame.IsVerified) return;

        Recharge(frame);
        foreach (var character in frame.Each<PlayerLink>())
        {
            if (frame.GetPlayerCommand(frame.Ref<PlayerLink>(character).Player) is { } command)
                InventoryOrders.Apply(frame, character, command);
        }
    }

    /// <summary>Drops an item before the owner's feet.</summary>
    public static void Drop(Frame frame, EntityHandle dropper, InventoryItem stack) =>
        frame.Signals.OnItemDroppedFromInventorySlot(dropper, ref stack, EquipmentSlotType.Weapon);

    private static void OpenContainers(Frame frame)
    {
        foreach (var entity in frame.Each<Container>())
        {
            ref var container = ref frame.Ref<Container>(entity);
            if (container.OpeningTimer <= 0 || !container.TriggeredOpening) continue;
            container.OpeningTimer -= frame.DeltaTime;
            if (container.OpeningTimer > 0) continue;
            container.AlreadyOpen = true;
            frame.Events.ContainerOpened(entity);
        }
    }

    /// <summary>Lets the cooldown of items in backpacks pass. For items in slots, <c>QuickActionItemSystem</c> does so.</summary>
    private static void Recharge(Frame frame)
    {
        foreach (var entity in frame.Each<Inventory>())
        {
            foreach (ref var item in frame.Heap.List(frame.Ref<Inventory>(entity).InventoryItems).Span)
            {
                if (item.Type == ItemType.QuickActionItem && item.Config.Find(frame) is QuickActionItemConfig config)
                    config.Reload(frame, ref item.Data.QuickActionItem, frame.DeltaTime);
            }
        }
    }

    private static void PutNew(Frame frame, EntityHandle entity, AssetRefItemConfig config, int amount)
    {
        var item = InventoryItem.FromConfig(config, ItemType.All, frame.NextItemId(), amount);
        frame.Ref<Inventory>(entity).TryAddItem(frame, ref item, out _, ignoreStackSize: true);
    }
}
