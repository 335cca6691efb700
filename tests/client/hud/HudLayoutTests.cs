/*
 * Checks that what the HUD shows during a raid leaves everything else readable, whatever comes
 * first. Happenings gives each kind of message a short name, and the theory plays them in the
 * order of a string, at three different paces. Shown then collects the rectangles that are on the
 * screen, and ScreenPinController.RectOverlaps compares them in pairs. The other tests look at
 * single neighbours: kills and gold, the ribbon and the player's feet, and the place of banners
 * after the way home.
 */
using Kind = Draskel.Client.AnnouncementFeedUI.TypeFeedInfo;

namespace Draskel.Client.Tests;

/// <summary>All that can appear on the HUD during a raid, at once and in any order: nothing that players read is covered.</summary>
public sealed class HudLayoutTests : HudTest
{
    private static AnnouncementDisplayer News => Hud.AnnouncementDisplayer;

    /// <summary>
    /// The keys are the words in the theory's order strings, so a key that is renamed only here
    /// ends in a KeyNotFoundException. The actions fetch the HUD when they run, and thus one static
    /// table serves each session.
    /// </summary>
    private static readonly Dictionary<string, Action> Happenings = new()
    {
        ["radio"] = static () =>
            DialogueManager.Instance!.DisplayDialogue(new() { Text = "Extraction is open. Call it when you are ready to hold the ground." }, skipPrevious: true),
        ["ribbon"] = static () => News.ShowBigAnnouncement("Extraction open", "Call it from the zone."),
        ["news"] = static () =>
        {
            foreach (var kind in (Kind[])[Kind.SupplyDrop, Kind.AllyDown, Kind.FalloutINFONormal]) News.AnnouncementUI.PlayAnnouncement(kind);
        },
        ["kills"] = static () =>
        {
            for (var i = 0; i < 6; i++) News.KillFeedUI.DisplayFeedInfo(Kind.Killed, ["Mara", "Okoro"]);
        },
        ["perk"] = static () => News.ShowNotification("Your squad has earned a perk", "Take one of the two beside you"),
        ["friend"] = static () => UIManager.Notify(null, "Leo is now online", "You can invite them at home.", null),
        ["map"] = static () => Hud.Map.DisplayTacticalMap(true),
    };

    [Theory]
    [InlineData(1280, 720, "radio ribbon news kills perk friend")]
    [InlineData(1920, 1080, "ribbon news radio friend perk kills")]
    [InlineData(1024, 768, "news friend kills radio ribbon perk")]
    [InlineData(2560, 1080, "friend radio perk ribbon kills news")]
    [InlineData(1280, 720, "map ribbon perk kills news")]
    public void Nothing_that_is_read_lies_under_anything_else(int width, int height, string order)
    {
        Input.Window = new(width, height);
        StartSafeRaid("desert");
        Pass(4);
        // At 64 frames a second, these are 0, 6 and 19 frames between two happenings. With 0, all
        // of them arrive before the next frame is drawn.
        foreach (var apart in (float[])[0, .1f, .3f])
        {
            News.CleanAnnouncement();
            DialogueManager.Instance!.ForceHideDialogue();
            // News and radio of the round before need time to leave, or they would be counted
            // among the new ones.
            Pass(4.5f);
            foreach (var what in order.Split(' '))
            {
                Happenings[what]();
                Pass(apart);
            }
            Pass(.8f);
            var shown = Shown().ToArray();
            // Guards against a check of an empty screen. Three fixed parts, three news, six kills,
            // radio, ribbon, perk and friend make 16; with the map's three parts instead of radio
            // and friend, it is 17.
            Assert.True(shown.Length >= 15, string.Join(", ", shown.Select(static part => part.Name)));
            // As k stays below i, each pair is compared once and no part with itself.
            for (var i = 0; i < shown.Length; i++)
                for (var k = 0; k < i; k++)
                    Assert.False(ScreenPinController.RectOverlaps(shown[i], shown[k], out var depth, 0, 0), $"{shown[i].Name} and {shown[k].Name}, {apart} s apart: {depth}");
        }
    }

    [Fact]
    public void Kills_stand_below_the_players_gold_on_the_flight_home()
    {
        StartSafeRaid();
        Q.FP.Ref<PlayerCharacter>(Q.Me).Extracted = true;
        SimulationEvents.Raise(new EventPlayerCommittedExtraction { PlayerEntity = Q.Me });
        Pass(1);
        Happenings["kills"]();
        Pass(1);
        var money = Scenes.Find<DynamicCurrencyDisplayer>()!;
        // Makes sure that the display found is the one for gold before the kills are measured
        // against it.
        Assert.Equal(TypeCurrencyDisplay.Currency, money.Type);
        Assert.All(News.KillFeedUI.Entries, entry => Assert.False(ScreenPinController.RectOverlaps((UiRect)entry.Node, (UiRect)money.Node, out _, 0, 0)));
    }

    /// <summary>The camera moves towards the aim. A player who aims down stands near the upper edge, and his attackers below him.</summary>
    [Fact]
    public void Great_news_leaves_room_below_a_player_who_aims_down()
    {
        Input.Window = new(1920, 1080);
        StartSafeRaid("desert");
        Pass(4);
        (Input.Mouse, Input.LeftButton) = (new(960, 80), true);
        Until(static () => CameraManager.HeightOfLocalPlayer > .6f, "The camera");
        Happenings["ribbon"]();
        Pass(1);
        var offer = InteractionPrompts.Instance!.ContextualActionButton;
        offer.Show("Open", "Crate", ContextualActionButtonController.OpenCrateIcon, static () => { });
        Frame(2);
        var ribbon = News.BigAnnouncementRect;
        // The player's height counts from the lower edge, the ribbon's anchor downwards from the
        // upper one. At a height of .6 the feet are 432 from the top, so the ribbon's upper edge
        // may start at 682.
        var feet = (1 - CameraManager.HeightOfLocalPlayer!.Value) * 1080;
        Assert.InRange(-ribbon.Anchored.Y - ribbon.Size.Y / 2, feet + 250, 1080);
        Assert.False(ScreenPinController.RectOverlaps(ribbon, offer.Room, out _, 0, 0));
    }

    [Fact]
    public void At_home_banners_come_where_they_came_before_the_raid()
    {
        StartAtHome();
        var banners = UIManager.Instance!.NotificationContainer;
        var before = banners.Anchored;
        StartSafeRaid("desert");
        Pass(4);
        News.CleanAnnouncement();
        Happenings["friend"]();
        // The banner has to have moved during the raid, since otherwise the comparison at the end
        // would hold without anything having been put back.
        Until(() => banners.Anchored != before, "The banner");
        Pass(6);
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        Frame(2);
        Assert.Equal(before, banners.Anchored);
    }

    /// <summary>
    /// Runs lazily, so the caller copies the result into an array before it compares. Parts that
    /// come and go are listed only while they are shown.
    /// </summary>
    private static IEnumerable<UiRect> Shown()
    {
        yield return (UiRect)Part<RaidTimer>().Node;
        yield return Hud.GoalDisplay.Node.AllInChildren<RewardRaidUIElement>().First().Title.Rectangle;
        yield return (UiRect)Part<InGameLeaderboard>().Node;
        foreach (var box in Scenes.FindAll<DialogueBox>()) yield return (UiRect)box.Node;
        foreach (var entry in News.AnnouncementUI.Entries.Concat(News.KillFeedUI.Entries)) yield return (UiRect)entry.Node;
        if (News.IsCallingOut) yield return News.BigAnnouncementRect;
        if (News.Notification != "") yield return News.NotificationRect;
        foreach (var banner in Scenes.FindAll<NotificationPopup>()) yield return (UiRect)banner.Node;
        if (Hud.Map.IsShown) foreach (var part in (UiRect[])[Hud.Map.Panel, Hud.Map.Cross, Hud.Map.Settings]) yield return part;
    }
}
