using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

// The HUD of the headquarters, and how the player sets out for a raid.
public sealed partial class HUDManager
{
    /// <summary>Only visible in the headquarters.</summary>
    public UiRect SettingsButton { get; } = new("Settings", At.TopRight(-230, -56, 120, 82));

    /// <summary>Takes the player into the raid, or shows why he can't go yet. <c>forcing</c>: skips the page that explains raids.</summary>
    public void TryDeploy(bool forcing = false)
    {
        var manager = GameManager.Instance!;
        // In these chapters of the story, the player has lessons to finish before he can set out.
        if (!manager.AvoidFTUE && manager.Chapter is Chapter.Arrival or Chapter.Loadout or Chapter.Skills or Chapter.Shopping) return;
        if (manager.IsCurrentWorldLocked())
        {
            UIManager.Toast("Carry a keycard out of the map before this one first");
            return;
        }
        if (!EntryFee.CanPay)
        {
            ResourceManager.Instance!.Refuse(new Price(ResourceManager.Instance.Gold.ResourceData, EntryFee.Price));
            var message = $"This raid costs <sprite name=gold> {EntryFee.Price}";
            DialogScreen.Show(DialogScreen.DialogType.Warning, "Not enough gold", message, () => { }, null);
            return;
        }
        var social = SocialManager.Instance!;
        var canSetOut = social.Squad.IsLeader && IsSquadReady(social);
        if (canSetOut && !social.Matchmaking.IsUnarmed)
        {
            if (SaysWhoIsMissing()) return;
            if (!forcing && ExplainsRaid()) return;
        }

        // `SetReadyStatus` shows a player without a weapon that he needs one. His squad isn't called then.
        if (canSetOut || social.Matchmaking.IsUnarmed) social.Matchmaking.SetReadyStatus(true);
        else
        {
            UIManager.Toast(WhyWait(social), isTrue: () => !social.Squad.IsLeader || !IsSquadReady(social));
            if (social.Squad.IsLeader) social.Matchmaking.CallSquad();
        }
        Tracking.TrackEvent("HQ_Play_Raid", new() { ["raid_id"] = manager.CurrentWorldIndex });
    }

    public void DisplayRaidSelection()
    {
        UIManager.Instance!.ShowPopup<RaidSelectionScreen>();
        Tracking.TrackEvent("HQ_Maps_Opened");
    }

    /// <summary>All members are ready, apart from the leader.</summary>
    private static bool IsSquadReady(SocialManager social) =>
        social.Squad.Members.Count(static member => member.IsReady) >= social.Squad.Members.Count - 1;

    private static string WhyWait(SocialManager social) =>
        social.Squad.Members.FirstOrDefault(static member => member.Status == SocialManager.PlayerStatusCode.InRaid) is { } away
            ? $"{away.DisplayName} is still in a raid. Leave the squad to set out without them" : "Your squad isn't ready yet";

    /// <summary>Shows a page that explains raids, if the player hasn't read it yet. This is the last check before he sets out, so that his next press takes him
    /// into the raid.</summary>
    private static bool ExplainsRaid()
    {
        if (FTUEDialogueMissionManager.Instance is { } lessons && (lessons.DisplayInfoRaid() || lessons.DisplayInfoKeyCard())) return true;

        // A player who gets no lessons is shown how to play until he has set out from that page, which leads into the easier raid.
        if (!GameManager.Instance!.AvoidFTUE || Prefs.Get("helped_extract", 0) != 0) return false;
        UIManager.Instance!.GetScreen<HelperScreen>()?.DisplayHelper(HelperScreen.TypeHelper.Controls);
        return true;
    }

    private UiRect BuildLobby()
    {
        var play = new PlayButton { Caption = "Play", Lettering = Theme.Display, Style = ButtonStyle.Next };
        play.Clicked.Subscribe(play, () => TryDeploy());

        // While a lesson points to "Play", the friends' button works, too: a player who was invited by a friend needn't play alone first.
        var friends = FriendsButton.Build(At.TopRight(-90, -56, 120, 82));
        _playButton = new("Play", At.BottomRight(-240, 110, 400, 130))
        {
            play, new ButtonSetPriority { Type = ButtonType.PlayButton, Companion = friends },
        };
        var settings = new JuicyButton { Icon = Icon.Gear, Style = ButtonStyle.Tool, OtherKey = Key.Escape };
        settings.Clicked.Subscribe(settings, () => UIManager.Instance!.ShowPopup<SettingsScreen>());
        SettingsButton.Add(settings);
        var stash = new NewItemsBadge();
        var skills = new SkillTreeButton();
        var shop = new NotificationShop();
        var pass = new BattlePassButton();
        return new UiRect("Lobby HUD", At.Full())
        {
            new Canvas { SortingOrder = SortingOrders.Hud }, InLobbyHUD, stash, skills, shop, pass,
            LevelDisplayer.Build(At.TopLeft(230, -60, 400, 90)),
            MissionTrackerUI.Build(At.TopLeft(230, -160, MissionDisplayer.Width, MissionDisplayer.Height), isAtHome: true),
            HomeMenuButton.Build(0, "Loadout", "backpack", ScreenType.StashScreen, stash.Notification),
            HomeMenuButton.Build(1, "Shop", "coin", ScreenType.ShopScreen, shop.Notification, BuildingsManager.BuildingShopId),
            HomeMenuButton.Build(2, "Skills", SkillsButton.Picture, ScreenType.SkillTreeScreen, skills.NotifDot),
            HomeMenuButton.Build(3, "Battle pass", "crown", ScreenType.BattlePassScreen, pass.NotifDot, BuildingsManager.BuildingMissionBoardId),
            SettingsButton, friends, EloDisplayer.Build(At.TopLeft(640, -56, 380, 82)),
            LostLoadoutCard.Build(At.BottomLeft(200, 100, 340, 120)), InfoWarningStash.Build(At.Bottom(0, 64, 900, 56)),
            SelectedPlayDataDisplay.Build(),
            _playButton, BuildReady(At.BottomRight(-240, 110, 400, 130)), BuildWaiting(At.BottomRight(-240, 21, 400, 36)),
            BuildSquadSwitch(), MatchmakingStatusWidget.Build(below: 222), UnlockFeatureUI.Node,
        };
    }
}
