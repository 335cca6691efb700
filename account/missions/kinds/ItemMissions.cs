namespace Draskel.Accounts;

/// <summary>A mission about items of a type. <c>ALL</c> and <c>None</c>: of any type.</summary>
public abstract class ItemMission<T> : Mission<T> where T : Deed
{
    public ItemType itemType { get; init; }

    /// <summary>What the description asks for: "a Weapon" or "3 items".</summary>
    protected string Wanted(string? name = null) =>
        $"{(TargetProgress == 1 ? "a" : $"{TargetProgress}")} {name ?? (IsAny ? "items" : $"{itemType}")}";

    protected bool Fits(ItemType type) => IsAny || itemType == type;

    private bool IsAny => itemType is ItemType.None or ItemType.ALL;
}

public sealed class Mission_BuyShopItem : ItemMission<ItemBought>
{
    protected override string UsualDescription => $"Buy {Wanted()}";

    protected override int Worth(ItemBought bought) => Fits(bought.Type) ? 1 : 0;
}

public sealed class Mission_UpgradeItem : ItemMission<ItemUpgraded>
{
    protected override string UsualDescription => $"Upgrade {Wanted()}";

    protected override int Worth(ItemUpgraded upgraded) => Fits(upgraded.Type) ? 1 : 0;
}

/// <summary>Each kind of item counts once, and not at all if the player had dropped it himself.</summary>
public sealed class Mission_PickUpItem : ItemMission<ItemPickedUp>
{
    private HashSet<AssetGuid> _itemsPickUP = [];

    public AssetRefItemConfig itemPickable { get; init; }

    protected override string UsualDescription => $"Pick up {Wanted(itemPickable.IsNone ? null : Player.NameOf(itemPickable.Id))}";

    internal override Mission For(Missions player)
    {
        var copy = (Mission_PickUpItem)base.For(player);
        copy._itemsPickUP = [];
        return copy;
    }

    protected override int Worth(ItemPickedUp taken)
    {
        if (taken.WasOwn || _itemsPickUP.Contains(taken.Item)) return 0;
        var isWanted = itemPickable.IsNone ? Fits(taken.Type) : taken.Item == itemPickable.Id;
        return isWanted ? 1 : 0;
    }

    protected override void Advance(Deed deed, int steps)
    {
        if (SetProgress(CurrentProgress + steps)) _itemsPickUP.Add(((ItemPickedUp)deed).Item);
    }
}

public sealed class Mission_UseQuickActionItem : Mission<QuickItemUsed>
{
    public AssetRefItemConfig itemPickable { get; init; }

    protected override string UsualDescription =>
        $"Use {(TargetProgress == 1 ? "a" : $"{TargetProgress}")} {(itemPickable.IsNone ? "Quick Action items" : Player.NameOf(itemPickable.Id))}";

    protected override int Worth(QuickItemUsed used) => itemPickable.IsNone || used.Item == itemPickable.Id ? 1 : 0;
}

public sealed class Mission_EquipItem : Mission<ItemEquipped>
{
    public required EquipmentSlotType[] SlotEquip { get; init; }

    protected override string UsualDescription => "NO Description";

    protected override int Worth(ItemEquipped equipped) => SlotEquip.Contains(equipped.Slot) ? 1 : 0;
}

public sealed class Mission_CollectGold : Mission<GoldPickedUp>
{
    protected override string UsualDescription => $"Collect {TargetProgress:N0} gold";

    protected override int Worth(GoldPickedUp gold) => gold.Amount;
}

public sealed class Mission_DoubleClickItem : Mission<ItemAutoTransferred>;

public sealed class Mission_ScrapItem : Mission<ItemScrapped>
{
    protected override string UsualDescription => $"Scrap {TargetProgress} items";
}
