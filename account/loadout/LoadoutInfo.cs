using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>What a player wears and carries.</summary>
public sealed class LoadoutInfo
{
    private readonly InventoryItem[] _worn = new InventoryItem[(int)EquipmentSlotType.All];

    public LoadoutInfo(params IEnumerable<(EquipmentSlotType Slot, InventoryItem Item)> worn)
    {
        foreach (var (slot, item) in worn) this[slot] = item;
    }

    public LoadoutInfo(EntityHandle entity, Frame frame)
    {
        foreach (var slot in LoadoutSlot.All)
        {
            var item = EquipmentSlots.ItemOf(frame, entity, slot.Slot);
            if (!item.IsNull()) this[slot.Slot] = item with { Type = slot.ItemType };
        }

        if (frame.TryGet(entity, out Inventory bag)) Backpack = [.. frame.Heap.List(bag.InventoryItems)];
    }

    /// <summary>The item that is worn in a slot. The empty item: nothing is worn there.</summary>
    public InventoryItem this[EquipmentSlotType slot] { get => _worn[(int)slot]; internal set => _worn[(int)slot] = value; }

    public InventoryItem Weapon => this[EquipmentSlotType.Weapon];
    public InventoryItem Armor => this[EquipmentSlotType.Armor];
    public InventoryItem QuickActionItem1 => this[EquipmentSlotType.Action1];
    public InventoryItem QuickActionItem2 => this[EquipmentSlotType.Action2];
    public InventoryItem PassiveItem1 => this[EquipmentSlotType.Passive1];
    public InventoryItem PassiveItem2 => this[EquipmentSlotType.Passive2];
    public InventoryItem Outfit => this[EquipmentSlotType.Outfit];

    public InventoryItem[] Backpack { get; internal set; } = [];

    /// <summary>Records that this game can't read. They are written back as they were.</summary>
    public UnreadableRecords Unread { get; init; } = new();

    public IEnumerable<InventoryItem> Items => _worn.Where(item => !item.IsNull()).Concat(Backpack);

    /// <summary>The worn items that can be lost in a raid and bought back. The backpack's items aren't among them.</summary>
    public IEnumerable<InventoryItem> Gear =>
        LoadoutSlot.All.Where(slot => slot.CanBeLost).Select(slot => this[slot.Slot]).Where(item => !item.IsNull());

    /// <summary>All items that can be lost in a raid: everything except the outfit.</summary>
    public IEnumerable<InventoryItem> Losable => Gear.Concat(Backpack);

    public bool IsEmpty() => !Losable.Any();

    public LoadoutInfo Copy()
    {
        var copy = new LoadoutInfo { Backpack = [.. Backpack], Unread = Unread };
        _worn.CopyTo(copy._worn, 0);
        return copy;
    }

    /// <summary>Replaces all items except the outfit by those of <c>other</c>.</summary>
    public void PutOn(LoadoutInfo other)
    {
        foreach (var slot in LoadoutSlot.All.Where(static slot => slot.CanBeLost)) this[slot.Slot] = other[slot.Slot];
        Backpack = [.. other.Backpack];
    }

    public LoadoutInfo Without(IReadOnlyCollection<InventoryItem> missing)
    {
        var rest = Copy();
        foreach (var slot in LoadoutSlot.All.Where(slot => missing.Contains(rest[slot.Slot]))) rest[slot.Slot] = default;
        rest.Backpack = [.. Backpack.Where(item => !missing.Contains(item))];
        return rest;
    }

    /// <summary>Gives every item a new id.</summary>
    public void Sanitize()
    {
        foreach (var slot in LoadoutSlot.All) Renew(ref _worn[(int)slot.Slot]);
        foreach (ref var item in Backpack.AsSpan()) Renew(ref item);
    }

    /// <summary>Writes the items into the data with which the player enters a session.</summary>
    public void WriteTo(RuntimePlayer player)
    {
        player.Weapon = Weapon;
        player.Armor = Armor;
        player.Outfit = Outfit;
        player.Passive1 = PassiveItem1;
        player.Passive2 = PassiveItem2;
        player.QuickAction1 = QuickActionItem1;
        player.QuickAction2 = QuickActionItem2;
        player.Backpack = [.. Backpack];
    }

    public JsonObject ToSave(RuleContext rules, bool withBackpack = false)
    {
        var saved = new JsonObject();
        foreach (var slot in LoadoutSlot.All) saved[slot.SaveName] = ItemRecord.Write(rules, this[slot.Slot]);
        if (withBackpack) saved["backpack"] = new JsonArray([.. Backpack.Select(item => ItemRecord.Write(rules, item))]);
        if (Unread.Count > 0) saved["unread"] = Unread.WriteAll([]);
        return saved;
    }

    /// <summary>A slot whose item can't be read is empty, so that the player can use it. A later version that can read the item puts it into the backpack.</summary>
    public void FromSave(RuleContext rules, JsonNode? saved)
    {
        Unread.Clear();
        var all = saved as JsonObject;
        foreach (var slot in LoadoutSlot.All) this[slot.Slot] = Unread.Read(all?[slot.SaveName] as JsonObject, Read);
        Backpack =
        [
            .. Backpack,
            .. Unread.ReadAll(all?["backpack"] as JsonArray, Read),
            .. Unread.ReadAll(all?["unread"] as JsonArray, Read),
        ];

        InventoryItem Read(JsonNode record) => ItemRecord.Read(rules, record);
    }

    private static void Renew(ref InventoryItem item)
    {
        if (!item.IsNull()) item.InstanceId = ItemIdGenerator.Next();
    }
}
