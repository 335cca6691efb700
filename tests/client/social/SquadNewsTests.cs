/*
 * Checks which banners the player reads when mates and friends come, go, lose their line or call a
 * search off. The player at this machine is the real SocialManager, while Lin and Mara are bare
 * backend clients whose calls the tests make directly. Their actions pass through the backend to
 * the squad and the notices, and from there to the UIManager, which shows news or keeps it
 * waiting. Expected news is awaited with Until; for news that must not come, the tests watch the
 * screen over many frames or ask HasNotification. Earlier banners often have to end first, since
 * they would otherwise be read as new ones.
 */
using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>Which news of his mates and friends the player gets, and which not.</summary>
public sealed class SquadNewsTests : MateTest
{
    [Fact]
    public void Who_has_lost_the_lead_with_his_line_reads_who_leads_now()
    {
        StartAtHome();
        var lin = Backend.Enter("Lin");
        var connection = (FakeClient)SocialManager.Instance!.Client;
        var squad = SocialManager.Instance.Squad.Current!.Id;
        // Lin must be in the squad before the line breaks, so that there is somebody to whom the
        // lead can pass.
        lin.JoinParty(squad);
        Until(static () => SocialManager.Instance.Squad.Members.Count > 1, "The squad");
        connection.Dispose();
        connection.Reconnect();
        // The player comes back into the same squad, now behind Lin, and learns from the news that
        // the lead is no longer his.
        connection.JoinParty(squad, again: true);
        Until(static () => Words().Contains("Lin leads the squad now"), "The news");
    }

    [Fact]
    public void Who_is_sent_away_isn_t_told_that_he_has_left()
    {
        var (lin, me) = (Join(), SocialManager.Instance!);
        // The message names the player's own id, so it is he who has to go. He then stands alone
        // in a squad, as after leaving by himself, but must read only the reason.
        lin.SendPartyData(me.Squad.Current!.Id, PartyMessage.OpcodeForceLeave, PartyBody.Write(new { userID = me.Account.Id }));
        Until(() => me.Squad.Members.Count == 1, "A squad of his own");
        Assert.Contains("You have been kicked from the squad!", Words());
        Assert.False(UIManager.Instance!.HasNotification("You left the squad"));
    }

    /// <summary>The player leaves his squad and sets out alone. The page before a raid holds news back, so the news that he has left must be dropped:
    /// otherwise, it would appear in the raid.</summary>
    [Fact]
    public void Who_has_left_his_squad_reads_nothing_of_it_in_the_next_raid()
    {
        Join();
        Until(static () => UIManager.Instance is { IsNotifying: false, IsLoading: false }, "An end of the news");
        Await(SocialManager.Instance!.Squad.LeaveSquad());
        // Shows that the news really existed before the raid. Without this check, its absence
        // below would prove nothing.
        Assert.True(UIManager.Instance!.HasNotification("You left the squad"));
        StartRaid();
        Until(static () => UIManager.Instance is { IsClear: true }, "The raid's picture");
        // The covering page is gone by now. Two more frames give news that was held back the
        // chance to appear.
        Frame(2);
        Assert.False(UIManager.Instance.HasNotification("You left the squad"));
    }

    /// <summary>A player who comes back to his raid after a crash also comes back to his squad. In the raid, he must not read that he has joined it.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_squad_bids_welcome_only_at_home(bool isInRaid)
    {
        if (isInRaid) StartRaid();
        else StartAtHome();
        var (_, squad) = EnterLin();
        MainThread.Post(() => MainThread.Forget(SocialManager.Instance!.Squad.JoinSquad(squad.Id), "Joining"));
        Until(static () => SocialManager.Instance!.Squad.Members.Count > 1 && !UIManager.Instance!.IsLoading, "The squad");
        // The banner may come and go at any time, so every one of the 120 frames is looked at and
        // a single sighting is enough. In a raid, there must be none.
        var isTold = false;
        for (var i = 0; i < 120; i++)
        {
            Frame();
            isTold |= Words().Contains("You joined the squad");
        }
        Assert.Equal(!isInRaid, isTold);
    }

    /// <summary>News waits while the page before a raid covers the headquarters. In that time a player may join the squad and leave it again, as when two
    /// players accept each other's invitations at once. Afterwards, only the news that is still true is shown.</summary>
    [Theory]
    [InlineData("stays", "Player Lin joined the squad")]
    [InlineData("leaves", "Player Lin left the squad")]
    [InlineData("leaves and comes back", "Player Lin joined the squad")]
    public void Of_a_newcomer_who_comes_and_goes_only_what_is_still_true_is_told(string what, string told)
    {
        StartAtHome();
        var (lin, squad) = (Backend.Enter("Lin"), SocialManager.Instance!.Squad.Current!.Id);
        var intro = UIManager.Instance!.GetScreen<MatchIntroScreen>()!;
        // While this page is open, news waits. All coming and going below happens behind it, and
        // what is left to tell shows only after Hide.
        intro.Show();
        lin.JoinParty(squad);
        Until(static () => SocialManager.Instance!.Squad.Members.Count > 1, "The squad");
        lin.SetStatus("1");
        // The frames after each step let it arrive on its own. If the steps ran together, the
        // player's side might not see the newcomer leave at all.
        Frame(8);
        if (what != "stays") lin.LeaveParty(squad);
        Frame(8);
        if (what == "leaves and comes back") lin.JoinParty(squad);
        Frame(8);
        intro.Hide();
        var heard = new HashSet<string>();
        for (var frame = 0; frame < 64 * 12; frame++)
        {
            Frame();
            heard.UnionWith(Words().Where(static words => words.StartsWith("Player Lin", StringComparison.Ordinal)));
        }
        // The set holds different texts, so a single one means that no outdated news was told
        // beside the true one. For "leaves and comes back", the squad sees joined, left, joined,
        // and only "Player Lin joined the squad" may be heard.
        Assert.Equal(told, Assert.Single(heard));
    }

    [Theory]
    [InlineData(SocialManager.PlayerStatusCode.InRaid, "Lin is offline", "Lin is online again")]
    [InlineData(SocialManager.PlayerStatusCode.Online, "Player Lin left the squad", "Player Lin joined the squad")]
    public void A_lost_line_is_no_farewell(SocialManager.PlayerStatusCode status, string gone, string back)
    {
        var (lin, squad) = (Join(), SocialManager.Instance!.Squad.Current!.Id);
        // Lin leaves by the same call in both cases, and only the status sent before tells them
        // apart: whoever goes while in a raid counts as having lost the line. The status must
        // therefore arrive before LeaveParty.
        lin.SetStatus($"{(int)status}");
        Frame(8);
        lin.LeaveParty(squad);
        Until(() => Words().Contains(gone), gone);
        lin.JoinParty(squad);
        Until(() => Words().Contains(back), back);
    }

    [Fact]
    public void Who_is_sent_away_in_the_middle_of_a_raid_has_left()
    {
        StartAtHome();
        var (lin, squad) = (Backend.Enter("Lin"), SocialManager.Instance!.Squad.Current!.Id);
        lin.JoinParty(squad);
        Until(static () => SocialManager.Instance!.Squad.Members.Count > 1, "The squad");
        lin.SetStatus($"{(int)SocialManager.PlayerStatusCode.InRaid}");
        Frame(8);
        // Lin is in a raid, so her leaving alone would be read as a lost line. The kick has to
        // begin first, because it is what turns the same departure into a farewell.
        MainThread.Forget(SocialManager.Instance.Squad.KickSquadMember(lin.Session!.UserId), "Sending a member away");
        lin.LeaveParty(squad);
        Until(static () => Words().Contains("Player Lin left the squad"), "A farewell");
    }

    /// <summary>A link makes friends without any request.</summary>
    [Theory]
    [InlineData(true, "Lin accepted your friend request")]
    [InlineData(false, "Lin is your friend now")]
    public void Only_whom_the_player_has_asked_accepts(bool isAsked, string told)
    {
        StartAtHome();
        var lin = Backend.Enter("Lin");
        // The request must reach the backend before Lin adds the player, hence the frames below.
        // Then her call answers it; without a request, the same call makes a friendship out of
        // nothing, as a link does.
        if (isAsked) MainThread.Post(static () => MainThread.Forget(SocialManager.Instance!.Friends.TryAddFriend("lin"), "Asking"));
        Frame(8);
        lin.AddFriends([SocialManager.Instance!.Account.Id], []);
        Until(() => Words().Contains(told), told);
    }

    /// <summary>Lin's connection ends while she is at home. If she is back at once, the player reads nothing of it.</summary>
    [Theory]
    [InlineData(false, "Lin is offline")]
    [InlineData(true, "")]
    public void A_line_that_is_taken_up_again_at_once_is_not_spoken_of(bool isBackSoon, string told)
    {
        var (lin, squad) = (Join(), SocialManager.Instance!.Squad.Current!.Id);
        // The banner about Lin's joining must be gone, because HearOfLin would count it, too.
        Until(static () => Scenes.Find<NotificationPopup>() == null, "An end of the news");
        lin.Dispose();
        // Long enough for the broken line to be noticed, yet soon enough for a return: the loss is
        // not told at once, and a mate who is back by then leaves nothing to tell.
        Frame(8);
        if (isBackSoon)
        {
            lin.Reconnect();
            lin.JoinParty(squad);
        }
        Assert.Equal(told, HearOfLin());
    }

    /// <summary>The player leads, and the connection of her teammate Lin is lost. She reads this before she sets out: otherwise, she would go alone among
    /// strangers, and learn it only in the raid.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_leads_hears_of_a_mates_lost_line_before_she_sets_out_without_him(bool isReady)
    {
        StartAtHome();
        var (lin, me) = (Backend.Enter("Lin"), SocialManager.Instance!);
        var squad = me.Squad.Current!.Id;
        lin.JoinParty(squad);
        Until(() => me.Squad.Members.Count > 1, "The squad");
        // Whether Lin was ready decides when her loss is told: if she was, the news comes within
        // the 30 frames below; if not, the player first hears of it on pressing "Play".
        lin.SendPartyData(squad, PartyMessage.OpcodeSetReadyStatus, PartyBody.Write(new { userID = lin.Session!.UserId, ready = isReady }));
        Frame(8);
        Until(static () => UIManager.Instance is { IsNotifying: false, IsLoading: false }, "An end of the news");
        lin.Dispose();
        Until(() => me.Squad.Members.Count == 1, "The broken line");
        Frame(30);
        Assert.Equal(isReady, Words().Contains("Lin is offline"));

        // The first press only warns, even if the banner was shown before, and must start neither
        // readiness nor a search. The second press counts as consent and sets out.
        HUDManager.Instance!.TryDeploy(forcing: true);
        Frame(8);
        Assert.Contains("Lin is offline. Press \"Play\" again to set out without them", Words());
        Assert.False(me.Matchmaking.IsReady || me.Matchmaking.IsInMatchmaking);
        HUDManager.Instance.TryDeploy(forcing: true);
        Until(() => me.Matchmaking.IsReady || me.Matchmaking.IsInMatchmaking, "Her way into the raid");
    }

    /// <summary>The server restarts, and each player comes back to the squad by himself. The player at this machine comes first. When Lin follows, he must not
    /// read that she has joined the squad.</summary>
    [Theory]
    [InlineData(true, "")]
    [InlineData(false, "Lin is offline")]
    public void A_server_that_began_anew_makes_no_newcomer_of_a_mate(bool isBackSoon, string told)
    {
        var (lin, squad) = (Join(), SocialManager.Instance!.Squad.Current!.Id);
        lin.SendPartyData(squad, PartyMessage.OpcodeSetReadyStatus, PartyBody.Write(new { userID = lin.Session!.UserId, ready = true }));
        Frame(8);
        Until(static () => UIManager.Instance is { IsNotifying: false }, "An end of the news");
        Backend.Restart();
        ((FakeClient)SocialManager.Instance.Client).JoinParty(squad, again: true);
        // After the restart, the squad consists of those who have come back, so the count falls to
        // 1. Only from then on does Lin's return look like that of a newcomer, which is the case
        // to be tested.
        Until(static () => SocialManager.Instance!.Squad.Members.Count == 1, "The player's return");
        if (isBackSoon) lin.JoinParty(squad, again: true);
        // With Lin back, not even "Player Lin joined the squad" may be heard. Without her, the
        // loss must still be told, so the silence can't come from dropping all news after a
        // restart.
        Assert.Equal(told, HearOfLin());
    }

    [Theory]
    [InlineData("has left the squad", true)]
    [InlineData("comes back into the squad", false)]
    [InlineData("comes back and leaves again", false)]
    [InlineData("was lost in a raid, and may yet come back", false)]
    public void A_friend_who_comes_online_is_told_of_unless_he_comes_back_into_the_squad(string friend, bool told)
    {
        var (lin, squad) = (Join(), SocialManager.Instance!.Squad.Current!.Id);
        // The words of each case also steer the test: "was lost" sets the status, "comes back"
        // lets Lin join again, and "leaves again" takes her out once more. Whoever rewords a case
        // changes its steps.
        lin.SetStatus($"{(int)(friend.StartsWith("was lost") ? SocialManager.PlayerStatusCode.InRaid : SocialManager.PlayerStatusCode.Online)}");
        Frame(8);
        lin.LeaveParty(squad);
        Frame(8);
        // The notice is raised by hand, since Lin has only left the squad and her connection never
        // broke. It isn't told at once: her joining afterwards can still make it void, and leaving
        // again doesn't revive it.
        SocialManager.Notices.OnFriendOnline.Raise(new(new(lin.Session!.UserId, "lin", "Lin", true), 0));
        if (friend.StartsWith("comes back")) lin.JoinParty(squad);
        Frame(8);
        if (friend.EndsWith("leaves again")) lin.LeaveParty(squad);
        var isTold = false;
        for (var frame = 0; frame < 64 * 12; frame++)
        {
            Frame();
            isTold |= Words().Contains("Lin is now online");
        }
        // In the raid case Lin doesn't return within the test, but she may, and so the news stays
        // away there, too.
        Assert.Equal(told, isTold);
    }

    [Fact]
    public void Nobody_is_offered_to_invite_a_friend_into_a_full_squad()
    {
        Join();
        // Lin's joining is enough to fill the squad. Mara needs no friendship here, because the
        // notice itself names her as a friend who is online.
        SocialManager.Notices.OnFriendOnline.Raise(new(new(Backend.Enter("Mara").Session!.UserId, "MARA", "Mara", true), 0));
        Until(static () => Words().Contains("Mara is now online"), "The news");
        Assert.Contains("Your squad is full.", Words());
    }

    [Fact]
    public void Who_asks_for_friendship_again_and_again_is_told_of_once()
    {
        StartAtHome();
        Until(static () => IsShown, "The squad");
        var (mara, popups) = (Backend.Enter("Mara"), 0);
        UIManager.OnNotificationPopup.Subscribe(this, Count);
        // Here the player is named by username in the second list; elsewhere, ids go into the
        // first. The request is real, and the loop then repeats its notice five times.
        mara.AddFriends([], [SocialManager.Instance!.Account.User.Username]);
        for (var times = 0; times < 5; times++)
        {
            SocialManager.Notices.OnFriendRequestReceived.Raise(mara.Session!.UserId);
            Frame(8);
        }
        // Banners follow one another, so the count is final only when none is left.
        Until(static () => !UIManager.Instance!.IsNotifying, "The end of all banners");
        UIManager.OnNotificationPopup.Unsubscribe(Count);
        Assert.Equal(1, popups);

        // A named local function, because Unsubscribe must be given the same handler that was
        // subscribed; a second lambda would be a different one.
        void Count() => popups++;
    }

    [Fact]
    public void Whoever_loses_his_line_again_says_no_farewell_either()
    {
        var lin = Join();
        lin.SetStatus($"{(int)SocialManager.PlayerStatusCode.InRaid}");
        for (var times = 0; times < 2; times++)
        {
            Frame(8);
            // The squad is read anew in each round, since the player moves into Lin's new squad at
            // the end of the first one. Her status was sent only once and must still count in the
            // second round.
            lin.LeaveParty(SocialManager.Instance!.Squad.Current!.Id);
            Until(() => Words().Contains("Lin is offline"), "The news");
            // The banner has to disappear, or the second round would find the first round's news
            // and pass without any of its own.
            Until(() => !Words().Contains("Lin is offline"), "Its end");
            var hers = OpenSquad(lin);
            MainThread.Post(() => MainThread.Forget(SocialManager.Instance!.Squad.JoinSquad(hers.Id), "Joining"));
            Until(static () => SocialManager.Instance!.Squad.Members.Count > 1, "The squad");
        }
    }

    [Fact]
    public void A_guest_reads_who_has_called_his_search_off()
    {
        var (lin, squad) = (Join(), SocialManager.Instance!.Squad.Current!.Id);
        Until(static () => UIManager.Instance is { IsNotifying: false, IsLoading: false }, "An end of the news");

        // No search is running, so the message that it is cancelled isn't shown.
        lin.SendPartyData(squad, PartyMessage.OpcodeSentMatchmakingCancel, PartyBody.Write(new { automatic = false }));
        Frame(30);
        Assert.DoesNotContain("Search canceled", Words());

        // Now the player is ready and a search is announced, so the same cancellation as above has
        // something to end, and names Lin as the one who ended it.
        SocialManager.Instance.Matchmaking.SetReadyStatus(true);
        Frame(8);
        lin.SendPartyData(squad, PartyMessage.OpcodeSentMatchmakingSearch, PartyBody.Write(new { playID = GameManager.Instance!.PlayData.RaidId, region = "eu" }));
        Frame(30);
        lin.SendPartyData(squad, PartyMessage.OpcodeSentMatchmakingCancel, PartyBody.Write(new { automatic = false }));
        Until(static () => Words().Contains("Search canceled"), "The news");
        Assert.Contains("Lin has called the search off", Words());
    }

    /// <summary>The leader calls a search off, and the page of the next search closes this news. The news must not come back when the next search is over,
    /// too.</summary>
    [Fact]
    public void Who_is_called_off_twice_reads_only_the_last_reason()
    {
        var (lin, squad) = (Join(), SocialManager.Instance!.Squad.Current!.Id);
        Until(static () => UIManager.Instance is { IsNotifying: false, IsLoading: false }, "An end of the news");
        Search();
        lin.SendPartyData(squad, PartyMessage.OpcodeSentMatchmakingCancel, PartyBody.Write(new { automatic = false }));
        Until(static () => Words().Contains("Lin has called the search off"), "The first news");
        // The page of this second search closes the news about Lin. The player then leaves by
        // himself, so "You left the queue" is the only reason still true.
        Search();
        MainThread.Post(static () => MainThread.Forget(SocialManager.Instance!.Matchmaking.CancelMatchmaking(false), "Leaving"));
        HashSet<string> heard = [];
        // The condition also collects: each time it is asked, it adds the words on the screen. It
        // holds only when the last news was heard and no banner is left, so an old reason that
        // came back behind it would be noticed.
        Until(() =>
        {
            heard.UnionWith(Words());
            return heard.Contains("You left the queue") && UIManager.Instance is { IsNotifying: false };
        }, "The last news");
        Assert.DoesNotContain("Lin has called the search off", heard);

        // Readiness comes first and gets its frames before Lin announces the search; the 30 frames
        // after that let the page of the search appear.
        void Search()
        {
            SocialManager.Instance!.Matchmaking.SetReadyStatus(true);
            Frame(8);
            lin.SendPartyData(squad, PartyMessage.OpcodeSentMatchmakingSearch, PartyBody.Write(new { playID = GameManager.Instance!.PlayData.RaidId, region = "eu" }));
            Frame(30);
        }
    }

    /// <summary>A mate who has lost the raid, or never got there, can't come back to it.</summary>
    [Theory]
    [InlineData(false, "This raid goes on without them.", "This raid goes on without them.")]
    [InlineData(true, "Who has only lost the line soon comes back.", "You are one squad again.")]
    public void In_a_raid_nobody_is_promised_a_mate_who_isnt_in_it(bool hasCharacter, string gone, string back)
    {
        StartRaid();
        var (lin, squad) = (Backend.Enter("Lin"), SocialManager.Instance!.Squad.Current!.Id);
        lin.JoinParty(squad);
        Until(static () => SocialManager.Instance!.Squad.Members.Count > 1, "The squad");
        // Puts Lin's user id on a character of the raid, which makes her a mate who can come back
        // to it. It must be there before the line breaks, because the text of the first news
        // already depends on it.
        if (hasCharacter) Q.FV.Ref<PlayerLink>(Q.Me).UserId = lin.Session!.UserId;
        lin.Dispose();
        Until(static () => Words().Contains("Lin is offline"), "The news");
        Assert.Contains(gone, Words());
        lin.Reconnect();
        lin.JoinParty(squad);
        Until(static () => Words().Contains("Lin is online again"), "The news");
        Assert.Contains(back, Words());
    }

    /// <summary>News of a mate who is back waits until a page closes, and says that the raid goes on without him. By then the player is at home, where this
    /// isn't true any more.</summary>
    [Fact]
    public void At_home_nobody_reads_that_the_raid_goes_on_without_his_mate()
    {
        StartRaid();
        var (lin, squad) = (Backend.Enter("Lin"), SocialManager.Instance!.Squad.Current!.Id);
        lin.JoinParty(squad);
        Until(static () => SocialManager.Instance!.Squad.Members.Count > 1, "The squad");
        lin.Dispose();
        Until(static () => Words().Contains("Lin is offline"), "The news");
        Until(static () => !UIManager.Instance!.IsNotifying, "Its end");
        UIManager.Instance!.GetScreen<MatchIntroScreen>()!.Show();
        lin.Reconnect();
        lin.JoinParty(squad);
        // Makes sure that the news is waiting before the raid is left. Otherwise, the test would
        // pass even if there had never been any.
        Until(static () => UIManager.Instance!.HasNotification("Lin is online again"), "News that waits");
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The headquarters");
        // The waiting news must be dropped on the way home, and not merely be delayed until the
        // page is gone.
        Assert.DoesNotContain("online again", HearOfLin());
    }

    /// <summary>All news of Lin in the next seconds.</summary>
    private string HearOfLin()
    {
        // Collects different texts over 576 frames, so a banner that stays for many frames counts
        // once, and "" means that nothing was said. Only texts that begin with "Lin is" or "Player
        // Lin" are heard; "Lin leads the squad now" would be missed. A banner already on the
        // screen counts, so callers let old news end first.
        var heard = new HashSet<string>();
        for (var frame = 0; frame < 64 * 9; frame++)
        {
            Frame();
            heard.UnionWith(Words().Where(static text => text.StartsWith("Lin is") || text.StartsWith("Player Lin")));
        }
        return string.Join(", ", heard);
    }
}
