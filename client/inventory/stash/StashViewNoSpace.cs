using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The items that had no room in the stash. The player moves them there by hand, puts them on, or scraps them.</summary>
public sealed class StashViewNoSpace : Component
{
    private const float WindowTop = 176, Foot = 136;

    private readonly InventoryView _view = new() { LockDrop = true };
    private readonly JuicyButton _scrapAll = new() { Icon = Icon.Tools };

    /// <summary>No item is left here.</summary>
    public Notice OnEmpty { get; } = new();

    private static ClientInventory Overflow => PlayerDataManager.Instance!.Stash.Overflow;

    public static UiRect Build(At at)
    {
        var panel = new StashViewNoSpace();
        return new("No more space", at)
        {
            panel, new Plate(), HudParts.Drawing(PaintWords),
            new UiRect("Window", At.Full(16, WindowTop, 16, Foot))
            {
                new ScrollArea(), new ScrollBar(), new UiRect("Cells", At.Size(600, 600)) { panel._view },
            },
            new UiRect("Scrap all", At.Bottom(0, 68, at.SizeDelta.X - 48, 88)) { panel._scrapAll },
        };
    }

    /// <summary>Scraps all items and pays for them at once, so that a player who closes the game right now is paid, too.</summary>
    public void SellItems()
    {
        var worth = Worth();
        Overflow.RemoveAllInventory();
        ResourceManager.Instance!.Scraps.Add(worth);
        Sounds.Play("ui.sell");
        SaveManager.Instance?.TrySave();
    }

    protected override void OnCreated()
    {
        _scrapAll.Clicked.Subscribe(this, AskOrSell);
        _view.OnRepaint.Subscribe(this, _ => UpdatePrice());
    }

    protected override void OnEnabled()
    {
        _view.SetInventory(Overflow);
        UpdatePrice();
    }

    private void AskOrSell()
    {
        var treasures = Overflow.InventoryItems.Count(Upgrades.IsDear);
        if (treasures == 0)
        {
            SellItems();
            return;
        }
        var warning = treasures == 1
            ? "One of these things is rare or better, or has stars. It won't come back."
            : $"{treasures} of these things are rare or better, or have stars. They won't come back.";
        DialogScreen.Show(DialogScreen.DialogType.Warning, "Scrap all?", warning,
            SellItems, static () => { }, "Scrap all", "Keep", okCosts: true);
    }

    private static int Worth() => Overflow.InventoryItems.Sum(static item => Upgrades.ScrapValueOf(item));

    private void UpdatePrice()
    {
        _scrapAll.Caption = $"Scrap all for {Worth():N0}";
        if (Overflow.InventoryItems.Count == 0) OnEmpty.Raise();
    }

    private static void PaintWords(Painter paint, Rect area)
    {
        var disc = new Vector2(area.X + 60, area.Y + 60);
        var x = area.X + 112;
        paint.Disc(disc, 36, new Ramp(Theme.Gold.Lighter(.25f), Theme.Gold));
        paint.LitEdge(Rect.Around(disc, 72), 36, .5f, 0, Theme.Border);
        paint.Icon(Icon.Warning, Theme.MediumIcon, disc - new Vector2(0, 2), Theme.OnAccent);
        paint.Text(Theme.Title, "No more space", new(x, area.Y + 44), Theme.Text);
        paint.Text(Theme.Caption, "Your stash is full", new(x, area.Y + 82), Theme.Muted.Lighter(.1f));
        var advice = $"Double {(Fingers.IsTouch ? "tap" : "click")}: into a free cell, or worn if there is none.";
        paint.Text(Theme.Body, advice, new(area.X + 24, area.Y + 138), Theme.Text);
    }
}
