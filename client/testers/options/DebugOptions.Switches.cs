using System.ComponentModel;

namespace Draskel.Client;

// Options for finding faults while the game runs.
public sealed partial class DebugOptions
{
    private AnnouncementFeedUI.TypeFeedInfo _feedType;

    /// <summary>Whether <c>DebugOverlay</c> is shown.</summary>
    public static bool ShowsDebugInfo { get; set; }

    /// <summary>The radius of the area around the player outside of which entities needn't be predicted. So far, everything is predicted all the
    /// same.</summary>
    public static int CullingRadius { get; set; } = 15;
    public static bool SpawnsProps { get; set; } = true;
    public static Difficulty CurrentDifficulty { get; set; } = Difficulty.Normal;

    [Category(DebugCategory), NumberRange(0, 1000)]
    public int PredictionCullingRadius { get => CullingRadius; set => CullingRadius = value; }

    [Category(DebugCategory)] public bool SpawnProps { get => SpawnsProps; set => SpawnsProps = value; }

    [Category(DebugCategory)]
    public int OverrideSpawnType { get => RaidManager.OverrideSpawnType; set => RaidManager.OverrideSpawnType = value; }

    [Category(DebugCategory), DisplayName("Debug Info")]
    public bool ShowDebugInfo
    {
        get => ShowsDebugInfo;
        set
        {
            ShowsDebugInfo = value;
            Prefs.Set("debug_info", value ? 1 : 0);
        }
    }

    [Category(DebugCategory), DisplayName("AutoStart Timer"), NumberRange(0, 3600)]
    public int AutoStartTimer { get => SocialManager.MaxTimeToFindMatch; set => SocialManager.MaxTimeToFindMatch = value; }

    [Category(DebugCategory)] public Difficulty Difficulty { get => CurrentDifficulty; set => CurrentDifficulty = value; }
    [Category(DebugCategory)] public AnnouncementFeedUI.TypeFeedInfo FeedType { get => _feedType; set => _feedType = value; }

    [Category(DebugCategory)] public void ToggleProfiler() => Profiler.Toggle();
    [Category(DebugCategory), Alone] public void SpawnRandomPattern() => AtPlayer(place => RaidManager.Instance!.SpawnRandomPattern(place));
    [Category(DebugCategory), Alone] public void SpawnDrop() => AtPlayer(place => RaidManager.Instance!.SpawnDrop(place));
    [Category(DebugCategory)] public void Disconnect() => MultiplayerManager.Instance!.OnDisconnectClick();
    [Category(DebugCategory)] public void OpenRetrievalLoadout() => UIManager.Instance!.ShowPopup<LoadoutRetrievalScreen>();
    [Category(DebugCategory)] public void OpenBackpack() => UIManager.Instance!.ShowPopup<InventoryScreen>();
    [Category(DebugCategory)] public void CopyInventories() => InventoryHandler.Instance!.CopyState();
    [Category(DebugCategory)] public void ShowDummyNotification() => UIManager.Notify(null, "Test", "Test", () => Log.Info("OnTap"));
    [Category(DebugCategory)] public void EmergencyClose() => Scenes.FindAll<UIScreen>().ForEach(screen => screen.Hide());

    [Category(DebugCategory)]
    public void RewardHC() => Monetization.TryShowRewardedAd("test", () => Money.HardCurrency.Add(100), () => Log.Info("Fail"));

    [Category(DebugCategory)]
    public void PlayAnnouncementFeed() => HUDManager.Instance!.AnnouncementDisplayer.AnnouncementUI.PlayAnnouncement(_feedType);
}
