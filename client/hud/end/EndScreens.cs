using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Shapes;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// What a raid has brought or cost, counted up, and the way home.
public abstract class EndScreen : UIScreen
{
    const float LinesBegin = .25f, LineStep = .18f;

    static readonly Color evening = Colors.Hex(0x1B1430);

    readonly List<ItemLook> items = [];
    readonly List<XpBonus> lines = [];
    int gold, rating, xpBefore;
    float shownFor;

    public override bool CanClose => true;

    protected abstract string Headline { get; }
    protected abstract string ItemTitle { get; }
    protected abstract Ramp HeadlineColor { get; }

    /// What is lost is lost at once, so it is noted before.
    public void Note(IEnumerable<InventoryItem> carried, int gold, int rating)
    {
        items.Clear();
        foreach (var item in carried)
            if (ItemRecord.ConfigOf(item) is { } config) items.Add(Looks.Of(item, config));
        (this.gold, this.rating) = (gold, rating);
    }

    public override void OnShow()
    {
        lines.Clear();
        lines.AddRange(LevelManager.Instance!.GetXPBonus());
        (xpBefore, shownFor) = (LevelManager.Instance.CurrentXP, 0);
        LevelManager.Instance.AddXPDirect(LevelManager.Instance.GetTotalXpBonus());
        LevelManager.Instance.CleanBonus();
    }

    public override void OnHide() { }

    protected abstract void Continue();

    protected static UiRect Build(string name, EndScreen screen)
    {
        var button = new JuicyButton { Caption = "Continue", Style = ButtonStyle.Next, Key = "Enter" };
        button.Clicked.Subscribe(screen, screen.Continue);
        screen._content.Add(new Painted(screen.Paint) { HitTarget = false });
        screen._content.Add(new UiRect("Continue", At.Bottom(0, 96, 400, 88)) { button });
        return Frame(name, screen);
    }

    protected override void OnFrame()
    {
        shownFor += Clock.Delta;
        if (Keys.Down(Key.Enter)) Continue();
    }

    void Paint(Painter paint, Rect area)
    {
        paint.Fill(area with { Height = 260 }, 0, new Ramp(Colors.Hex(0x151836, .8f), Colors.Hex(0x151836, 0)));
        paint.Fill(new(area.X, area.Bottom - 280, area.Width, 280), 0, new Ramp(evening.Fade(0), evening.Fade(.75f)));
        using (paint.Scaled(new(area.Centre.X, area.Y + 96), Easing.OutBack(shownFor / Motion.CallOut)))
        {
            paint.Text(Theme.Hero, Headline, new Vector2(area.Centre.X, area.Y + 104), Colors.Hex(0x0A1B38), Align.Centre);
            paint.Text(Theme.Hero, Headline, new Vector2(area.Centre.X, area.Y + 96), HeadlineColor, Align.Centre);
        }
        PaintItems(paint, new(area.Centre.X - 680, area.Y + 236, 640, 640));
        PaintGains(paint, new(area.Centre.X + 40, area.Y + 236, 640, 640));
    }

    void PaintItems(Painter paint, Rect panel)
    {
        const int columns = 4, rows = 3;
        paint.Panel(panel);
        Heading.Draw(paint, new Vector2(panel.X + 24, panel.Y + 35), ItemTitle);
        paint.Text(Theme.Label, $"{items.Count} items", new Vector2(panel.Right - 24, panel.Y + 40), Theme.Muted.Lighter(.1f), Align.Right);
        var corner = new Vector2(panel.X + 20, panel.Y + 78);
        Slot.DrawGrid(paint, corner, columns, rows);
        for (var i = 0; i < items.Count && i < columns * rows; i++)
            Tile.Draw(paint, new(corner.X + i % columns * Slot.Cell, corner.Y + i / columns * Slot.Cell, Slot.Cell, Slot.Cell), items[i]);

        var line = panel.Bottom - 50;
        paint.Icon(Icon.Coins, Theme.LargeIcon, new Vector2(panel.X + 50, line), Theme.Gold);
        paint.Text(Theme.Title, $"{Counter.Value(0, gold, shownFor):N0}", new Vector2(panel.X + 92, line), Theme.Gold);
        if (rating != 0) paint.Text(Theme.Label, $"{rating:+0;-0} rating", new Vector2(panel.Right - 24, line), Theme.Muted.Lighter(.2f), Align.Right);
    }

    void PaintGains(Painter paint, Rect panel)
    {
        paint.Panel(panel);
        Heading.Draw(paint, new Vector2(panel.X + 24, panel.Y + 35), "Experience");
        var total = 0;
        for (var i = 0; i < lines.Count; i++)
        {
            var age = shownFor - LinesBegin - i * LineStep;
            PaintGain(paint, new(panel.X + 20, panel.Y + 78 + 68 * i, panel.Width - 40, 60), lines[i], age);
            total += Counter.Value(0, (int)lines[i].Xp, age);
        }
        if (lines.Count == 0) paint.Text(Theme.Body, "Nothing this time", new Vector2(panel.Centre.X, panel.Y + 200), Theme.Muted, Align.Centre);

        var levels = LevelManager.Instance!.levelData;
        var now = xpBefore + total;
        var level = levels.GetLevel(now);
        var (within, whole) = (now - levels.GetMaxXP(level - 1), levels.GetXPForNextLevel(level));
        var row = panel.Bottom - 66;
        LevelDisc.Draw(paint, new Vector2(panel.X + 60, row), level + 1);
        paint.Text(Theme.Caption, $"+{total} XP", new Vector2(panel.X + 116, row - 30), Theme.Text);
        paint.Text(Theme.Caption, $"{within:N0} / {whole:N0}", new Vector2(panel.Right - 28, row - 30), Theme.Muted.Lighter(.2f), Align.Right);
        Bar.Draw(paint, new(panel.X + 112, row - 12, panel.Width - 136, 28), within / (float)whole, Theme.Accent);
    }

    static void PaintGain(Painter paint, Rect area, XpBonus line, float age)
    {
        var there = Easing.OutCubic(age / Motion.Panel);
        using var slid = paint.Moved(48 * (1 - there), 0);
        using var faded = paint.Faded(there);
        paint.Fill(area, Theme.Round, Theme.Ink.Fade(.55f));
        var width = paint.Text(Theme.Body, line.Description, new Vector2(area.X + 24, area.Centre.Y), Theme.Text);
        if (line.Times > 1) paint.Text(Theme.Caption, $"×{line.Times}", new Vector2(area.X + 34 + width, area.Centre.Y), Theme.Muted);
        paint.Text(Theme.Title, $"+{Counter.Value(0, (int)line.Xp, age)}", new Vector2(area.Right - 20, area.Centre.Y), Theme.Text, Align.Right);
    }
}

/// The helicopter has left with the player.
public sealed class ExploreSuccessPopup : EndScreen
{
    protected override string Headline => "Extracted!";
    protected override string ItemTitle => "Carried out";
    protected override Ramp HeadlineColor => new(Theme.Text, Theme.Own.Lighter(.25f));

    public static UiRect Build() => Build("Success", new ExploreSuccessPopup { _content = new("Content", At.Full()), AllowOverlayClose = false, CurrencyDisplay = TypeCurrencyDisplay.None });

    protected override void Continue() => GameManager.Instance!.ExtractLocalPlayer();
}

/// The player has died.
public sealed class HUDGameOver : EndScreen
{
    protected override string Headline => "You fell";
    protected override string ItemTitle => "Left behind";
    protected override Ramp HeadlineColor => new(Theme.Text, Theme.Danger.Lighter(.2f));

    public static UiRect Build() => Build("Game over", new HUDGameOver { _content = new("Content", At.Full()), AllowOverlayClose = false, CurrencyDisplay = TypeCurrencyDisplay.None });

    protected override void Continue()
    {
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        SaveManager.Instance?.TrySave();
    }
}
