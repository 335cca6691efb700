using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The things and the gold of a raid. Collecting lets them pop in one by one, or fade if they are lost.</summary>
public sealed class LootEndScreen : Component
{
    const float Width = 600, Height = 450, ItemStep = .08f, LongestRow = 1;

    (ItemLook Look, Rect Cells)[] tiles = [];
    TilePacker shelf = new([]);
    int gold;
    bool isGameOver;

    /// <summary>How many seconds ago the collecting began. Null: it hasn't.</summary>
    float? age;
    Action? collected;

    /// <summary>True: the loot is counted to its end at once.</summary>
    public bool IsHurried { get; set; }
    public int ItemCount => tiles.Length;
    public int Gold => gold;

    float Step => MathF.Min(ItemStep, LongestRow / Math.Max(1, tiles.Length));
    float Length => MathF.Max(MotionTimes.Count, Step * tiles.Length + MotionTimes.Panel);

    public UiRect Dress(At at) => new("Loot", at) { this, HudParts.Drawing(Paint) };

    public void Init(IEnumerable<InventoryItem> items, int gold, bool isGameOver)
    {
        var known = items.Select(item => (Item: item, Config: ItemConfigs.ConfigOf(item)!)).Where(each => each.Config != null)
            .OrderByDescending(each => each.Config.SizeX * each.Config.SizeY).ThenByDescending(each => each.Config.Rarity).ToArray();
        shelf = new([.. known.Select(each => ((int)each.Config.SizeX, (int)each.Config.SizeY))]);
        tiles = [.. known.Select((each, i) => (ItemLookFactory.Of(each.Item, each.Config), shelf.Places[i]))];
        this.gold = gold;
        this.isGameOver = isGameOver;
        age = null;
        collected = null;
        IsHurried = false;
    }

    public void StartCollect(Action? done = null)
    {
        age = 0;
        collected = done;
    }

    protected override void OnFrame()
    {
        if (age is not { } before || before >= Length) return;
        age = IsHurried ? Length : before + Clock.Delta;
        var next = (int)MathF.Ceiling(before / Step);
        if (next < tiles.Length && next * Step < age) Sounds.Play("ui.drop.small");
        if (age >= Length) collected?.Invoke();
    }

    void Paint(Painter paint, Rect panel)
    {
        paint.Panel(panel);
        Heading.Draw(paint, new Vector2(panel.X + 24, panel.Y + 35), isGameOver ? "Left behind" : "Carried out");
        var end = new Vector2(panel.Right - 24, panel.Y + 40);
        paint.Text(Theme.Label, $"{tiles.Length} {(tiles.Length == 1 ? "item" : "items")}", end, Theme.Muted.Lighter(.1f), Align.Right);
        PaintTiles(paint, new(panel.X + 20, panel.Y + 78));
        PaintGold(paint, new(panel.X + 20, panel.Bottom - 116, panel.Width - 40, 96));
    }

    void PaintTiles(Painter paint, Vector2 corner)
    {
        using var moved = paint.Moved(corner);
        using var fitted = paint.Scaled(default, MathF.Min(Width / shelf.Columns, Height / shelf.Rows) / Slot.Cell);
        Slot.DrawGrid(paint, default, shelf.Columns, shelf.Rows);
        for (var i = 0; i < tiles.Length; i++)
        {
            var way = Easing.Share(age ?? 0, i * Step, MotionTimes.Panel);

            // Covers the grid's lines, which would shine through the fading tile.
            if (isGameOver) paint.Fill(tiles[i].Cells.Inset(Slot.Gap), Theme.Round, Theme.Panel.Bottom);
            using var faded = paint.Faded(isGameOver ? 1 - .65f * way : way);
            using var popped = paint.Scaled(tiles[i].Cells.Centre, isGameOver ? 1 : Easing.OutBack(way));
            Tile.Draw(paint, tiles[i].Cells, tiles[i].Look);
        }
    }

    void PaintGold(Painter paint, Rect area)
    {
        var color = isGameOver ? Theme.Danger : Theme.Gold;
        var y = area.Centre.Y;
        paint.Fill(area, Theme.Round, isGameOver ? Theme.Ink.Fade(.55f) : new Ramp(Colors.Hex(0x3F2F12, .9f), Colors.Hex(0x2A2217, .9f)));
        paint.Stroke(area, Theme.Round, Theme.Edge, new Ramp(color.Fade(.7f), color.Fade(.2f)));
        paint.Icon(Icon.Coins, Theme.LargeIcon, new Vector2(area.X + 48, y), Theme.Gold);
        paint.Text(Theme.Body, isGameOver ? "Gold lost" : "Gold earned", new Vector2(area.X + 88, y), Theme.Text);
        var shown = isGameOver ? -gold : Counter.Value(0, gold, age ?? 0);
        paint.Text(Theme.Display, $"{shown:+#,0;-#,0;0}", new Vector2(area.Right - 20, y), color.Lighter(.12f), Align.Right);
    }
}
