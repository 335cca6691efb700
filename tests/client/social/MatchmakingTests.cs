using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client.Tests;

public sealed class MatchmakingTests : SocialTest
{
    private readonly List<string> _heard = [];

    public MatchmakingTests()
    {
        Ann.Choice.SelectRaid("apo");
        Ann.Notices.OnMatchmakerStarted.Subscribe(this, () => _heard.Add("Ann searches"));
        Ann.Notices.OnMatchmakerFound.Subscribe(this, matched => _heard.Add(matched == null ? "Ann starts" : "Ann is matched"));
        Ann.Notices.OnMatchmakerRemoved.Subscribe(this, () => _heard.Add("Ann stops"));
        Bob.Notices.OnMatchmakerRemoved.Subscribe(this, () => _heard.Add("Bob stops"));
    }

    private string[] Started => [.. GameOf(Ann).Started, .. GameOf(Bob).Started];

    private string Chosen => $"{Ann.Game.Raids.CurrentPlayData?.RaidId} {Bob.Game.Raids.CurrentPlayData?.RaidId}";

    private static Task Choose(SocialPlayer player, string raid)
    {
        player.Choice.SelectRaid(raid);
        return Task.CompletedTask;
    }

    /// <summary>Lets this request fail with an error code. 0: the server doesn't answer.</summary>
    private void Fail(string request, int code) =>
        Backend.Failures[request] = code > 0 ? new BackendException(code, "That didn't work.") : new BackendUnreachableException("The server doesn't answer.");

    [Fact]
    public void Alone_a_player_starts_at_once_and_without_a_relay()
    {
        Ready(Ann);
        Assert.Equal([$"apo Local {Ann.Id} eu 1"], Started);
        Assert.Equal((false, true), (Ann.Matchmaking.IsReady, Ann.Matchmaking.IsInMatchOrFakeMatch));
    }

    [Fact]
    public void Who_has_left_his_squad_can_play_alone_at_once()
    {
        Meet();
        Do(() => Bob.Squad.LeaveSquad());
        Ready(Bob);
        Assert.Equal((null, 1), (Dialog, GameOf(Bob).Started.Count));
    }

    /// <summary>The server takes so long that the player has left the squad when his message arrives there. His next squad must hear him again.</summary>
    [Fact]
    public void Who_leaves_his_squad_while_he_says_that_he_is_not_ready_is_heard_in_the_next()
    {
        Meet();
        Ready(Bob);
        var silence = new TaskCompletionSource();
        Backend.Silence = silence.Task;
        Ready(Bob, false);
        Backend.Silence = Task.CompletedTask;
        Do(() => Bob.Squad.LeaveSquad());
        silence.SetResult();
        Frame(8);

        Meet();
        Ready(Bob);
        Assert.True(Ann.Squad.GetSquadMember(Bob.Id)!.IsReady);
        Ready(Bob, false);
        Assert.Equal((false, false), (Ann.Squad.GetSquadMember(Bob.Id)!.IsReady, Bob.Squad.GetSquadMember(Bob.Id)!.IsReady));
    }

    /// <summary><c>request</c>: what the server doesn't answer. This is the message to the squad that the player is ready, or the search for a match.</summary>
    [Theory]
    [InlineData("SendPartyData")]
    [InlineData("Search")]
    public void Who_presses_play_while_the_server_is_silent_is_told_and_may_press_again(string request)
    {
        Backend.Failures[request] = new BackendUnreachableException("The server doesn't answer.");
        Ready(Ann);
        Assert.Equal("The server doesn't answer.", Assert.Single(Scenes.FindAll<NotificationTextUI>()).Node.InChildren<Engine.Text>()!.Value);
        Assert.False(Ann.Matchmaking.IsReady);

        Backend.Failures.Clear();
        Ready(Ann);
        Assert.Equal([$"apo Local {Ann.Id} eu 1"], Started);
    }

    /// <summary>The player leaves his squad while the server is silent. Afterwards he must be in a squad of his own: with the old one or none, "Play" would do
    /// nothing.</summary>
    [Theory]
    [InlineData("SendPartyData")]
    [InlineData("LeaveParty")]
    [InlineData("CreateParty")]
    public void Who_leaves_his_squad_while_the_server_is_silent_is_told_and_can_play_alone_afterwards(string request)
    {
        Meet();
        Fail(request, 0);
        Do(() => Ann.Squad.LeaveSquad());
        Assert.Equal("The server doesn't answer.", Assert.Single(Scenes.FindAll<NotificationTextUI>()).Node.InChildren<Engine.Text>()!.Value);

        Backend.Failures.Clear();
        if (request != "CreateParty") Do(() => Ann.Squad.LeaveSquad());
        Ready(Ann);
        Assert.Equal([$"apo Local {Ann.Id} eu 1"], Started);
    }

    [Fact]
    public void Whose_readiness_the_server_refuses_reads_why_and_may_press_again()
    {
        Backend.Failures["SendPartyData"] = new BackendException(429, "Too many messages.");
        Ready(Ann);
        Assert.Contains("Too many messages.", Dialog);
        Assert.False(Ann.Matchmaking.IsReady);
    }

    /// <summary>A server takes a limited number of messages, and makes players wait who send more.</summary>
    [Fact]
    public void What_is_said_a_thousand_times_before_the_server_answers_goes_out_once()
    {
        Meet();
        var (silence, words) = (new TaskCompletionSource(), 0);
        Backend.Silence = silence.Task;
        Bob.Socket.PartyData += _ => words++;
        for (var i = 0; i < 1000; i++) MainThread.Post(() => Ann.Matchmaking.SetReadyStatus(false));
        Frame(8);
        silence.SetResult();
        Pass(3);
        Assert.InRange(words, 1, 2);
    }

    [Fact]
    public void Who_has_not_asked_for_it_reads_nothing_of_a_refusal()
    {
        Backend.Failures["SetStatus"] = new BackendException(429, "You do this too often. Wait a moment.");
        Do(() => Ann.TrySetStatus(PlayerStatusCode.InRaid));
        Assert.Null(Dialog);
    }

    [Theory]
    [InlineData("apo")]
    [InlineData("rome")]    // the player looks at another raid
    public void Who_takes_his_play_back_before_the_server_has_heard_it_stays_at_home(string raid)
    {
        var silence = new TaskCompletionSource();
        Backend.Silence = silence.Task;
        Ready(Ann);
        if (raid == "apo") Ready(Ann, false);
        else Do(() => Choose(Ann, raid));
        silence.SetResult();
        Frame(8);
        Assert.Empty(Started);
    }

    [Fact]
    public void A_raid_for_one_starts_without_a_search()
    {
        Backend.IsCrowded = true;
        Ann.Choice.SelectRaid("desert_FTUE");
        Ready(Ann);
        Assert.Equal([$"desert_FTUE Local {Ann.Id} eu 1"], Started);
        Assert.Equal((false, null), (Ann.Matchmaking.IsReady, Dialog));
    }

    [Fact]
    public void A_squad_starts_together_when_the_last_one_is_ready()
    {
        Meet();
        Ready(Bob);
        Assert.Empty(Started);
        Ready(Ann);
        Assert.Equal([$"apo Networked {Ann.Id} eu 2", $"apo Networked {Ann.Id} eu 2"], Started);
        Assert.Equal((false, false), (Ann.Matchmaking.IsReady, Bob.Matchmaking.IsReady));
    }

    [Theory]
    [InlineData("offline")]
    [InlineData("in a raid")]
    [InlineData("the leader is in a raid")]
    [InlineData("no weapon")]
    public void Nothing_starts_for_who_cannot_come(string why)
    {
        Meet();
        if (why == "offline") Do(() => Bob.TrySetStatus(PlayerStatusCode.Offline));
        if (why == "in a raid") Do(() => Bob.TrySetStatus(PlayerStatusCode.InRaid));
        GameOf(Ann).IsAtHome = why != "the leader is in a raid";
        if (why == "no weapon")
        {
            GameOf(Bob).Loadout.WeaponId = "";
            Do(Bob.Squad.UpdateLoadout);
        }
        Ready(Ann);
        Ready(Bob);
        Assert.Empty(Started);
        Assert.Equal(why == "no weapon", Dialog?.Contains("Equip a weapon first") == true);
    }

    /// <summary>The squad must start even if both players are ready before the server says that Bob is back from his last raid.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_squad_whose_members_are_all_ready_starts_when_the_last_one_is_online(bool isLeaderFirst)
    {
        Meet();
        Do(() => Bob.TrySetStatus(PlayerStatusCode.InRaid));
        Ready(isLeaderFirst ? Ann : Bob);
        Ready(isLeaderFirst ? Bob : Ann);
        Assert.Empty(Started);
        Do(() => Bob.TrySetStatus(PlayerStatusCode.Online));
        Assert.Equal([$"apo Networked {Ann.Id} eu 2", $"apo Networked {Ann.Id} eu 2"], Started);
    }

    /// <summary>A guest who has searched before can tell the squad that his search is over: the server lets him. The leader must stay ready all the
    /// same.</summary>
    [Theory]
    [InlineData("true")]
    [InlineData("false")]
    public void A_leader_follows_no_guest_who_has_led_before(string automatic)
    {
        Meet();
        var squad = Ann.Squad.Current!.Id;
        Do(() => Bob.Socket.Search(squad, "", 2, 2, new Dictionary<string, string>()));
        Ready(Ann);
        Do(() => Bob.Socket.SendPartyData(squad, PartyMessage.OpcodeSentMatchmakingCancel, $$"""{"automatic":{{automatic}}}"""));
        Assert.True(Ann.Matchmaking.IsReady);
        Ready(Bob);
        Assert.Equal(2, Started.Length);
    }

    [Fact]
    public void A_squad_that_the_server_has_forgotten_while_it_searched_begins_nothing_without_its_new_leader()
    {
        Backend.IsCrowded = true;
        Meet();
        Ready(Bob);
        Ready(Ann);
        Assert.True(Ann.Matchmaking.IsInMatchmaking && Bob.Matchmaking.IsInMatchmaking);

        // Both players' connections are restored, Bob's first.
        var squad = Ann.Squad.Current!.Id;
        foreach (var player in (SocialPlayer[])[Ann, Bob]) player.Socket.LeaveParty(squad);
        foreach (var player in (SocialPlayer[])[Bob, Ann]) player.Socket.JoinParty(squad, again: true);
        Pass(6);
        Assert.Empty(Started);
        Assert.False(Ann.Matchmaking.IsInMatchmaking || Bob.Matchmaking.IsInMatchmaking);

        Backend.IsCrowded = false;
        Ready(Ann);
        Ready(Bob);
        Assert.Equal([$"apo Networked {Bob.Id} eu 2", $"apo Networked {Bob.Id} eu 2"], Started);
    }

    [Fact]
    public void With_others_online_the_squad_waits_five_seconds_for_them()
    {
        Backend.IsCrowded = true;
        Meet();
        Ready(Bob);
        Ready(Ann);
        Pass(4);
        Assert.Equal((0, true, true), (Started.Length, Ann.Matchmaking.IsInMatchmaking, Bob.Matchmaking.IsInMatchmaking));

        // No second search begins.
        Ready(Bob);
        Assert.Equal(["Ann searches"], _heard);
        Pass(2);
        Assert.Equal(["Ann searches", "Ann starts"], _heard);
        Assert.Equal([$"apo Networked {Ann.Id} eu 2", $"apo Networked {Ann.Id} eu 2"], Started);
        Assert.InRange(Ann.Matchmaking.Duration.TotalSeconds, 5, 6);
        Assert.Equal(Ann.Matchmaking.Duration.TotalSeconds, Bob.Matchmaking.Duration.TotalSeconds, .01);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_joins_a_leader_who_sets_out_is_asked_before(bool soloPlay)
    {
        List<string> why = [];
        Ann.Notices.OnSearchCalledOff.Subscribe(this, why.Add);
        Backend.IsCrowded = true;
        Ann.Game.Raids.SoloPlay = soloPlay;
        Ready(Ann);
        Assert.Equal((!soloPlay, soloPlay), (Ann.Matchmaking.IsInMatchmaking, Ann.Matchmaking.IsInMatchOrFakeMatch));
        Meet();
        Pass(6);
        Assert.Equal((0, false), (Started.Length, Ann.Matchmaking.IsInMatchmaking));
        Assert.Equal(["Bob_ is in your squad now"], why);

        Ready(Bob);
        Ready(Ann);
        Pass(6);
        Assert.Equal([$"apo Networked {Ann.Id} eu 2", $"apo Networked {Ann.Id} eu 2"], Started);
    }

    [Fact]
    public void Nobody_searches_before_his_region_is_known()
    {
        Backend.IsCrowded = true;
        GameOf(Ann).Region = "";
        Ready(Ann);
        Assert.False(Ann.Matchmaking.IsInMatchmaking);
        GameOf(Ann).Region = "eu";
        Frame(3);
        Assert.True(Ann.Matchmaking.IsInMatchmaking);
    }

    [Fact]
    public void Who_is_matched_meets_in_the_leaders_region()
    {
        Backend.IsCrowded = true;
        GameOf(Bob).Region = "us";
        Meet();
        Ready(Bob);
        Ready(Ann);
        FakeClient.Match("match", "apo", (FakeClient)Ann.Client, (FakeClient)Bob.Client, Backend.Enter("Somebody"));
        Pass(6);
        Assert.Equal(["apo Networked match eu 3", "apo Networked match eu 3"], Started);
        Assert.Equal(["Ann searches", "Ann is matched"], _heard);
    }

    [Fact]
    public void A_match_that_comes_while_the_search_is_given_up_counts_once()
    {
        Backend.IsCrowded = true;
        Ready(Ann);
        Backend.Failures["CancelSearch"] = new BackendException(404, "It has ended already.");
        FakeClient.Match("match", "apo", (FakeClient)Ann.Client, Backend.Enter("Somebody"));
        Do(() => Ann.Matchmaking.CancelMatchmaking(auto: true));
        Pass(6);
        Assert.Equal(["apo Networked match eu 2"], Started);
    }

    [Fact]
    public void Who_calls_his_search_off_as_it_ends_by_itself_is_on_his_way()
    {
        Backend.IsCrowded = true;
        Ready(Ann);
        var silence = new TaskCompletionSource();
        Backend.Silence = silence.Task;
        Pass(6);
        Do(() => Ann.Matchmaking.CancelMatchmaking(auto: false));
        silence.SetResult();
        Frame(8);
        Assert.Equal(["Ann searches", "Ann starts"], _heard);
        Assert.Equal([$"apo Local {Ann.Id} eu 1"], Started);
    }

    [Fact]
    public void The_leader_can_call_the_search_off_and_begin_another_one()
    {
        Backend.IsCrowded = true;
        Meet();
        Ready(Bob);
        Ready(Ann);
        Do(() => Ann.Matchmaking.CancelMatchmaking(auto: false));
        Pass(6);
        Assert.Equal(["Ann searches", "Ann stops", "Bob stops"], _heard);
        Assert.Empty(Started);
        Ready(Bob);
        Ready(Ann);
        Pass(6);
        Assert.Equal(2, Started.Length);
    }

    /// <summary>The server misses that Ann, who leads, has cancelled the search. Bob must still learn it: otherwise, he would read "Waiting for Ann_..." until
    /// he gives up.</summary>
    [Theory]
    [InlineData("CancelSearch", 500)]
    [InlineData("CancelSearch", 0)]
    [InlineData("SendPartyData", 500)]
    [InlineData("SendPartyData", 0)]
    public void Nobody_waits_for_a_leader_whose_cancel_the_server_has_missed(string request, int code)
    {
        Backend.IsCrowded = true;
        Meet();
        Ready(Bob);
        Ready(Ann);
        Fail(request, code);
        Do(() => Ann.Matchmaking.CancelMatchmaking(auto: false));
        Assert.False(Ann.Matchmaking.IsInMatchmaking);
        Backend.Failures.Clear();
        Pass(2);
        Assert.Equal((false, false, 0), (Bob.Matchmaking.CanStay, Bob.Matchmaking.IsReady, Started.Length));
    }

    /// <summary>Ann sets out, but her message to the squad is lost. Bob must learn it when the server answers again: otherwise, Ann would play while he
    /// waits.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]    // the leader is at home again by then
    public void A_mate_follows_his_leader_as_soon_as_the_server_tells_him_where_she_is(bool isLeaderHome)
    {
        Backend.IsCrowded = true;
        Meet();
        Ready(Bob);
        Ready(Ann);
        Ann.Notices.OnMatchmakerFound.Subscribe(this, _ => Fail("SendPartyData", 500));
        Pass(6);
        Assert.Equal((1, true), (Started.Length, Bob.Matchmaking.CanStay));

        Backend.Failures.Clear();
        if (isLeaderHome)
        {
            GameOf(Ann).IsAtHome = true;
            Do(Ann.Matchmaking.ComeHome);
        }
        Pass(2);
        Assert.Equal((isLeaderHome ? 0 : 1, false), (GameOf(Bob).Started.Count, Bob.Matchmaking.CanStay));
    }

    [Fact]
    public void A_mate_sees_that_his_leader_has_not_set_out_when_no_server_answers_her()
    {
        Meet();
        Ready(Bob);
        Fail("Search", 0);
        Ready(Ann);
        Assert.False(Bob.Squad.GetSquadMember(Ann.Id)!.IsReady);
    }

    /// <summary>Ann's message that she is ready arrives only after she has given it up. Bob must not read "Ready" beside her name for good.</summary>
    [Fact]
    public void A_mate_sees_that_his_leader_isnt_ready_when_her_word_arrives_after_she_has_given_it_up()
    {
        Meet();
        Fail("SendPartyData", 0);
        Ready(Ann);
        Backend.Failures.Clear();
        Do(() => Ann.Socket.SendPartyData(Ann.Squad.Current!.Id, PartyMessage.OpcodeSetReadyStatus, $$"""{"userID":"{{Ann.Id}}","ready":true}"""));
        Assert.True(Bob.Squad.GetSquadMember(Ann.Id)!.IsCalling);
        Pass(2);
        Assert.Equal((false, false), (Ann.Matchmaking.IsReady, Bob.Squad.GetSquadMember(Ann.Id)!.IsCalling));
    }

    [Fact]
    public void Alone_by_choice_the_squad_starts_after_its_intro()
    {
        Meet();
        Ann.Game.Raids.SoloPlay = true;
        Do(() =>
        {
            Ann.Choice.SelectRaid("rome");
            return Task.CompletedTask;
        });
        Assert.True(Bob.Game.Raids.SoloPlay);
        Ready(Bob);
        Ready(Ann);
        Pass(4);
        Assert.Empty(Started);
        Pass(2);
        Assert.Equal([$"rome Networked {Ann.Id} eu 2", $"rome Networked {Ann.Id} eu 2"], Started);
    }

    /// <summary>Bob has missed the message that Ann wants a raid without bots. He learns it at the start: otherwise, their machines would run different
    /// raids.</summary>
    [Fact]
    public void A_mate_to_whom_nobody_said_that_there_are_no_bots_hears_it_at_the_start()
    {
        Meet();
        Ann.Game.Raids.SoloPlay = true;
        Ready(Bob);
        Ready(Ann);
        Pass(6);
        Assert.Equal((2, true), (Started.Length, Bob.Game.Raids.SoloPlay));
    }

    [Theory]
    [InlineData(true, true)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    [InlineData(false, false)]
    public void Whether_there_are_opponents_is_the_leaders_wish_only_while_he_leads(bool wantsNone, bool isLeaderGone)
    {
        Bob.Game.Raids.SoloPlay = !wantsNone;
        Meet();
        Ann.Game.Raids.SoloPlay = wantsNone;
        Do(() => Choose(Ann, "apo"));
        Assert.Equal(wantsNone, Bob.Game.Raids.SoloPlay);
        Do(() => (isLeaderGone ? Ann : Bob).Squad.LeaveSquad());
        Assert.Equal((wantsNone, !wantsNone), (Ann.Game.Raids.SoloPlay, Bob.Game.Raids.SoloPlay));
    }

    /// <summary>Bob is a guest and can't choose the squad's raid. His lessons may try to do so, too.</summary>
    [Fact]
    public void Only_the_leader_chooses_where_the_squad_goes()
    {
        Meet();
        Do(() => Choose(Bob, "rome"));
        Assert.Equal("apo apo", Chosen);
        Do(() => Choose(Ann, "rome"));
        Assert.Equal("rome rome", Chosen);
    }

    /// <summary>Ann chooses the next raid while Bob is still in the last one. His game takes her choice over only at home: otherwise, his keycard would open
    /// the wrong map.</summary>
    [Fact]
    public void Who_is_still_in_a_raid_hears_at_home_where_the_leader_goes_next()
    {
        Meet();
        GameOf(Bob).IsAtHome = false;
        Do(() => Choose(Ann, "rome"));
        Assert.Equal("rome apo", Chosen);
        GameOf(Bob).IsAtHome = true;
        Do(Bob.Matchmaking.ComeHome);
        Assert.Equal("rome rome", Chosen);

        // If Bob leads by then, he keeps his own choice.
        GameOf(Bob).IsAtHome = false;
        Do(() => Choose(Ann, "apo"));
        Do(() => Ann.Squad.LeaveSquad());
        GameOf(Bob).IsAtHome = true;
        Do(Bob.Matchmaking.ComeHome);
        Assert.Equal("apo rome", Chosen);
    }

    /// <summary>Ann chooses another raid while Bob is on his way into the first one. His game takes her choice over only when he is back from that raid:
    /// otherwise, it would run another raid than the one for which he was ready.</summary>
    [Fact]
    public void Who_is_on_his_way_hears_at_home_where_the_leader_goes_next()
    {
        Meet();
        Ready(Bob);
        Ready(Ann);
        GameOf(Bob).IsAtHome = true;    // the relay hasn't let Bob in yet
        Do(() => Choose(Ann, "rome"));
        Do(() => Ann.Socket.SendPartyData(Ann.Squad.Current!.Id, PartyMessage.OpcodeForceMatchmakingStart, $$"""{"MatchID":"{{Ann.Id}}","playID":"rome"}"""));
        Assert.Equal(("rome apo", 1), (Chosen, GameOf(Bob).Started.Count));
        Do(Bob.Matchmaking.ComeHome);
        Assert.Equal("rome rome", Chosen);
    }

    [Fact]
    public void Who_is_ready_for_one_place_is_asked_again_for_another()
    {
        Meet();
        Ready(Bob);
        Do(() => Choose(Ann, "apo"));
        Assert.True(Bob.Matchmaking.IsReady);
        Do(() => Choose(Ann, "rome"));
        Ready(Ann);
        Assert.Equal((false, 0), (Bob.Matchmaking.IsReady, Started.Length));
        Ready(Bob);
        Assert.Equal([$"rome Networked {Ann.Id} eu 2", $"rome Networked {Ann.Id} eu 2"], Started);
    }

    [Fact]
    public void Who_is_ready_for_a_raid_without_opponents_is_asked_again_for_one_with_them()
    {
        Meet();
        Ready(Bob);
        ChooseAlone(true);
        Frame(8);
        Assert.True(Bob.Matchmaking.IsReady);

        // Ann's game has to count Bob as not ready at once: she could press "Play" before his answer arrives.
        ChooseAlone(false);
        Assert.False(Ann.Squad.GetSquadMember(Bob.Id)!.IsReady);
        Frame(8);
        Assert.False(Bob.Matchmaking.IsReady);

        void ChooseAlone(bool soloPlay)
        {
            Ann.Game.Raids.SoloPlay = soloPlay;
            Ann.Choice.SelectRaid("apo");
        }
    }

    [Fact]
    public void At_home_again_nobody_is_ready_until_he_says_so()
    {
        Ready(Ann);
        GameOf(Ann).IsAtHome = true;
        Do(Ann.Matchmaking.ComeHome);
        Meet();
        Ready(Bob);
        Assert.Single(Started);
        Ready(Ann);
        Assert.Equal(3, Started.Length);
    }
}
