using Draskel.Accounts;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Moves;

/// <summary>Counts all items by kind, and their upgrades. It uses none of the rules that it is there to check.</summary>
public sealed class ItemCounter(RuleContext rules)
{
    private readonly Dictionary<int, int> _ids = [];

    public SortedDictionary<string, int> Units { get; } = new(StringComparer.Ordinal);

    /// <summary>A fault that the counts don't show: two items with the same id, or two in the same cells. Null: none.</summary>
    public string? Fault { get; private set; }

    /// <summary>What the player wears once the session has carried out all commands under way.</summary>
    public static InventoryItem[] WornBy(PlayedAccount account)
    {
        var worn = new InventoryItem[(int)EquipmentSlotType.All];
        for (var slot = 0; slot < worn.Length; slot++)
            worn[slot] = EquipmentSlots.ItemOf(account.Frame, account.Character, (EquipmentSlotType)slot);
        foreach (var order in account.UnderWay)
        {
            if (order is RemoveEquippedItemCommand remove) worn[(int)remove.SlotType] = default;
            else if (order is EquipNewInventoryItemCommand equip) worn[(int)equip.SlotType] = equip.InventoryItem;
        }

        return worn;
    }

    public static IEnumerable<InventoryItem> In(Frame frame, EntityHandle owner) =>
        frame.TryGet(owner, out Inventory grid) ? frame.Heap.List(grid.InventoryItems).Span.ToArray() : [];

    public void Add(in InventoryItem item, int sign = 1)
    {
        if (rules.ConfigOf(item) is not { } config) return;
        Add(config.ItemId, item.StackSize * sign);
        var level = config is WeaponConfig ? item.Data.Weapon.Level : config is ArmorConfig ? item.Data.Armor.Level : 0;
        Add("levels", level * sign);
        _ids[item.InstanceId] = _ids.GetValueOrDefault(item.InstanceId) + sign;
        if (_ids[item.InstanceId] > 1) Fault ??= $"two items have the number {item.InstanceId}; one is {config.ItemId}";
    }

    public void Add(IEnumerable<InventoryItem> items)
    {
        foreach (var item in items) Add(item);
    }

    public void Add(string kind, int units) => Units[kind] = Units.GetValueOrDefault(kind) + units;

    public void AddStash(Stash stash)
    {
        foreach (var grid in stash.Inventories.Append(stash.Overflow))
        {
            Add(grid.InventoryItems);
            using var cells = grid.CreateInventoryItemGrid();
            if (cells.CountTaken() != grid.InventoryItems.Sum(item => rules.ConfigOf(item)!.SizeX * rules.ConfigOf(item)!.SizeY))
                Fault ??= $"items lie upon each other among {grid.Type}";
        }
    }

    /// <summary>Adds all items in the session and those on their way there. Those on their way out of it are already in the stash.</summary>
    public void AddSession(PlayedAccount account)
    {
        var frame = account.Frame;

        // Commands under way are counted before the grids: otherwise the id of an item on its way out would seem to exist twice.
        foreach (var order in account.UnderWay)
        {
            if (order is RemoveInventoryItemCommand remove && frame.TryGet(remove.Owner, out Inventory grid))
                Add(grid.GetItem(frame, remove.InstanceId), -1);
            else if (order is AddNewInventoryItemCommand add) Add(add.InventoryItem);
            else if (order is DropNewInventoryItemCommand drop) Add(drop.InventoryItem);
            else if (order is UpgradeInventoryItemCommand) Add("levels", 1);
        }

        foreach (var entity in frame.Each<Inventory>()) Add(In(frame, entity));
        foreach (var entity in frame.Each<Pickable>()) Add(frame.Ref<Pickable>(entity).InventoryItem);
        Add(WornBy(account));
        Add("coin", frame.Ref<PlayerLink>(account.Character).Gold);
    }
}
