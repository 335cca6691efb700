namespace Draskel.Client;

/// Opens the page that tells how the raid has ended, as soon as the player has seen it happen.
public sealed class EndPages : Component
{
    const float SecondsToClimb = 2.5f, SecondsToHang = 3, SecondsToLie = 2;

    static UIManager? Screens => UIManager.Instance;

    protected override void OnCreated()
    {
        // Afterwards he has nothing any more.
        SimulationEvents.SubscribeTrue<EventInventoryBeforeKill>(this, static lost =>
        {
            if (!Q.IsMe(lost.Source) || Screens?.GetScreen<HUDGameOver>() is not { } page) return;
            page.SetInventoryItems([.. Q.FV.Heap.List(lost.inventory.InventoryItems).Span]);
            page.SetGold(lost.gold);
        });
        RaidEndManager.OnOver.Subscribe(this, static end =>
        {
            var isForLoot = RaidEndManager.Instance!.Mode.IsForLoot;
            if (end == RaidEnd.Won) ShowAfter<ExploreSuccessPopup>(isForLoot ? SecondsToLeave : 0);
            else if (end == RaidEnd.Fallen) ShowAfter<HUDGameOver>(isForLoot ? SecondsToLie : 0);
        });
    }

    /// Until he sits in the helicopter, or hangs on its rope.
    static float SecondsToLeave =>
        Scenes.FindAll<ExtractView>().Any(static exit => exit.ExtractionHelicopter != null) ? SecondsToClimb : SecondsToHang;

    /// Who comes back after it sees his raid first. Whoever leaves at once ends this wait, as all others.
    static void ShowAfter<T>(float seconds) where T : EndScreen => Tweens.Call(seconds, () =>
    {
        if (Screens is { LoadingScreen.Active: true }) ShowAfter<T>(SecondsToLie);
        else Screens?.ShowPopup<T>();
    });
}
