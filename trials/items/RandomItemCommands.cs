using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Items;

/// <summary>Draws random commands for players: mostly possible ones, sometimes nonsense, and now and then an old one once more.</summary>
public sealed class RandomItemCommands(Frame frame, EntityHandle[] players, EntityHandle[] boxes, ItemConfig[] items, Random random)
{
    private const int MostOnTheGround = 150;
    private readonly List<Command> _old = [];

    public Command Draw(EntityHandle sender)
    {
        if (_old.Count > 0 && random.Next(20) == 0) return _old[random.Next(_old.Count)];

        var order = Make(sender);
        if (_old.Count < 300) _old.Add(order);
        else _old[random.Next(_old.Count)] = order;
        return order;
    }

    private Command Make(EntityHandle sender)
    {
        var grid = AnyGrid(sender);
        var owner = random.Next(40) == 0 ? One(players) : sender;
        var slot = (EquipmentSlotType)random.Next(random.Next(30) == 0 ? 12 : 8);
        var mayBring = frame.Count<Pickable>() < MostOnTheGround;
        return random.Next(100) switch
        {
            < 30 => Move(grid, AnyGrid(sender)),
            < 38 => new DropInventoryItemCommand { SourceInventory = grid, InstanceId = AnyItem(grid) },
            < 42 => new DropSlotInventoryItemCommand { Owner = owner, SlotType = slot },
            < 54 => Equip(owner, grid, slot),
            < 62 => Unequip(owner, grid, slot),
            < 64 => new RemoveEquippedItemCommand { Owner = owner, SlotType = slot },
            < 66 => new RemoveInventoryItemCommand { Owner = grid, InstanceId = AnyItem(grid) },
            < 68 => new UpgradeInventoryItemCommand { Owner = owner, InstanceId = AnyItem(owner) },
            < 71 => EquipNew(owner, slot),

            // `mayBring` is false if many items lie on the ground. The next two cases are skipped then, and the player picks an item up instead.
            < 77 when mayBring => new AddNewInventoryItemCommand { Owner = grid, InventoryItem = NewItem() },
            < 80 when mayBring => new DropNewInventoryItemCommand { Owner = owner, InventoryItem = NewItem() },
            < 84 => Answer(owner, AnyPickable(sender)),
            < 89 => new TryPickUpAndLootCommand { PickableEntity = AnyPickable(sender), PlayerEntity = owner },
            < 93 => new TryPickUpAndEquipCommand { PickableEntity = AnyPickable(sender), PlayerEntity = owner },
            < 97 => new InteractCommand { Interactable = One(boxes) },
            _ => new StopInteractingCommand { Interactable = One(boxes) },
        };
    }

    private MoveInventoryItemCommand Move(EntityHandle source, EntityHandle target)
    {
        var id = AnyItem(source);
        var (x, y) = random.Next(3) == 0 && FindLike(source, id, target) is { StackSize: > 0 } like ? (like.X, like.Y) : AnyCell(target);
        return new()
        {
            SourceInventory = source, TargetInventory = target, InstanceId = id, EndX = x, EndY = y,
            WantRotation = random.Next(3) == 0,
        };
    }

    /// <summary>Creates a command that puts on a random item, three times out of four into a slot that takes such an item.</summary>
    private EquipInventoryItemCommand Equip(EntityHandle owner, EntityHandle source, EquipmentSlotType slot)
    {
        var id = AnyItem(source);
        if (random.Next(4) != 0 && frame.Has<Inventory>(source)) slot = SlotFor(frame.Ref<Inventory>(source).GetItem(frame, id), slot);
        return new() { Owner = owner, SourceInventory = source, InstanceId = id, SlotType = slot };
    }

    private EquipNewInventoryItemCommand EquipNew(EntityHandle owner, EquipmentSlotType slot)
    {
        var item = NewItem();
        return new() { Owner = owner, SlotType = random.Next(4) == 0 ? slot : SlotFor(item, slot), InventoryItem = item };
    }

    private UnequipInventoryItemCommand Unequip(EntityHandle owner, EntityHandle target, EquipmentSlotType slot)
    {
        var (x, y) = AnyCell(target);
        return new() { Owner = owner, TargetInventory = random.Next(20) == 0 ? default : target, SlotType = slot, X = x, Y = y };
    }

    private PickableItemEncounteredActionResultCommand Answer(EntityHandle owner, EntityHandle pickable) => new()
    {
        Owner = owner, Pickable = pickable, Equip = random.Next(5) == 0,
        InventoryItem = frame.TryGet(pickable, out Pickable there) && random.Next(10) != 0 ? there.InventoryItem : NewItem(),
    };

    /// <summary>A random new item: in a third of all cases, the first item that can be stacked.</summary>
    private InventoryItem NewItem()
    {
        var config = random.Next(3) == 0 ? items.First(item => item.MaxStackSize > 1) : items[random.Next(items.Length)];
        var id = random.Next(4) switch { 0 => random.Next(-5, 400), 1 => random.Next(), _ => 0 };
        return new()
        {
            Config = random.Next(50) == 0 ? new AssetRefItemConfig(AssetGuid.Of("unheard of")) : new AssetRefItemConfig(config.Id),
            Type = config.ItemType, InstanceId = id, StackSize = (ushort)random.Next(config.MaxStackSize + 1),
            X = (ushort)random.Next(5), Y = (ushort)random.Next(5),
        };
    }

    /// <summary>Mostly a box or a grid of the sender's own, rarely another player's grid, or an entity that has none.</summary>
    private EntityHandle AnyGrid(EntityHandle sender) => random.Next(40) switch
    {
        < 18 => sender,
        < 22 => frame.Ref<PlayerCharacter>(sender).PocketSlots,
        < 37 => One(boxes),
        37 => One(players),
        38 => frame.Ref<PlayerCharacter>(One(players)).PocketSlots,
        _ => new EntityHandle(random.Next(-5, 5000), random.Next(3)),
    };

    private int AnyItem(EntityHandle grid)
    {
        if (!frame.Has<Inventory>(grid) || random.Next(50) == 0) return random.Next(-5, 1000);
        var list = frame.Heap.List(frame.Ref<Inventory>(grid).InventoryItems);
        return list.Count == 0 ? 0 : list[random.Next(list.Count)].InstanceId;
    }

    /// <summary>Finds an item in <c>target</c> of the same kind as the item <c>id</c> in <c>source</c>: the two may make one stack.</summary>
    private InventoryItem FindLike(EntityHandle source, int id, EntityHandle target)
    {
        if (!frame.Has<Inventory>(source) || !frame.Has<Inventory>(target)) return default;
        var item = frame.Ref<Inventory>(source).GetItem(frame, id);
        foreach (ref var other in frame.Heap.List(frame.Ref<Inventory>(target).InventoryItems))
        {
            if (other.Config == item.Config && other.InstanceId != id) return other;
        }

        return default;
    }

    /// <summary>A random cell: in half of all cases one with an item, if there is any. The others may lie outside of the grid.</summary>
    private (int X, int Y) AnyCell(EntityHandle grid)
    {
        if (frame.Has<Inventory>(grid) && random.Next(2) == 0)
        {
            var list = frame.Heap.List(frame.Ref<Inventory>(grid).InventoryItems);
            if (list.Count > 0 && list[random.Next(list.Count)] is var item) return (item.X, item.Y);
        }

        return (random.Next(-1, 5), random.Next(100) == 0 ? random.Next(-70000, 70000) : random.Next(-1, 5));
    }

    private EntityHandle AnyPickable(EntityHandle sender)
    {
        var chosen = EntityHandle.None;
        var seen = 0;
        var isOwn = random.Next(10) != 0;
        foreach (var entity in frame.Each<Pickable>())
        {
            if ((!isOwn || frame.Ref<Pickable>(entity).TargetCharacter == sender) && random.Next(++seen) == 0) chosen = entity;
        }

        return chosen;
    }

    private EquipmentSlotType SlotFor(in InventoryItem item, EquipmentSlotType otherwise) => item.Config.Find(frame) switch
    {
        WeaponConfig => EquipmentSlotType.Weapon,
        ArmorConfig => EquipmentSlotType.Armor,
        PassiveItemConfig => EquipmentSlotType.Passive1 + random.Next(2),
        QuickActionItemConfig => EquipmentSlotType.Action1 + random.Next(2),
        OutfitConfig => EquipmentSlotType.Outfit,
        _ => otherwise,
    };

    private T One<T>(T[] all) => all[random.Next(all.Length)];
}
