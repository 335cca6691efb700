using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>"Yours to keep", the page after "Extracted!": what has gone into the stash and what was sold, tile by tile. It only shows this: the items were
/// stored and sold when the helicopter left.</summary>
public sealed class KeptItemsPage : Component
{
    private const float Top = 128, Margin = 40, Width = 640, SavedHeight = 548, SoldHeight = 248, Left = 20, SoldCell = 120;
    private const int Columns = 4;
    private const float Longest = 3, Flight = .45f, Sale = .3f;

    private sealed record Shown(ItemLook Look, Rect Cells, int Gold);

    private readonly UiRect _panels = new("Panels", At.Full());
    private TilePacker _shelf = new([]);
    private Shown[] _saved = [], _sold = [];
    private float _age, _step;
    private Action? _done;

    /// <summary>True: all items are shown in their places at once.</summary>
    public bool IsHurried { get; set; }

    /// <summary>What the page says about where the kept items have gone.</summary>
    public string Destination { get; private set; } = "";

    private float Length => _step * (_saved.Length + _sold.Length) + Flight;
    private int Sum => _sold.Sum(static item => item.Gold);

    public UiRect Dress() => new("Yours to keep", At.Full())
    {
        this, _panels,
        new UiRect("Title", At.Top(0, -64, 900, 80)) { new Text { Value = "Yours to keep", Style = Theme.Display, HitTarget = false } },
        new UiRect("Saved", At.TopLeft(Margin + Width / 2, -Top - SavedHeight / 2, Width, SavedHeight))
        {
            HudParts.Drawing(PaintSaved),
        },
        new UiRect("Sold", At.TopLeft(Margin + Width / 2, -Top - SavedHeight - 16 - SoldHeight / 2, Width, SoldHeight))
        {
            HudParts.Drawing(PaintSold),
        },
    };

    /// <summary>False when there is nothing to show.</summary>
    public bool Begin(IEnumerable<InventoryItem> items, XpPanel experience, Action done)
    {
        var known = items.Select(item => (Item: item, Config: ItemConfigs.ConfigOf(item)!)).Where(static each => each.Config != null)
            .OrderByDescending(static each => each.Config.SizeX * each.Config.SizeY).ToLookup(static each => GoldFor(each.Item, each.Config) > 0);
        _saved = Shelve(known[false]);
        _sold = Line(known[true]);
        var hasKeyCard = known[false].Any(static each => each.Config is KeyCardConfig);
        var hasOpenedMap = hasKeyCard && GameManager.Instance is { } game && game.HasNewWorld();

        // The page after this one asks the player to make room.
        var isStashFull = PlayerDataManager.Instance is { Stash.Overflow.InventoryItems.Count: > 0 };
        if (hasOpenedMap) Destination = $"{(isStashFull ? "Stash full" : "To the stash")}. Keycard: new map";
        else Destination = isStashFull ? "Stash full: make room next" : "To the stash";
        _age = 0;
        _step = MathF.Min(Flight, Longest / Math.Max(1, _saved.Length + _sold.Length));
        _done = done;
        IsHurried = false;
        _panels.DestroyChildren();
        _panels.Add(experience.Dress(At.TopRight(-Margin - XpPanel.Width / 2, -Top - XpPanel.Height / 2, XpPanel.Width, XpPanel.Height)));
        return _saved.Length + _sold.Length > 0;
    }

    protected override void OnFrame()
    {
        if (_done is not { } finished) return;
        var before = _age;
        _age = IsHurried ? Length : _age + Clock.Delta;
        var next = (int)MathF.Ceiling(before / _step);
        if (next < _saved.Length + _sold.Length && next * _step < _age) Sounds.Play(next < _saved.Length ? "ui.drop.medium" : "ui.sell");
        if (_age < Length) return;
        _done = null;
        finished();
    }

    /// <summary>How much gold the stash turns the item into. 0: it is kept.</summary>
    private static int GoldFor(in InventoryItem item, ItemConfig config) => config switch
    {
        CoinConfig => item.StackSize,
        TrinketConfig trinket => trinket.ResourceAmount,
        _ => 0,
    };

    /// <summary>The cells' scale: 1 for few items, and smaller for many.</summary>
    private float Scale => Columns / (float)_shelf.Columns;

    private Shown[] Shelve(IEnumerable<(InventoryItem Item, ItemConfig Config)> items)
    {
        var all = items.ToArray();
        _shelf = new([.. all.Select(static each => ((int)each.Config.SizeX, (int)each.Config.SizeY))]);
        return [.. all.Select((each, i) => new Shown(ItemLookFactory.Of(each.Item, each.Config), Scaled(_shelf.Places[i], Scale), 0))];
    }

    private static Shown[] Line(IEnumerable<(InventoryItem Item, ItemConfig Config)> items)
    {
        var all = items.ToArray();
        var cell = MathF.Min(SoldCell, 600 / MathF.Max(1, all.Sum(static each => (int)each.Config.SizeX)));
        var shown = new List<Shown>();
        var x = 0f;
        foreach (var (item, config) in all)
        {
            shown.Add(new(ItemLookFactory.Of(item, config), new(x, 0, config.SizeX * cell, cell), GoldFor(item, config)));
            x += config.SizeX * cell;
        }
        return [.. shown];
    }

    private static Rect Scaled(Rect area, float by) => new(area.X * by, area.Y * by, area.Width * by, area.Height * by);

    private void PaintSaved(Painter paint, Rect area)
    {
        NotedPanel.Draw(paint, area, "Saved", Destination);
        var corner = new Vector2(area.X + Left, area.Y + NotedPanel.Top);
        using (paint.Scaled(corner, Scale)) Slot.DrawGrid(paint, corner, _shelf.Columns, _shelf.Rows);
        for (var i = 0; i < _saved.Length; i++)
        {
            var since = _age - i * _step;
            if (since > 0) TileFlight.Draw(paint, _saved[i].Cells.Moved(corner.X, corner.Y), new(960, 610), _saved[i].Look, since);
        }
        if (_saved.Length == 0) paint.Text(Theme.Body, "Nothing this time", area.Centre, Theme.Muted, Align.Centre);
    }

    private void PaintSold(Painter paint, Rect area)
    {
        if (_sold.Length == 0) return;
        var begun = _saved.Length * _step;
        NotedPanel.Draw(paint, area, "Sold", "");
        var gold = Counter.Value(0, Sum, _age - begun);
        paint.Text(Theme.Title, $"+{gold:N0}", new(area.Right - 64, area.Y + 40), Theme.Gold.Lighter(.12f), Align.Right);
        paint.Icon(Icon.Coins, Theme.MediumIcon, new(area.Right - 40, area.Y + 40), Theme.Gold);
        for (var i = 0; i < _sold.Length; i++)
        {
            var way = Easing.Share(_age - begun - i * _step, 0, Sale);
            if (way == 0) continue;
            var cells = _sold[i].Cells.Moved(area.X + Left, area.Y + NotedPanel.Top);
            using var popped = paint.Scaled(cells.Centre, Easing.OutBack(way));
            Tile.Draw(paint, cells, _sold[i].Look);
            Proceeds.Draw(paint, cells, _sold[i].Gold, Icon.Coins, Theme.Gold);
        }
    }
}
