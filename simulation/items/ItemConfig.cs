namespace Draskel.Simulation;

/// <summary>What all items of a kind have in common.</summary>
public abstract class ItemConfig : Asset, IChecked
{
    /// <summary>The item's name. By it the client finds the item's view, its picture, and saved items.</summary>
    public string ItemId => Name;

    /// <summary>Says where the item can lie, and where it can be worn. Dogs and drones share one type, since they are worn in the same slot.</summary>
    public abstract ItemType ItemType { get; }

    /// <summary>May turn up as random loot.</summary>
    public bool IsDroppable { get; init; } = true;

    /// <summary>Cells that it covers when it isn't turned.</summary>
    [Allowed(1, 6)] public ushort SizeX { get; init; } = 1;
    [Allowed(1, 6)] public ushort SizeY { get; init; } = 1;

    public Rarity Rarity { get; init; }
    [Allowed(1, InventoryItem.MostInStack)] public ushort MaxStackSize { get; init; } = 1;

    /// <summary>The price in the shop, in gold. 0: the shop calculates it.</summary>
    public ushort OverridePriceShop { get; init; }
    public bool IsFree { get; init; }

    /// <summary>Whether players can have the item. False for the weapons of enemies and turrets, which raids take away from players.</summary>
    public bool IsForPlayers => IsDroppable || IsFree || this is not WeaponConfig;

    /// <summary>True: the coins become the player's money as soon as he drags them.</summary>
    public bool DirectCollect { get; init; }

    /// <summary>True: when the stack is dropped, it falls to the ground in several parts.</summary>
    public bool Decomposes { get; init; }

    public virtual void Check(CheckReport report)
    {
        if (!IsDroppable) return;
        foreach (var box in report.Assets.All.OfType<EntityPrototype>().Where(static thing => thing.Find<ContainerPrototype>() != null))
        {
            if (box.Find<InventoryPrototype>() is not { } cells || FitsInto(cells)) continue;
            var all = report.Assets.All.OfType<ItemConfig>().Where(static item => item.IsDroppable).ToArray();
            if (all.Count(item => !item.FitsInto(cells)) * 4 > all.Length)
            {
                report.ProblemIn(
                    box, $"\"{nameof(cells.InitWidth)}\"", $"Inventory.{nameof(cells.InitWidth)}",
                    $"and {nameof(cells.InitHeight)} are {cells.InitWidth} x {cells.InitHeight}: "
                    + "many items could never lie there. Make it larger.");
            }
            else
            {
                report.Problem(
                    nameof(SizeX),
                    $"and {nameof(SizeY)} are {SizeX} x {SizeY} cells, and {box.Name} has {cells.InitWidth} x {cells.InitHeight}: "
                    + "it could never lie there. Make it smaller.");
            }

            return;
        }
    }

    /// <summary>Whether the item fits, lying or standing.</summary>
    private bool FitsInto(InventoryPrototype cells) =>
        (SizeX <= cells.InitWidth && SizeY <= cells.InitHeight) || (SizeY <= cells.InitWidth && SizeX <= cells.InitHeight);

    public bool IsEquippable() => ItemType is ItemType.Weapon or ItemType.Armor or ItemType.Drone or ItemType.Passive
        or ItemType.QuickActionItem or ItemType.Outfit;
}
