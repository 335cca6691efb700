using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

// The backpack is on the left, the box on the right. Between them are the worn items, and above those an item's details.
public sealed partial class InventoryScreen
{
    private const float PanelWidth = 632, PanelHeight = 800, Aside = 580, Left = 16, Top = NotedPanel.Top;
    private const float OverPocket = 46, SmallCell = 96, MiddleWidth = 416, WornHeight = 376, DetailsTop = 400;

    /// <summary>How many rows the backpack has at first. The panel has room for them and for the pocket's row.</summary>
    private const int FirstRows = 3;

    private readonly InventoryView _inventoryView = new(), _pocketView = new(), _otherInventoryView = new() { BypassDiscovery = false };
    private readonly InventoryView _noSpaceLeftInventoryView = new() { IsInteractable = false };
    private readonly UiRect _drop = new("Drop", At.Full()) { new DropZone() };
    private UiRect _bag = null!, _cells = null!, _worn = null!, _box = null!, _noSpace = null!, _pocket = null!, _exitButton = null!;
    private string _boxName = "";

    public JuicyButton TakeAllButton { get; } = new() { Caption = "Take all", Style = ButtonStyle.Next };
    public PlayerLoadoutView PlayerLoadoutView => _worn.InChildren<PlayerLoadoutView>(inactive: true)!;

    public static UiRect Build()
    {
        var screen = new InventoryScreen
        {
            Content = new("Bags", At.Full()), Overlay = new(), CurrencyDisplay = TypeCurrencyDisplay.None, ShowsHealth = true,
        };
        screen.Content.Add(screen.BuildBag());
        screen.Content.Add(screen.BuildWorn());
        screen.Content.Add(screen.BuildBox());
        screen.Content.Add(screen.BuildNoSpace());
        var close = new JuicyButton { Icon = Icon.Cross, Style = ButtonStyle.Tool, OtherKey = Key.Tab, Clicked = { screen.Hide } };
        screen.Content.Add(screen._exitButton = new UiRect("Close", At.TopRight(-100, -92, 72, 64)) { close });
        screen._fingerTutorialDoubleTap.Add(new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.Badges, TakesHits = false });
        screen.Content.Add(screen._fingerTutorialDoubleTap);
        return Frame("Inventory", screen);
    }

    public At PlaceDetails(InventoryItemView tile, Vector2 size) => At.Middle(_worn.Anchored.X, DetailsTop - size.Y / 2, size.X, size.Y);

    private UiRect BuildBag()
    {
        _bag = Panel(static () => "Backpack", NoteOfBag);
        _bag.Add(_cells = Window("Cells", FirstRows, _inventoryView));
        _bag.Add(_pocket = new UiRect("Pocket", At.Full())
        {
            new UiRect("Name", At.TopLeft(154, 20, 300, 32))
            {
                new Text { Value = "Pocket", Style = Theme.Caption, Color = Theme.Muted.Lighter(.1f), Align = Corner.Left, HitTarget = false },
            },
            new UiRect("Cells", At.Full()) { _pocketView },
        });
        _bag.Add(_drop);
        _bag.Add(new UiRect("Hints", At.Bottom(0, 36, PanelWidth - 40, 32)) { HudParts.Drawing(PaintHints) });
        return _bag;
    }

    private UiRect BuildWorn() => _worn = new("Worn", At.Middle(0, -212, MiddleWidth, WornHeight))
    {
        new Plate(), HudParts.Drawing(static (paint, area) => Heading.Draw(paint, new(area.X + 20, area.Y + 36), "Worn")),
        PlayerLoadoutView.Build(16, 72, SmallCell, gap: 0),
    };

    private UiRect BuildBox()
    {
        TakeAllButton.Clicked.Subscribe(this, TakeAll);
        _box = Panel(() => _boxName, NoteOfBox);
        _box.Add(Window("Cells", 4, _otherInventoryView));
        _box.Add(new UiRect("Take all", At.Bottom(0, 60, PanelWidth - 40, 88)) { TakeAllButton });
        return _box;
    }

    private UiRect BuildNoSpace()
    {
        _noSpace = Panel(static () => "No more space", static () => "");
        _noSpace.Add(Window("Cells", 4, _noSpaceLeftInventoryView));
        _noSpace.Add(new UiRect("Advice", At.Bottom(0, 48, PanelWidth - 40, 64))
        {
            new Text
            {
                Value = "Make room in your backpack, and it is yours",
                Style = Theme.Body, Color = Theme.Muted.Lighter(.2f), HitTarget = false,
            },
        });
        return _noSpace;
    }

    /// <summary>Fits all cells of the backpack into its panel: the more rows it has, the smaller they are.</summary>
    private void FitBag()
    {
        var rows = Math.Max(FirstRows, _inventoryView.Rows);
        var cell = Slot.Cell * (FirstRows + 1) / (rows + 1);
        const float middle = PanelWidth / 2;
        var lastRow = -Top - rows * cell - OverPocket - cell / 2;
        _inventoryView.Cell = cell;
        _pocketView.Cell = cell;
        _cells.Place(At.TopLeft(middle, -Top - rows * cell / 2, 4 * cell, rows * cell));
        _pocket.Place(At.TopLeft(middle, lastRow, 4 * cell, cell));
        _pocketView.Rectangle.Place(At.TopLeft(1.5f * cell, -cell / 2, 3 * cell, cell));
        _drop.Place(At.TopLeft(middle + 1.5f * cell, lastRow, cell, cell));
    }

    /// <summary>Arranges the panels in two columns, or in three if a box is open.</summary>
    private void Arrange()
    {
        var hasBox = !OtherInventory.IsNone;
        var lacksSpace = NoSpaceLeftInventory != null;
        _box.Active = hasBox;
        _noSpace.Active = lacksSpace;
        _worn.Active = !lacksSpace;
        _bag.Anchored = new(hasBox ? -Aside : lacksSpace ? -PanelWidth / 2 - 12 : -MiddleWidth / 2 - 12, 0);
        _worn.Anchored = new(hasBox ? 0 : PanelWidth / 2 + 12, -212);
        _box.Anchored = new(Aside, 0);
        _noSpace.Anchored = new(PanelWidth / 2 + 12, 0);
        PlayerLoadoutView.IsForComparison = hasBox;

        _boxName = EntityViews.Find(OtherInventory)?.Node.Get<ContainerView>()?.Name ?? "Box";
        _inventoryView.SetInventory(Q.Me);
        FitBag();
        if (hasBox) _otherInventoryView.SetInventory(OtherInventory);
        if (NoSpaceLeftInventory != null) _noSpaceLeftInventoryView.SetInventory(NoSpaceLeftInventory);

        var slots = Q.IsRunning && Q.FP.TryGet(Q.Me, out PlayerCharacter me) ? me.PocketSlots : EntityHandle.None;
        _pocket.Active = Q.IsRunning && Q.FP.TryGet(slots, out Inventory pocketed) && pocketed is { CurrentWidth: > 0, CurrentHeight: > 0 };
        if (_pocket.Active) _pocketView.SetInventory(slots);
    }

    private static UiRect Panel(Func<string> title, Func<string> note) => new("Panel", At.Size(PanelWidth, PanelHeight))
    {
        new CustomGraphic((paint, area) => NotedPanel.Draw(paint, area, title(), note())),
    };

    /// <summary>A scrolled window that shows <c>rows</c> rows of a grid.</summary>
    private static UiRect Window(string name, int rows, InventoryView view) =>
        new(name, At.TopLeft(Left + 2 * Slot.Cell, -Top - rows * Slot.Cell / 2, 4 * Slot.Cell, rows * Slot.Cell))
        {
            new ScrollArea(), new ScrollBar(), new UiRect("Grid", At.Size(4 * Slot.Cell, rows * Slot.Cell)) { view },
        };

    private string NoteOfBag()
    {
        if (!Q.IsRunning || !Q.FP.TryGet(Q.Me, out Inventory inventory)) return "";
        return Note(ref _bagNote, inventory.GetOccupiedSlots(Q.FP), inventory.TotalSlots, "{0} / {1}");
    }

    private string NoteOfBox()
    {
        var found = 0;
        foreach (var tile in _otherInventoryView.InventoryItemViews) found += tile.IsDiscovered ? 1 : 0;
        var all = _otherInventoryView.InventoryItemViews.Count;
        return all == 0 ? "Empty" : Note(ref _boxNote, found, all, found < all ? "{0} of {1} found" : "{1} found");
    }

    private (int, int, string Text) _bagNote = (-1, -1, ""), _boxNote = (-1, -1, "");

    /// <summary>Formats the text again only if a number has changed.</summary>
    private static string Note(ref (int One, int Other, string Text) last, int one, int other, string format)
    {
        if ((last.One, last.Other) != (one, other)) last = (one, other, string.Format(format, one, other));
        return last.Text;
    }

    /// <summary>Writes hints for players with a mouse.</summary>
    private void PaintHints(Painter paint, Rect area)
    {
        if (Fingers.IsTouch) return;
        var y = area.Centre.Y;
        var color = Theme.Muted.Lighter(.1f);
        paint.Text(Theme.Caption, _box.Active || _noSpace.Active ? "Double click: move" : "Double click: put on", new(area.X, y), color);
        var width = paint.Text(Theme.Caption, "Turn while held", new(area.Right, y), color, Align.Right);
        KeyCap.Draw(paint, new(area.Right - width - 28, y), Keys.NameOf(InventoryHandler.TurnKey), color);
    }
}
