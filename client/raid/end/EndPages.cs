namespace Draskel.Client;

/// Opens the page that tells how the raid has ended, as soon as the player has seen it happen.
public sealed class EndPages : SessionCallbacks
{
    const float SecondsToClimb = 2.5f, SecondsToHang = 3, SecondsToLie = 2;

    /// He was there when his character lost its things.
    bool hasSeenLoss;

    static UIManager? Screens => UIManager.Instance;

    protected override void OnCreated()
    {
        // Afterwards he has nothing any more.
        SimulationEvents.SubscribeTrue<EventInventoryBeforeKill>(this, lost =>
        {
            if (!Q.IsMe(lost.Source)) return;
            hasSeenLoss = true;
            TellLoss([.. Q.FV.Heap.List(lost.inventory.InventoryItems).Span], lost.gold);
        });
        RaidEndManager.OnOver.Subscribe(this, raid =>
        {
            if (raid.End == RaidEnd.Won) ShowAfter<ExploreSuccessPopup>(raid.Mode.IsForLoot ? SecondsToLeave : 0);
            else if (raid.End == RaidEnd.Fallen) ShowAfter<HUDGameOver>(raid.Mode.IsForLoot ? SecondsToLie : 0, raid.Mode.IsForLoot ? () => TellMissedLoss(raid) : null);
        });
    }

    protected override void OnGameStarted(Game game) => hasSeenLoss = false;

    protected override void OnGameDestroyed(Game game)
    {
        var (verified, me) = (game.Verified, Q.OwnIn(game));
        if (RaidEndManager.Instance is not { Open: { } raid } || !verified.TryGet(me, out Inventory backpack)) return;
        raid.Seen = ([.. verified.Heap.List(backpack.InventoryItems).Span], verified.Ref<PlayerLink>(me).Gold);
    }

    static void TellLoss(InventoryItem[] items, int gold)
    {
        if (Screens?.GetScreen<HUDGameOver>() is not { } page) return;
        page.SetInventoryItems(items);
        page.SetGold(gold);
    }

    /// Whoever comes back to his fallen character has heard nothing of its end, and it has nothing any more.
    void TellMissedLoss(RaidResult raid)
    {
        if (hasSeenLoss) return;
        var (items, gold) = raid.Raid.Seen ?? (raid.Raid.Kit?.backpack ?? [], 0);
        TellLoss(items, gold);
        Screens?.GetScreen<HUDGameOver>()?.SetKiller(raid.Fate.BeatenBy);
    }

    /// Until he sits in the helicopter, or hangs on its rope.
    static float SecondsToLeave =>
        Scenes.FindAll<ExtractView>().Any(static exit => exit.ExtractionHelicopter != null) ? SecondsToClimb : SecondsToHang;

    /// Who comes back after it sees his raid first. Whoever leaves at once ends this wait, as all others.
    static void ShowAfter<T>(float seconds, Action? prepare = null) where T : EndScreen => Tweens.Call(seconds, () =>
    {
        if (Screens is { LoadingScreen.Active: true })
        {
            ShowAfter<T>(SecondsToLie, prepare);
            return;
        }
        prepare?.Invoke();
        Screens?.ShowPopup<T>();
    });
}
