using System.Text.Json.Nodes;

namespace Draskel.Client.Tests;

public sealed class RaidChoiceTests : MenuTest
{
    private static string Chosen => GameManager.Instance!.PlayData.RaidId;

    [Fact]
    public void Only_an_open_raid_that_isnt_chosen_yet_can_be_chosen()
    {
        GameManager.Instance!.UnlockWorld("apo");
        var screen = Open<RaidSelectionScreen>();
        Click(screen.RaidCards[0].Node);
        Click(screen.RaidCards[2].Node);
        Assert.Equal(("desert", true), (Chosen, screen.IsOpen));
        Click(screen.RaidCards[1].Node);
        Assert.Equal(("apo", false), (Chosen, screen.IsOpen));
    }

    [Fact]
    public void A_raid_that_was_chosen_before_it_is_open_still_says_where_its_key_card_is_found()
    {
        SocialManager.Instance!.Choice.SelectRaid("rome");
        var card = Open<RaidSelectionScreen>().RaidCards[2];
        Assert.Contains(card.Node.AllInChildren<Text>(), static text => text.Value == "Keycard from Fallen city");
    }

    [Fact]
    public void A_save_before_the_player_is_connected_keeps_his_last_choice()
    {
        var choice = new PlayDataInfo();
        choice.FromSave(JsonNode.Parse("{ \"lastWorldSelect\": \"rome\" }"));
        Assert.Equal("rome", (string?)choice.ToSave()["lastWorldSelect"]);
    }

    [Fact]
    public void A_new_raid_has_a_badge_until_its_card_has_celebrated_once()
    {
        GameManager.Instance!.UnlockWorld("apo");
        Scenes.Add(SelectedPlayDataDisplay.Build());
        var badge = Scenes.Find<SelectedPlayDataDisplay>()!.NotificationDotController;
        Assert.Equal(1, badge.TotalNotificationCount);

        var card = Open<RaidSelectionScreen>().RaidCards[1];
        Assert.NotNull(card.Node.InChildren<ParticleEffect>());
        Assert.Equal((0, false), (badge.TotalNotificationCount, GameManager.Instance.HasNewWorld()));

        // Sets the card up as after a restart. It must not report the unlocked map again.
        card.SetStatus(RaidCard.CardStatus.Locked);
        card.SetRaid(Raids[1]);
        Assert.Equal("apo", (string?)Assert.Single(Events("Raid_Unlock_map"))["properties"]!["raid_id"]);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_comes_home_with_a_key_card_is_told_once_which_map_it_has_opened(bool looksAtOnce)
    {
        Scenes.Add(SelectedPlayDataDisplay.Build());
        var badge = Scenes.Find<SelectedPlayDataDisplay>()!.NotificationDotController;
        GameManager.Instance!.UnlockWorld("apo");
        SocialManager.Instance!.Choice.SelectRaid("apo");
        GameManager.Instance.SetStoryIndex(Accounts.Story.LastChapter);
        GameManager.Instance.EndSearch(hasKeyCard: true);
        GameManager.OnStateChange.Raise(GameManager.State.Lobby);
        Scenes.Add(new Node { new Lobby() });
        Frame(10);
        Assert.Equal(1, badge.TotalNotificationCount);
        Assert.Contains(Assert.Single(Scenes.FindAll<NotificationPopup>()).Node.AllInChildren<Text>(), static text => text.Value == "Rome is open");

        if (looksAtOnce) Open<RaidSelectionScreen>();
        else while (Scenes.FindAll<NotificationPopup>().Length > 0) Frame();

        // The player comes home from his next raid. No banner reports the new map again: the badge is enough, and it is there only if he hasn't looked at the
        // maps yet.
        Scenes.Add(new Node { new Lobby() });
        Frame(10);
        Assert.Equal((looksAtOnce ? 0 : 1, 0), (badge.TotalNotificationCount, Scenes.FindAll<NotificationPopup>().Length));
    }

    [Theory]
    [InlineData("rome", "fell fell fell", true)]
    [InlineData("rome", "fell fell", false)]
    [InlineData("rome", "fell fell out fell", false)]
    [InlineData("desert", "fell fell fell", false)]    // no map is easier
    public void Who_loses_one_kit_after_the_other_is_told_once_where_to_earn_a_better_one(string map, string raids, bool isTold)
    {
        SocialManager.Instance!.Choice.SelectRaid(map);
        GameManager.Instance!.SetStoryIndex(Accounts.Story.LastChapter);
        foreach (var end in raids.Split(' ')) GameManager.Instance.CountFall(GameManager.Instance.PlayData.RaidId, end == "fell");
        var easier = GameAssets.Only<StoryScript>().EasierMap;
        Assert.Equal((isTold, false), (IsSaidAtHome(easier), IsSaidAtHome(easier)));
    }

    [Fact]
    public void Who_is_given_a_map_hears_of_it_once()
    {
        SocialManager.Instance!.Choice.SelectRaid("desert");
        GameManager.Instance!.SetStoryIndex(Accounts.Story.LastChapter);
        while (!GameManager.Instance.HasUnseenGift()) GameManager.Instance.EndSearch(hasKeyCard: false);
        var given = GameAssets.Only<StoryScript>().NextMapWithoutCard;

        // The line tells the player at home that he was given the next map without a keycard. At his first visit he sets out again before it is spoken, so he
        // hears it at the second one.
        Assert.Equal((false, true, false), (IsSaidAtHome(given, frames: 30), IsSaidAtHome(given), IsSaidAtHome(given)));
    }

    private bool IsSaidAtHome(Accounts.Dialogue line, int frames = 100)
    {
        var home = new Node { new Lobby() };
        Scenes.Add(home);
        Frame(frames);
        var said = DialogueManager.Instance!.Current?.Text == line.Text;
        DialogueManager.Instance.ForceHideDialogue();
        home.Destroy();
        Frame(20);
        return said;
    }

    [Theory]
    [InlineData("desert", true, "apo")]
    [InlineData("rome", true, "desert")]
    [InlineData("desert", false, "rome")]
    [InlineData("arena", true, "desert")]
    [InlineData("arena", false, "rome")]
    public void The_arrows_go_round(string from, bool forward, string to)
    {
        SocialManager.Instance!.Choice.SelectRaid(from);
        Scenes.Add(SelectedPlayDataDisplay.Build());
        var display = Scenes.Find<SelectedPlayDataDisplay>()!;
        if (forward) display.Next();
        else display.Previous();
        Assert.Equal(to, Chosen);
    }

    [Fact]
    public void A_press_on_the_ranked_card_chooses_its_raid()
    {
        GameManager.Instance!.UnlockWorld("rome");
        SocialManager.Instance!.Rating.AddOrRemoveELO(45);
        var screen = Open<PlayScreen>();
        Click(screen.Node.InChildren<RaidCard>()!.Node);
        Assert.Equal(("rome", false), (Chosen, screen.IsOpen));
    }

    [Fact]
    public void The_ranked_card_follows_the_rating()
    {
        PlayData Ranked(string id, int elo) => new() { RaidId = id, MinimumElo = elo, MapPool = Raids[0].MapPool };
        var node = PlayScreen.Build([Ranked("top", 2000), Ranked("first", 1000), Ranked("low", 0), Ranked("second", 1000)]);
        Scenes.Add(node);
        node.Get<PlayScreen>()!.Show();
        Frame();
        Assert.Equal("low", node.InChildren<RaidCard>()!.PlayData!.RaidId);
        SocialManager.Instance!.Rating.AddOrRemoveELO(1500);
        Assert.Equal("second", node.InChildren<RaidCard>()!.PlayData!.RaidId);
    }
}
