using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The items that the player has at home, with a tab for each kind.</summary>
public sealed class StashView : Component
{
    private sealed record Shelf(ItemType Type, InventoryView View, NotificationDotController Dot);

    private const float TabWidth = 120, TabHeight = 64, TabsTop = 16, GridTop = 96;

    private static readonly (ItemType Type, int Icon)[] Kinds =
    [
        (ItemType.Weapon, Icon.Gun), (ItemType.Passive, Icon.Bolt), (ItemType.Armor, Icon.Armor),
        (ItemType.QuickActionItem, Icon.Bomb), (ItemType.Outfit, Icon.Outfit),
    ];

    private readonly List<Shelf> _shelves = [];
    private Shelf? _previousTab;

    /// <summary>The player has pressed a tab, whether it was open or not.</summary>
    public static Notice<ItemType> OnTabClicked { get; } = new();

    public TabController TabController { get; private set; } = null!;

    private static PlayerDataManager Player => PlayerDataManager.Instance!;

    private Shelf? Open => _shelves.Find(shelf => TabController.CurrentTabObject is StashTab tab && tab.ItemType == shelf.Type);

    /// <summary>The first tab that had no room for a new item. -1: there is none.</summary>
    private int FullTab => _shelves.FindIndex(static shelf => Player.Stash.Overflow.InventoryItems.Exists(left => TypeOf(left) == shelf.Type));

    public InventoryView? ViewOf(ItemType type) => _shelves.Find(shelf => shelf.Type == type)?.View;

    public UiRect Dress(At at)
    {
        var panel = new UiRect("Stash", at) { new Plate() };
        var pairs = new List<TabController.TabButtonPair>();
        foreach (var (type, icon) in Kinds)
        {
            var shelf = new Shelf(type, new() { ItemType = [type], LockDrop = true }, new());
            var tab = new StashTab { ItemType = type, Scroll = new() };
            var button = new TabControllerButton { Icon = icon };
            var x = 16 + (_shelves.Count + .5f) * TabWidth;
            panel.Add(new UiRect($"{type}", At.TopLeft(x, -TabsTop - TabHeight / 2, TabWidth - 8, TabHeight))
            {
                button,
                new UiRect("New", At.TopRight(-6, -4, 36, 32))
                {
                    new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.Badges }, shelf.Dot,
                },
            });
            panel.Add(new UiRect($"{type} grid", At.Full(16, GridTop, 16, 12))
            {
                tab, tab.Scroll, new ScrollBar(), new UiRect("Cells", At.Size(600, 600)) { shelf.View },
            });
            pairs.Add(new(button, tab));
            _shelves.Add(shelf);
        }
        TabController = new() { TabButtonPairs = [.. pairs] };
        panel.Add(TabController);
        panel.Add(this);
        return panel;
    }

    /// <summary>Opens the tab with the items that fit into a slot. Outfits have a screen of their own.</summary>
    public void OpenInventory(EquipmentSlotType slot)
    {
        if (LoadoutSlot.All.FirstOrDefault(known => known.Slot == slot)?.ItemType is { } type and not ItemType.Outfit) OpenInventory(type);
    }

    public void OpenInventory(ItemType type)
    {
        if (_shelves.FindIndex(shelf => shelf.Type == type) is var tab and >= 0) TabController.SelectTab(tab);
    }

    /// <summary>Opens the tab in which the player has to make room.</summary>
    public void OpenFullTab()
    {
        if (FullTab is var tab and >= 0) TabController.SelectTab(tab);
    }

    protected override void OnCreated()
    {
        TabController.OnTabChange.Subscribe(this, _ => OnTabChanged());
        foreach (var (button, tab) in TabController.TabButtonPairs)
            button.OnClick.Subscribe(this, _ => OnTabClicked.Raise(((StashTab)tab).ItemType));
        InventoryHandler.OnInventoryItemViewSelected.Subscribe(this, tile => MarkSeen(tile.InventoryItem));
        InventoryHandler.OnSlotPressed.Subscribe(this, OpenInventory);
        foreach (var shelf in _shelves) shelf.Dot.Initialize();
        foreach (var shelf in _shelves) shelf.View.OnRepaint.Subscribe(this, _ => UpdateNotificationDots());
    }

    protected override void OnEnabled()
    {
        foreach (var shelf in _shelves)
            if (Player.Stash.GetInventory(shelf.Type) is { } grid) shelf.View.SetInventory(grid);

        // Opens the first tab, or the one that lacks room, at its top. `_previousTab` is null until then, so that new items in the tab that was open last time
        // aren't marked as seen.
        _previousTab = null;
        TabController.SelectTab(Math.Max(FullTab, 0));
        foreach (var (_, tab) in TabController.TabButtonPairs) tab.SetScrollTop();
        _previousTab = Open;
        UpdateNotificationDots();
    }

    /// <summary>Marks the items of the open tab as seen when the player leaves the stash.</summary>
    protected override void OnDisabled()
    {
        if (Open is { } last && PlayerDataManager.Instance != null) MarkAllSeen(last.Type);
    }

    private void OnTabChanged()
    {
        if (Open == _previousTab) return;
        if (_previousTab != null) MarkAllSeen(_previousTab.Type);
        _previousTab = Open;
        UpdateNotificationDots();
    }

    private void MarkSeen(InventoryItem item)
    {
        InventoryItem[] seen = [.. Player.Stash.NewItems.Where(mark => IsSame(mark, item))];
        if (seen.Length == 0) return;
        Player.Stash.RemoveNewItems(seen);
        UpdateNotificationDots();
    }

    private void MarkAllSeen(ItemType type) => Player.Stash.RemoveNewItems([.. Player.Stash.NewItems.Where(mark => TypeOf(mark) == type)]);

    /// <summary>Shows on each tab, except that of the outfits, how many of its items are new. Marks the new items on all tabs.</summary>
    private void UpdateNotificationDots()
    {
        var marks = Player.Stash.NewItems;
        foreach (var shelf in _shelves)
        {
            shelf.Dot.NotificationCount = shelf.Type == ItemType.Outfit ? 0 : marks.Count(mark => TypeOf(mark) == shelf.Type);
            foreach (var tile in shelf.View.InventoryItemViews) tile.IsNew = marks.Exists(mark => IsSame(mark, tile.InventoryItem));
        }
    }

    private static ItemType? TypeOf(in InventoryItem item) => ItemConfigs.ConfigOf(item)?.ItemType;

    private static bool IsSame(in InventoryItem one, in InventoryItem other) => one.X == other.X && one.Y == other.Y && one.Config == other.Config;
}
