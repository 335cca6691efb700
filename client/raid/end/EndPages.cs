namespace Draskel.Client;

/// <summary>Opens the page that tells how the raid has ended, as soon as the player has seen it happen.</summary>
public sealed class EndPages : Component
{
    private const float SecondsToClimb = 2.5f, SecondsToHang = 3, SecondsToLie = 2;

    private static UIManager? Screens => UIManager.Instance;

    protected override void OnCreated()
    {
        RaidEndManager.OnOver.Subscribe(this, raid =>
        {
            // A player who gets the result at home has nothing to watch first, and could leave for another raid during the delay.
            var isSeen = raid.Mode.IsForLoot && RaidEndManager.Instance!.IsOver;
            if (raid.End == RaidEnd.Won) ShowAfter<ExploreSuccessPopup>(isSeen ? SecondsToLeave : 0);
            if (raid.End != RaidEnd.Fallen) return;
            Action? tellLoss = raid.Mode.IsForLoot ? () => TellLoss(raid, isSeen) : null;
            ShowAfter<HUDGameOver>(isSeen ? SecondsToLie : 0, tellLoss);
        });
    }

    /// <summary>Fills the page from the raid's record, since the player has nothing any more by now. If he was there, his character's view names the killer.</summary>
    private static void TellLoss(RaidResult raid, bool isSeen)
    {
        if (Screens?.GetScreen<HUDGameOver>() is not { } page) return;
        page.SetInventoryItems(raid.Raid.Seen is { } seen ? [.. LostForGood(seen, raid.Raid.Kit)] : [.. raid.Raid.Kit?.Backpack ?? []]);
        page.SetGold(raid.Raid.Seen?.Gold ?? 0);
        if (!isSeen) page.SetKiller(raid.Fate.BeatenBy is "" ? "enemies while you were away" : raid.Fate.BeatenBy);
    }

    /// <summary>All that the player had, except for the gear that he had come in, wherever it was by then: he can buy that back. What he wore and everybody has for
    /// free isn't worth a place either.</summary>
    private static IEnumerable<InventoryItem> LostForGood(PlayerFate seen, LoadoutInfo? kit)
    {
        var gear = kit?.Gear.Select(static item => item.Config).ToList() ?? [];
        return seen.Worn.Where(static item => ItemConfigs.ConfigOf(item) is { IsFree: false }).Concat(seen.Carried).Where(item => !gear.Remove(item.Config));
    }

    /// <summary>How long it takes until the player sits in the helicopter, or hangs on its rope.</summary>
    private static float SecondsToLeave =>
        Scenes.FindAll<ExtractView>().Any(static exit => exit.ExtractionHelicopter != null) ? SecondsToClimb : SecondsToHang;

    /// <summary>Opens a page after a delay. If the player is still loading the raid to which he comes back, the page waits until he has seen the raid. If he
    /// leaves, it never opens: leaving kills all tweens.</summary>
    private static void ShowAfter<T>(float seconds, Action? prepare = null) where T : EndScreen => Tweens.Call(seconds, () =>
    {
        if (Screens is { LoadingScreen.Active: true })
        {
            ShowAfter<T>(SecondsToLie, prepare);
            return;
        }

        // Doesn't open the page if the player is in another raid by now: the page's button would end that raid.
        if (RaidEndManager.Instance is { Open: not null }) return;
        prepare?.Invoke();
        Screens?.ShowPopup<T>();
    });
}
