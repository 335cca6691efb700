namespace Draskel.Accounts;

/// <summary>What the player has at home, in a grid for each kind. <c>earn</c> takes the gold that coins and trinkets turn into.</summary>
public sealed partial class Stash
{
    private static readonly IntPair OtherSize = new() { X = 4, Y = 15 };
    private readonly RuleContext _rules;
    private readonly Action<int> _earn;

    public Stash(RuleContext rules, Action<int> earn)
    {
        (_rules, _earn) = (rules, earn);
        WeaponInventory = new(rules);
        ArmorInventory = new(rules);
        ActionItemInventory = new(rules);
        PassiveItemInventory = new(rules);
        OutfitInventory = new(rules);
        UtilityInventory = new(rules);
        Overflow = new(rules);
        Initialize();

        // An item that the player takes out isn't new any more.
        foreach (var grid in Inventories)
        {
            grid.OnItemRemoved += item =>
            {
                if (NewItems.Exists(mark => IsSame(mark, item))) RemoveNewItems(item);
            };
        }
    }

    /// <summary>Items have come that found no place, and wait in <c>Overflow</c> now.</summary>
    public event Action<IReadOnlyList<InventoryItem>>? OnNoMoreSpace;

    public event Action? OnNewItemsUpdated;

    public ClientInventory WeaponInventory { get; }
    public ClientInventory ArmorInventory { get; }
    public ClientInventory ActionItemInventory { get; }
    public ClientInventory PassiveItemInventory { get; }
    public ClientInventory OutfitInventory { get; }
    public ClientInventory UtilityInventory { get; }

    public ClientInventory[] Inventories =>
        [WeaponInventory, ArmorInventory, ActionItemInventory, PassiveItemInventory, OutfitInventory, UtilityInventory];

    /// <summary>Items that found no place, until the player makes room or gives them up. This grid gets as many rows as it needs.</summary>
    public ClientInventory Overflow { get; }

    /// <summary>Copies of the items that the player hasn't looked at yet, as they were when they came. An item's id may have changed since then, so it is found
    /// by its position and kind.</summary>
    public List<InventoryItem> NewItems { get; } = [];

    /// <summary>All items of the stash, including those in <c>Overflow</c>.</summary>
    public IReadOnlyList<InventoryItem> Items => [.. Inventories.Append(Overflow).SelectMany(grid => grid.InventoryItems)];

    /// <summary>Empties all grids, and gives them the sizes that they have for a new player.</summary>
    public void Initialize()
    {
        var sizes = _rules.Balancing;
        Begin(WeaponInventory, ClientInventory.TypeInventory.Weapon, sizes.WeaponInventorySize);
        Begin(ArmorInventory, ClientInventory.TypeInventory.Armor, sizes.ArmorInventorySize);
        Begin(ActionItemInventory, ClientInventory.TypeInventory.ActionItem, sizes.ActionItemInventorySize);
        Begin(PassiveItemInventory, ClientInventory.TypeInventory.PassiveItem, sizes.PassiveItemInventorySize);
        Begin(OutfitInventory, ClientInventory.TypeInventory.Outfit, OtherSize);
        Begin(UtilityInventory, ClientInventory.TypeInventory.Utility, OtherSize);
        Begin(Overflow, ClientInventory.TypeInventory.All, OtherSize);
        NewItems.Clear();

        static void Begin(ClientInventory grid, ClientInventory.TypeInventory type, IntPair size)
        {
            grid.ClearInventory();
            grid.InitClientInventory(type, size);
        }
    }

    /// <summary>Puts each item into its grid. Those that find no place wait in <c>Overflow</c>, except outfits and utilities, which are lost.</summary>
    public void AddInventoryItems(IEnumerable<InventoryItem> items)
    {
        Tell(Wait(Route(items, ItemType.Outfit, ItemType.Utility)));
    }

    /// <summary>Puts each item into its grid. Returns those that find no place, which the caller has to keep. Outfits without a place are lost.</summary>
    public List<InventoryItem> AddInventoryItemsReturn(IEnumerable<InventoryItem> items) => Route(items, ItemType.Outfit);

    /// <summary>Puts each item into its grid. Those that find no place wait in <c>Overflow</c>, whatever their type.</summary>
    public void Keep(IEnumerable<InventoryItem> items) => Tell(Wait(Route(items)));

    /// <summary>Does the same as <c>Keep</c>, but doesn't raise <c>OnNoMoreSpace</c>. The next <c>TryMakeRoom</c> does so for the items that still find no
    /// place.</summary>
    public void KeepQuietly(IEnumerable<InventoryItem> items) => Wait(Route(items));

    /// <summary>Tries again to find places for the items in <c>Overflow</c>. Raises <c>OnNoMoreSpace</c> for those that still have none.</summary>
    public void TryMakeRoom()
    {
        InventoryItem[] waiting = [.. Overflow.InventoryItems];
        Overflow.RemoveAllInventory();
        Overflow.Resize(Overflow.BasicCountSlots());
        Keep(waiting);
    }

    public bool CanAddItem(in InventoryItem item) => _rules.ConfigOf(item)?.ItemType switch
    {
        null => false,
        ItemType.Trinket or ItemType.Coin => true,
        { } type => GridFor(type) is { } grid && grid.CanAddItem(Fitting(item, grid)),
    };

    public bool HasItem(in InventoryItem item) => _rules.ConfigOf(item) is { } config && GridFor(config.ItemType)?.HasItem(item) == true;

    /// <summary>The grid that a tab of the stash shows. Null: items of this type have no tab.</summary>
    public ClientInventory? GetInventory(ItemType type) => type == ItemType.Utility ? null : GridFor(type);

    /// <summary>Gives every item of the stash a new id. Called when a session begins and when it ends, so that an item never has the same id in two
    /// sessions.</summary>
    public void SanitizeInstanceIds()
    {
        foreach (var grid in Inventories) grid.SanitizeInstanceIds();
        Overflow.SanitizeInstanceIds();
    }

    /// <summary>Sets how many cells of a grid can be used, in as many rows as they need. No item moves.</summary>
    public void ResizeInventory(ClientInventory.TypeInventory type, int newCountSlot) =>
        Inventories.First(grid => grid.Type == type).Resize(newCountSlot);

    public void RegisterNewItem(InventoryItem item)
    {
        NewItems.Add(item);
        OnNewItemsUpdated?.Invoke();
    }

    /// <summary>The player has looked at these items, so their entries in <c>NewItems</c> are removed.</summary>
    public void RemoveNewItems(params IEnumerable<InventoryItem> items)
    {
        foreach (var item in items.ToArray())
        {
            var place = NewItems.FindIndex(mark => IsSame(mark, item));
            if (place >= 0) NewItems.RemoveAt(place);
        }

        OnNewItemsUpdated?.Invoke();
    }

    private static bool IsSame(in InventoryItem mark, in InventoryItem item) => mark.X == item.X && mark.Y == item.Y && mark.Config == item.Config;

    /// <summary>The item, rotated by a quarter if it fits into the grid only that way.</summary>
    private static InventoryItem Fitting(in InventoryItem item, ClientInventory grid)
    {
        var turned = item with { IsRotated = !item.IsRotated };
        return !grid.CanAddItem(item) && grid.CanAddItem(turned) ? turned : item;
    }

    private ClientInventory? GridFor(ItemType type) => !type.LiesAtHome ? null : type switch
    {
        ItemType.Weapon => WeaponInventory,
        ItemType.Armor => ArmorInventory,
        ItemType.Passive => PassiveItemInventory,
        ItemType.QuickActionItem => ActionItemInventory,
        ItemType.Outfit => OutfitInventory,
        ItemType.Utility => UtilityInventory,
        _ => throw new NotSupportedException($"Say here in which grid a {type} lies."),
    };

    /// <summary>Puts each item into its grid, and returns those that find no place. Coins and gold trinkets turn into money instead. <c>letGo</c>: types whose
    /// items are lost if they find no place.</summary>
    private List<InventoryItem> Route(IEnumerable<InventoryItem> items, params ItemType[] letGo)
    {
        var left = new List<InventoryItem>();
        foreach (var brought in items)
        {
            if (_rules.ConfigOf(brought) is not { } config) continue;
            var item = brought with { InstanceId = ItemIdGenerator.Next() };
            if (config is CoinConfig) _earn(item.StackSize);
            else if (config is TrinketConfig { ResourceType: ResourceType.Gold } trinket) _earn(trinket.ResourceAmount);
            if (GridFor(config.ItemType) is not { } grid) continue;

            if (!grid.TryAddItemReturn(Fitting(item, grid), out var placed))
            {
                if (!letGo.Contains(config.ItemType)) left.Add(item);
            }
            else if (config.ItemType is not (ItemType.Outfit or ItemType.Utility))
            {
                RegisterNewItem(placed);
            }
        }

        return left;
    }

    private List<InventoryItem> Wait(List<InventoryItem> items)
    {
        foreach (var item in items)
        {
            if (Overflow.TryAddItem(item, out _)) continue;
            var config = _rules.ConfigOf(item)!;
            Overflow.Resize(Overflow.CountSlot + (Overflow.CurrentSize.X * Math.Max(config.SizeX, config.SizeY)));
            if (!Overflow.TryAddItem(item, out _) && !Overflow.TryAddItem(item with { IsRotated = !item.IsRotated }, out _))
                _rules.Complain($"{config.ItemId} is too large for every grid");
        }

        return items;
    }

    private void Tell(List<InventoryItem> left)
    {
        if (left.Count > 0) OnNoMoreSpace?.Invoke(left);
    }
}
