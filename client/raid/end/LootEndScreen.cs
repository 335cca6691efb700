using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The things and the gold of a raid. Collecting lets them pop in one by one, or fade if they are lost.</summary>
public sealed class LootEndScreen : Component
{
    private const float Width = 600, Height = 450, ItemStep = .08f, LongestRow = 1;

    private (ItemLook Look, Rect Cells)[] _tiles = [];
    private TilePacker _shelf = new([]);
    private int _gold;
    private bool _isGameOver;

    /// <summary>How many seconds ago the collecting began. Null: it hasn't.</summary>
    private float? _age;
    private Action? _collected;

    /// <summary>True: the loot is counted to its end at once.</summary>
    public bool IsHurried { get; set; }
    public int ItemCount => _tiles.Length;
    public int Gold => _gold;

    private float Step => MathF.Min(ItemStep, LongestRow / Math.Max(1, _tiles.Length));
    private float Length => MathF.Max(MotionTimes.Count, Step * _tiles.Length + MotionTimes.Panel);

    public UiRect Dress(At at) => new("Loot", at) { this, HudParts.Drawing(Paint) };

    public void Init(IEnumerable<InventoryItem> items, int gold, bool isGameOver)
    {
        var known = items.Select(item => (Item: item, Config: ItemConfigs.ConfigOf(item)!)).Where(each => each.Config != null)
            .OrderByDescending(each => each.Config.SizeX * each.Config.SizeY).ThenByDescending(each => each.Config.Rarity).ToArray();
        _shelf = new([.. known.Select(each => ((int)each.Config.SizeX, (int)each.Config.SizeY))]);
        _tiles = [.. known.Select((each, i) => (ItemLookFactory.Of(each.Item, each.Config), _shelf.Places[i]))];
        _gold = gold;
        _isGameOver = isGameOver;
        _age = null;
        _collected = null;
        IsHurried = false;
    }

    public void StartCollect(Action? done = null)
    {
        _age = 0;
        _collected = done;
    }

    protected override void OnFrame()
    {
        if (_age is not { } before || before >= Length) return;
        _age = IsHurried ? Length : before + Clock.Delta;
        var next = (int)MathF.Ceiling(before / Step);
        if (next < _tiles.Length && next * Step < _age) Sounds.Play("ui.drop.small");
        if (_age >= Length) _collected?.Invoke();
    }

    private void Paint(Painter paint, Rect panel)
    {
        paint.Panel(panel);
        Heading.Draw(paint, new Vector2(panel.X + 24, panel.Y + 35), _isGameOver ? "Left behind" : "Carried out");
        var end = new Vector2(panel.Right - 24, panel.Y + 40);
        paint.Text(Theme.Label, $"{_tiles.Length} {(_tiles.Length == 1 ? "item" : "items")}", end, Theme.Muted.Lighter(.1f), Align.Right);
        PaintTiles(paint, new(panel.X + 20, panel.Y + 78));
        PaintGold(paint, new(panel.X + 20, panel.Bottom - 116, panel.Width - 40, 96));
    }

    private void PaintTiles(Painter paint, Vector2 corner)
    {
        using var moved = paint.Moved(corner);
        using var fitted = paint.Scaled(default, MathF.Min(Width / _shelf.Columns, Height / _shelf.Rows) / Slot.Cell);
        Slot.DrawGrid(paint, default, _shelf.Columns, _shelf.Rows);
        for (var i = 0; i < _tiles.Length; i++)
        {
            var way = Easing.Share(_age ?? 0, i * Step, MotionTimes.Panel);

            // Covers the grid's lines, which would shine through the fading tile.
            if (_isGameOver) paint.Fill(_tiles[i].Cells.Inset(Slot.Gap), Theme.Round, Theme.Panel.Bottom);
            using var faded = paint.Faded(_isGameOver ? 1 - .65f * way : way);
            using var popped = paint.Scaled(_tiles[i].Cells.Centre, _isGameOver ? 1 : Easing.OutBack(way));
            Tile.Draw(paint, _tiles[i].Cells, _tiles[i].Look);
        }
    }

    private void PaintGold(Painter paint, Rect area)
    {
        var color = _isGameOver ? Theme.Danger : Theme.Gold;
        var y = area.Centre.Y;
        paint.Fill(area, Theme.Round, _isGameOver ? Theme.Ink.Fade(.55f) : new Ramp(Colors.Hex(0x3F2F12, .9f), Colors.Hex(0x2A2217, .9f)));
        paint.Stroke(area, Theme.Round, Theme.Edge, new Ramp(color.Fade(.7f), color.Fade(.2f)));
        paint.Icon(Icon.Coins, Theme.LargeIcon, new Vector2(area.X + 48, y), Theme.Gold);
        paint.Text(Theme.Body, _isGameOver ? "Gold lost" : "Gold earned", new Vector2(area.X + 88, y), Theme.Text);
        var shown = _isGameOver ? -_gold : Counter.Value(0, _gold, _age ?? 0);
        paint.Text(Theme.Display, $"{shown:+#,0;-#,0;0}", new Vector2(area.Right - 20, y), color.Lighter(.12f), Align.Right);
    }
}
