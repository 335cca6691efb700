/*
 * Counts what the player does with items, from buying and picking up to equipping and scrapping.
 * Worth rates each deed, and 0 means that it doesn't match. ItemMission<T> holds the type filter
 * and the wording that three of the missions share; others filter by item or slot, or not at all.
 * MissionPickUpItem also keeps a set of items, which Worth reads and Advance fills.
 */
namespace Draskel.Accounts;

/// <summary>A mission about items of a type. <c>All</c> and <c>None</c>: of any type.</summary>
public abstract class ItemMission<T> : Mission<T> where T : Deed
{
    public ItemType ItemType { get; init; }

    /// <summary>What the description asks for: "a Weapon" or "3 items".</summary>
    protected string Wanted(string? name = null) =>
        $"{(TargetProgress == 1 ? "a" : $"{TargetProgress}")} {name ?? (IsAny ? "items" : $"{ItemType}")}";

    protected bool Fits(ItemType type) => IsAny || ItemType == type;

    private bool IsAny => ItemType is ItemType.None or ItemType.All;
}

public sealed class MissionBuyShopItem : ItemMission<ItemBought>
{
    protected override string UsualDescription => $"Buy {Wanted()}";

    protected override int Worth(ItemBought bought) => Fits(bought.Type) ? 1 : 0;
}

public sealed class MissionUpgradeItem : ItemMission<ItemUpgraded>
{
    protected override string UsualDescription => $"Upgrade {Wanted()}";

    protected override int Worth(ItemUpgraded upgraded) => Fits(upgraded.Type) ? 1 : 0;
}

/// <summary>Each kind of item counts once, and not at all if the player had dropped it himself.</summary>
public sealed class MissionPickUpItem : ItemMission<ItemPickedUp>
{
    private HashSet<AssetGuid> _itemsPickedUp = [];

    public AssetRefItemConfig ItemPickable { get; init; }

    protected override string UsualDescription => $"Pick up {Wanted(ItemPickable.IsNone ? null : Player.NameOf(ItemPickable.Id))}";

    internal override Mission For(Missions player)
    {
        var copy = (MissionPickUpItem)base.For(player);
        // Starts this player's mission with an empty set of its own. Items remembered elsewhere
        // would otherwise be worth 0 here.
        copy._itemsPickedUp = [];
        return copy;
    }

    protected override int Worth(ItemPickedUp taken)
    {
        // Only reads the set. Adding the item here would use it up even if SetProgress then
        // refused the step.
        if (taken.WasOwn || _itemsPickedUp.Contains(taken.Item)) return 0;
        // A named item outranks ItemType, which then isn't looked at.
        var isWanted = ItemPickable.IsNone ? Fits(taken.Type) : taken.Item == ItemPickable.Id;
        return isWanted ? 1 : 0;
    }

    protected override void Advance(Deed deed, int steps)
    {
        // Remembers the item only once SetProgress returns true, so a kind that was picked up
        // without effect can still count later.
        if (SetProgress(CurrentProgress + steps)) _itemsPickedUp.Add(((ItemPickedUp)deed).Item);
    }
}

public sealed class MissionUseQuickActionItem : Mission<QuickItemUsed>
{
    public AssetRefItemConfig ItemPickable { get; init; }

    protected override string UsualDescription =>
        $"Use {(TargetProgress == 1 ? "a" : $"{TargetProgress}")} {(ItemPickable.IsNone ? "Quick Action items" : Player.NameOf(ItemPickable.Id))}";

    protected override int Worth(QuickItemUsed used) => ItemPickable.IsNone || used.Item == ItemPickable.Id ? 1 : 0;
}

public sealed class MissionEquipItem : Mission<ItemEquipped>
{
    public required EquipmentSlotType[] SlotEquip { get; init; }

    protected override string UsualDescription => "NO Description";

    /// <summary>
    /// One matching slot is enough. An empty SlotEquip matches nothing, so no deed would advance
    /// the mission.
    /// </summary>
    protected override int Worth(ItemEquipped equipped) => SlotEquip.Contains(equipped.Slot) ? 1 : 0;
}

public sealed class MissionCollectGold : Mission<GoldPickedUp>
{
    protected override string UsualDescription => $"Collect {TargetProgress:N0} gold";

    /// <summary>
    /// Steps are pieces of gold, not pickups: a find of 40 is worth 40.
    /// </summary>
    protected override int Worth(GoldPickedUp gold) => gold.Amount;
}

public sealed class MissionDoubleClickItem : Mission<ItemAutoTransferred>;

public sealed class MissionScrapItem : Mission<ItemScrapped>
{
    protected override string UsualDescription => $"Scrap {TargetProgress} items";
}
