namespace Draskel.Client;

/// Opens the page that tells how the raid has ended, as soon as the player has seen it happen.
public sealed class EndPages : Component
{
    const float SecondsToClimb = 2.5f, SecondsToHang = 3, SecondsToLie = 2;

    static UIManager? Screens => UIManager.Instance;

    protected override void OnCreated()
    {
        RaidEndManager.OnOver.Subscribe(this, raid =>
        {
            // Whoever hears it at home sees nothing of it, and could set out again meanwhile.
            var isSeen = raid.Mode.IsForLoot && RaidEndManager.Instance!.IsOver;
            if (raid.End == RaidEnd.Won) ShowAfter<ExploreSuccessPopup>(isSeen ? SecondsToLeave : 0);
            else if (raid.End == RaidEnd.Fallen) ShowAfter<HUDGameOver>(isSeen ? SecondsToLie : 0, raid.Mode.IsForLoot ? () => TellLoss(raid, isSeen) : null);
        });
    }

    /// By now he has nothing any more. His character names its killer, where there is one.
    static void TellLoss(RaidResult raid, bool isSeen)
    {
        if (Screens?.GetScreen<HUDGameOver>() is not { } page) return;
        page.SetInventoryItems(raid.Raid.Seen?.Carried ?? [.. raid.Raid.Kit?.backpack ?? []]);
        page.SetGold(raid.Raid.Seen?.Gold ?? 0);
        if (!isSeen) page.SetKiller(raid.Fate.BeatenBy is "" ? "enemies while you were away" : raid.Fate.BeatenBy);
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
