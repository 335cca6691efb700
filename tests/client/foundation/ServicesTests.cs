/*
 * Runs the outside services against a test device: rewarded ads, the privacy choice, analytics
 * events, invitation links and remote settings. Callbacks are collected in one list, so their
 * order can be compared, while events and settings are read back from what the game recorded or
 * loaded. Links and documents must be in place before the node that reads them enters the scene.
 */
using Draskel.Publisher;
using QZCore;
using QZServer.Server;

namespace Draskel.Client.Tests;

/// <summary>Ads, consent, analytics, links and remote settings, as the game meets them.</summary>
public sealed class ServicesTests : MenuTest
{
    private readonly List<string> _told = [];

    /// <summary>
    /// A second class for the name "game", used to show that a later registration doesn't replace
    /// the first.
    /// </summary>
    private sealed class OtherSettings : QZServer.Requests.ServerObjectDocument;

    /// <summary>
    /// Returns whether an ad could be shown; the list tells later, or at once, which of the two
    /// callbacks came.
    /// </summary>
    private bool ShowAd() => Monetization.TryShowRewardedAd("shop", () => _told.Add("reward"), () => _told.Add("nothing"));

    public override void Dispose()
    {
        // These values are static and would carry over into the next test.
        Device.Reachable = true;
        Services.Link = "";
        SocialManager.FriendToAddOnBoot = null;
        base.Dispose();
    }

    [Fact]
    public void Only_an_ad_that_was_watched_to_its_end_is_rewarded()
    {
        Monetization.Init();
        Assert.True(ShowAd());
        // After one second the ad is closed by its button, which gives "nothing". The second ad
        // runs for six seconds and gives "reward".
        Frame(64);
        Click(Scenes.FindNode("Ad")!.InChildren<Button>()!.Node);
        Assert.True(ShowAd());
        Frame(6 * 64);
        Device.Reachable = false;
        // Without a connection the call returns false and still answers "nothing", so a caller
        // that waits for a callback isn't left hanging.
        Assert.False(ShowAd());
        Assert.Equal(["nothing", "reward", "nothing"], _told);
        Assert.Equal("shop", (string?)Assert.Single(Events("Ad_Displayed"))["properties"]!["Placement"]);
    }

    [Fact]
    public void Services_that_are_gone_answer_nothing()
    {
        // With the services' node destroyed, neither callback comes and the button text is empty,
        // but none of the calls may throw.
        Scenes.FindNode("Services")!.Destroy();
        ShowAd();
        Umbrella.GDPR.OnPrivacyButtonClicked();
        Frame(6 * 64);
        Assert.Equal((0, ""), (_told.Count, Umbrella.GDPR.GetPrivacyButtonText()));
    }

    [Fact]
    public void An_event_is_followed_by_the_players_state_unless_he_forbids_it()
    {
        ResourceManager.Instance!.Gold.Set(70);
        Tracking.TrackEvent("Allowed");
        // The event is followed by a "set" entry with the player's state, so the last one belongs
        // to "Allowed".
        var state = Analytics("set")[^1]["properties"]!;
        Assert.Equal((70, 1, 64), ((int)state["CUR_Gold_Current"]!, (int)state["Player_Level"]!, (int)state["FPS_current"]!));

        Umbrella.GDPR.OnPrivacyButtonClicked();
        Frame();
        Click("Don't allow");
        Tracking.TrackEvent("Forbidden");
        Assert.Equal(["Allowed"], Analytics("event").Select(line => (string?)line["name"]));
    }

    [Theory]
    [InlineData("draskel://FRIEND_INVITE?from=chat&af_sub1=a%20b", "a b")]
    [InlineData("Join Nova in Draskel! draskel://FRIEND_INVITE?af_sub1=7", "7")]
    [InlineData("draskel://FRIEND_INVITE?af_sub1=", null)]
    [InlineData("draskel://FRIEND_INVITE?af_sub1=7 and 70,000 more", null)]    // the server would close the connection
    [InlineData("draskel://SHOP?af_sub1=7", null)]
    [InlineData("no link", null)]
    public void Only_an_invitation_names_a_friend(string link, string? friend)
    {
        // Attribute arguments must be constants, so the long case is built here: the 7 is followed
        // by 70,000 more. The other links pass unchanged.
        Services.Link = link.Replace(" and 70,000 more", new('7', 70_000));
        Scenes.Add(Services.BuildAttribution(new DeepLinkAttribution()));
        Frame(3);
        // The parameter is decoded, so a%20b becomes "a b", and a link inside a chat message is
        // found too. An empty or overlong one gives null.
        Assert.Equal((friend, false), (SocialManager.FriendToAddOnBoot, SocialManager.FriendToAddIsFromInstall));
    }

    [Fact]
    public void A_link_that_is_opened_during_the_game_is_followed_once()
    {
        var node = Services.BuildAttribution(new DeepLinkAttribution());
        // Subscribed before the node enters the scene, so that no link can be missed. The three
        // seconds after the handover would show a second report.
        node.Get<QZAttribution.Attribution.AttributionService>()!.OnDeepLink.Subscribe(null, link => _told.Add(link.Parameter));
        Scenes.Add(node);
        Frame(3);
        QZAttribution.Attribution.AttributionService.HandOver("draskel://FRIEND_INVITE?af_sub1=7");
        Frame(3 * 64);
        Assert.Equal(["7"], _told);
    }

    /// <summary>
    /// In the first document the null gdpr and the missing threshold keep their defaults, and the
    /// unknown "new" is passed over. In the second a number stands where text is due, so even its
    /// valid updated_on of 7 is dropped and stays 0.
    /// </summary>
    [Theory]
    [InlineData("""{ "abGroup": "b", "updated_on": 7, "ratingsSettings": { "enabled": true }, "gdpr": null, "new": 1 }""", "b", 7, true)]
    [InlineData("""{ "updated_on": 7, "abGroup": 5 }""", "default", 0, false)]
    [InlineData("[1]", "default", 0, false)]
    public void A_remote_document_counts_whole_or_not_at_all(string text, string group, long updated, bool asksForRatings)
    {
        // The file has to exist before the interface enters the scene, which is when it is read.
        Files.Replace("game.json", text);
        var settings = Assert.IsType<ProjectGameSettings>(InScene(new ProjectServerInterface()).Documents["game"]);
        Assert.Equal((group, updated, asksForRatings), (settings.AbGroup, settings.UpdatedOn, settings.RatingsSettings.Enabled));
        Assert.Equal((4, 29), (settings.RatingsSettings.RatingReviewThreshold, settings.Gdpr.EuCountries.Length));
    }

    [Fact]
    public void The_first_class_of_a_document_stays()
    {
        ServerObjectFactory.RegisterType<OtherSettings>("game");
        Assert.IsType<ProjectGameSettings>(ServerObjectFactory.CreateInstance("game"));
        Assert.Null(ServerObjectFactory.CreateInstance("unknown"));
    }
}
