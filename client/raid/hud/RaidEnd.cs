using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// What came of the raid: carried out, or lost. Enter begins the next one.
public sealed class RaidEnd : Manager<RaidEnd>
{
    const float SecondsUntilShown = 1.5f;

    readonly List<ItemLook> carried = [];
    string title = "", text = "";
    bool isShown;

    public static Node Build()
    {
        var end = new RaidEnd();
        return new UiRect("Raid end", At.Full())
        {
            new Canvas { SortingOrder = 100, TakesHits = false }, end,
            new UiRect("Panel", At.Middle(0, 0, 900, 620)) { new Painted(end.Paint) { HitTarget = false } },
        };
    }

    protected override void OnCreated()
    {
        base.OnCreated();

        // Copied at once: the dead lose their things in the same tick, and events are used again.
        SimulationEvents.Subscribe<EventPlayerCommittedExtraction>(this, left =>
        {
            if (Q.IsMe(left.PlayerEntity)) End("You made it out", "What you carried is yours.");
        });
        SimulationEvents.Subscribe<EventKilled>(this, killed =>
        {
            if (Q.IsMe(killed.character) && !killed.HasActiveDefibrillator) End("You died", "Everything that you carried stays behind.");
        });
        MultiplayerManager.OnGameStarted.Subscribe(this, () => isShown = false);
    }

    protected override void OnFrame()
    {
        if (!isShown || !Keys.Down(Key.Enter)) return;
        MultiplayerManager.Instance!.Disconnect();
        MultiplayerManager.Instance.ConnectToSessionGame("solo", 1);
    }

    void End(string headline, string words)
    {
        (title, text) = (headline, words);
        carried.Clear();
        if (Q.FP.Has<Inventory>(Q.Me))
            foreach (ref var item in Q.FP.Heap.List(Q.FP.Ref<Inventory>(Q.Me).InventoryItems))
                if (item.Config.Find(Q.FP) is { } config) carried.Add(new(ItemPictures.ModelOf(config), (RarityLook)(int)config.Rarity, item.StackSize));
        Invoke(() => isShown = true, SecondsUntilShown);
    }

    void Paint(Painter paint, Rect area)
    {
        if (!isShown) return;
        const float cell = 120;
        paint.Panel(area);
        paint.Text(Theme.Title, title, new Vector2(area.Centre.X, area.Y + 70), Theme.Text, Align.Centre);
        paint.Text(Theme.Body, text, new Vector2(area.Centre.X, area.Y + 125), Theme.Muted, Align.Centre);
        for (var i = 0; i < carried.Count && i < 18; i++)
            Tile.Draw(paint, new Rect(area.X + 90 + i % 6 * cell, area.Y + 180 + i / 6 * cell, cell, cell), carried[i]);
        PaintedButton.Draw(paint, new Rect(area.Centre.X - 180, area.Bottom - 90, 360, 64), "Next raid", default, ButtonStyle.Next, 0, "Enter");
    }
}
