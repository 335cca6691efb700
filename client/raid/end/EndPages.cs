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
            TellLoss([.. Q.FV.Heap.List(lost.inventory.InventoryItems).Span, .. Pocket.GetPocketInventory() ?? []], lost.gold);
        });
        RaidEndManager.OnOver.Subscribe(this, raid =>
        {
            // Whoever hears it at home sees nothing of it, and could set out again meanwhile.
            var isSeen = raid.Mode.IsForLoot && RaidEndManager.Instance!.IsOver;
            if (raid.End == RaidEnd.Won) ShowAfter<ExploreSuccessPopup>(isSeen ? SecondsToLeave : 0);
            else if (raid.End == RaidEnd.Fallen) ShowAfter<HUDGameOver>(isSeen ? SecondsToLie : 0, raid.Mode.IsForLoot ? () => TellMissedLoss(raid) : null);
        });
    }

    protected override void OnGameStarted(Game game) => hasSeenLoss = false;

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
        if (raid.Raid.Seen is { } seen) TellLoss([.. seen.Carried], seen.Gold);
        else TellLoss(raid.Raid.Kit?.backpack ?? [], 0);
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

        // Its button would end the next raid.
        if (RaidEndManager.Instance is { Open: not null }) return;
        prepare?.Invoke();
        Screens?.ShowPopup<T>();
    });
}
