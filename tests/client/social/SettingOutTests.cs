using System.Text.Json;
using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client.Tests;

/// <summary>The way into a raid when something comes in between. A player who doesn't get there is at home, free to set out again.</summary>
public sealed class SettingOutTests : SocialTest
{
    private readonly HashSet<SocialPlayer> _covered = [];

    public SettingOutTests()
    {
        Backend.IsCrowded = true;
        Ann.Choice.SelectRaid("apo");
        Meet();
        foreach (var player in (SocialPlayer[])[Ann, Bob])
        {
            player.Notices.OnMatchmakerStarted.Subscribe(this, () => _covered.Add(player));
            player.Notices.OnMatchmakerRemoved.Subscribe(this, () => _covered.Remove(player));
        }
    }

    /// <summary>The leader's game may send anything, in any order.</summary>
    [Theory]
    [InlineData("ready, search, nobody, start", true)]
    [InlineData("ready, search, start", true)]               // the message that nobody was found got lost
    [InlineData("ready, start", true)]                       // without opponents by choice
    [InlineData("ready, search, match", true)]
    [InlineData("ready, match, search", true)]
    [InlineData("search, ready, nobody, start", true)]
    [InlineData("ready, search, not ready, ready, nobody, start", true)]
    [InlineData("search, start", false)]                     // a member who isn't ready doesn't follow
    [InlineData("search, nobody, start", false)]
    [InlineData("search, match", false)]
    [InlineData("nobody, start", false)]
    [InlineData("ready, not ready, search, start", false)]
    [InlineData("ready, search, not ready, nobody, start", false)]
    [InlineData("ready, search, not ready, match", false)]
    [InlineData("ready, search, stop, start", false)]
    [InlineData("ready, start elsewhere, start elsewhere", false)]    // Bob was ready for another map
    [InlineData("ready, search, nobody, start elsewhere", false)]
    [InlineData("ready, match elsewhere", false)]            // the leader has searched for that map, and Bob doesn't know it
    [InlineData("ready, search, match elsewhere", false)]
    [InlineData("ready, search, nobody, choose elsewhere, start elsewhere", false)]
    [InlineData("ready, search, nobody, choose elsewhere, match elsewhere", false)]
    [InlineData("squad only, ready, start squad only", true)]
    [InlineData("ready, squad only, start squad only", true)]
    [InlineData("squad only, ready, match", false)]          // Bob wanted no opponents
    [InlineData("squad only, ready, search, match", false)]
    [InlineData("squad only, ready, start", false)]
    [InlineData("squad only, ready, with opponents, match", false)]
    [InlineData("ready, search, nobody, not ready, start", false)]
    [InlineData("ready, start in another room", false)]      // there may be no rules in it
    [InlineData("ready, start after ages", true)]
    [InlineData("ready, search, silence, start", true)]      // the leader's game has hung
    [InlineData("ready, search, silence, match", true)]
    [InlineData("ready, search, nobody, silence, start", true)]
    [InlineData("ready, search, silence, lost line", false)]
    [InlineData("ready, search, silence, cancel, start", false)]
    [InlineData("ready, search, cancel, start", false)]
    [InlineData("ready, search, nobody, cancel, start", false)]
    [InlineData("ready, search, cancel, match", false)]
    [InlineData("ready, search, lost line", false)]
    [InlineData("ready, search, broken line, start", false)]
    [InlineData("ready, search, nobody, broken line", false)]
    public void A_member_comes_along_if_he_is_ready_for_it(string story, bool comes)
    {
        foreach (var word in story.Split(", ")) Happen(word);
        Assert.Equal((comes ? 1 : 0, comes), (GameOf(Bob).Started.Count, Bob.Matchmaking.IsInMatchOrFakeMatch));
        Assert.True(comes || !_covered.Contains(Bob));
        if (comes) return;

        // Bob can still set out by himself.
        Do(() => Bob.Squad.LeaveSquad());
        Ready(Bob);
        Pass(6);
        Assert.Single(GameOf(Bob).Started);
    }

    [Theory]
    [InlineData("ready, his broken line", true)]
    [InlineData("ready, search, his broken line", false, "Your line was lost")]
    public void Whose_line_breaks_in_a_search_reads_that_it_is_over(string story, bool isReady, params string[] told)
    {
        List<string> why = [];
        Bob.Notices.OnSearchCalledOff.Subscribe(this, why.Add);
        foreach (var word in story.Split(", ")) Happen(word);
        Assert.Equal(isReady, Bob.Matchmaking.IsReady);
        Assert.Equal(told, why);
    }

    /// <summary>Ann has set out when Bob drops out. Her search has to end at once: otherwise, players who are found in the next seconds would wait for Bob, and
    /// Ann would go with strangers.</summary>
    [Theory]
    [InlineData("cancels", false, "Bob_ isn't ready any more")]
    [InlineData("isn't ready", true, "Bob_ isn't ready any more")]
    [InlineData("loses his line", false, "Bob_'s line is lost")]
    [InlineData("loses his line", true, "Bob_'s line is lost")]
    [InlineData("leaves", false, null)]    // the message that Bob has left says so
    [InlineData("leaves", true, null)]
    public void A_leader_without_her_mate_stays_at_home_and_knows_why(string what, bool soloPlay, string? told)
    {
        List<string> why = [];
        Ann.Notices.OnSearchCalledOff.Subscribe(this, why.Add);
        Ann.Game.Raids.SoloPlay = soloPlay;
        Ready(Bob);
        Ready(Ann);
        Assert.True(Ann.Matchmaking.IsInMatchmaking || Ann.Matchmaking.IsInMatchOrFakeMatch);
        if (what == "cancels") Do(() => Bob.Matchmaking.CancelMatchmaking(auto: false));
        if (what == "isn't ready") Ready(Bob, false);
        if (what == "leaves") Do(() => Bob.Squad.LeaveSquad());
        if (what == "loses his line")
        {
            ((FakeClient)Bob.Client).Dispose();
            Frame(8);
        }
        Assert.False(Ann.Matchmaking.IsInMatchmaking || Ann.Matchmaking.IsInMatchOrFakeMatch || Ann.Matchmaking.IsReady);
        Pass(6);
        Assert.Equal(told == null ? [] : [told], why);
        if (what == "loses his line") Assert.Empty(GameOf(Ann).Started);
        else AssertFree();
    }

    /// <summary>Ann presses "Play" just as Bob takes back that he is ready, or joins her squad. She must not stay ready without knowing it: otherwise, Bob's next
    /// "Ready" would take her into a raid, whatever she is doing at home.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_presses_play_just_as_her_mate_isnt_ready_isnt_ready_either_and_reads_why(bool joins)
    {
        if (joins) Do(() => Bob.Squad.LeaveSquad());
        else Ready(Bob);
        var silence = new TaskCompletionSource();
        Backend.Silence = silence.Task;
        Ready(Ann);
        Backend.Silence = Task.CompletedTask;
        if (joins) Meet();
        else Ready(Bob, false);
        silence.SetResult();
        Frame(8);
        Assert.Equal((false, "Your squad isn't ready yet"), (Ann.Matchmaking.IsReady, Scenes.Find<NotificationTextUI>()?.Node.InChildren<Engine.Text>()!.Value));

        // Bob knows that Ann waits, and she sets out with her next press.
        Assert.True(Bob.Squad.GetSquadMember(Ann.Id) is { IsCalling: true, IsReady: false });
        Ready(Bob);
        Pass(2);
        Assert.Equal((false, false), (Ann.Matchmaking.IsInMatchmaking, Bob.Squad.GetSquadMember(Ann.Id)!.IsReady));
        AssertFree();
    }

    /// <summary>Bob was ready, and Ann cancels. If he hasn't heard of a search yet, he is asked again whether he is ready. If he already follows her search, he
    /// isn't asked.</summary>
    [Theory]
    [InlineData("ready, stop", 1)]
    [InlineData("ready, search, stop", 0)]
    [InlineData("ready, search, nobody", 0)]
    public void Who_isnt_ready_any_more_through_his_leader_is_asked_again(string story, int times)
    {
        var asked = 0;
        Bob.Notices.OnAskedAgain.Subscribe(this, () => asked++);
        foreach (var word in story.Split(", ")) Happen(word);
        Assert.Equal((false, times), (Bob.Matchmaking.IsReady, asked));
    }

    [Theory]
    [InlineData("search, stop", "Ann_ has called the search off")]
    [InlineData("search, lost line", "Ann_'s line is lost")]
    [InlineData("search, silence", null)]    // Bob may be matched at any moment
    [InlineData("search, cancel", "You left the queue")]
    [InlineData("search, nobody, start", null)]
    public void Who_follows_reads_why_he_stays_at_home(string story, string? told)
    {
        List<string> why = [];
        Bob.Notices.OnSearchCalledOff.Subscribe(this, why.Add);
        Ready(Bob);
        foreach (var word in story.Split(", ")) Happen(word);
        Assert.Equal(told == null ? [] : [told], why);
    }

    /// <summary>A raid without opponents begins only after some seconds. In this time the guest sees that it begins, and both he and the leader can call it
    /// off.</summary>
    [Theory]
    [InlineData(true, "Ann_ has called the search off")]
    [InlineData(false, "Bob_ isn't ready any more")]
    public void Before_a_raid_without_opponents_everybody_can_think_better_of_it(bool isLeader, string told)
    {
        List<string> why = [];
        (isLeader ? Bob : Ann).Notices.OnSearchCalledOff.Subscribe(this, why.Add);
        Ann.Game.Raids.SoloPlay = true;
        Ready(Bob);
        Ready(Ann);
        Assert.Equal((true, true, true), (_covered.Contains(Bob), Ann.Matchmaking.CanStay, Bob.Matchmaking.CanStay));
        Do(() => (isLeader ? Ann : Bob).Matchmaking.CancelMatchmaking(auto: false));
        Pass(6);
        Assert.Equal([told], why);
        AssertFree();
    }

    /// <summary>Ann chooses another raid just before her search begins. It is called off with a message: otherwise, a match for her last choice would come, and
    /// she would stay at home without knowing why.</summary>
    [Theory]
    [InlineData("rome", false)]
    [InlineData("apo", true)]
    public void Who_chooses_anew_before_he_searches_reads_that_he_doesnt(string raid, bool soloPlay)
    {
        List<string> why = [];
        Ann.Notices.OnSearchCalledOff.Subscribe(this, why.Add);
        Ready(Bob);
        GameOf(Ann).Region = "";
        Ready(Ann);
        Ann.Game.Raids.SoloPlay = soloPlay;
        Ann.Choice.SelectRaid(raid);
        GameOf(Ann).Region = "eu";
        Frame(8);
        FakeClient.Match("match", "apo", (FakeClient)Ann.Client, Backend.Enter("Somebody"));
        Pass(6);
        Assert.Equal(["You have chosen another raid"], why);
        AssertFree();
    }

    [Theory]
    [InlineData("the leader leaves")]
    [InlineData("the leader's line breaks")]
    [InlineData("the mate leaves")]
    [InlineData("the mate comes back")]
    public void What_happens_before_the_server_begins_to_search_counts(string what)
    {
        if (what == "the mate comes back") Do(() => Bob.Squad.LeaveSquad());
        Ready(Bob, Bob.Squad.Members.Count > 1);
        GameOf(Ann).Region = "";
        Ready(Ann);

        // The server is silent only while Ann's game asks it to search.
        var silence = new TaskCompletionSource();
        GameOf(Ann).Region = "eu";
        Backend.Silence = silence.Task;
        Frame(4);
        Backend.Silence = Task.CompletedTask;
        if (what == "the leader leaves") Do(() => Ann.Squad.LeaveSquad());
        if (what == "the leader's line breaks") Do(() => Ann.Socket.JoinParty(Ann.Squad.Current!.Id, again: true));
        if (what == "the mate leaves") Do(() => Bob.Squad.LeaveSquad());
        if (what == "the mate comes back") Meet();
        silence.SetResult();
        Pass(6);
        AssertFree();
    }

    /// <summary>Ann's game has already set out when Bob calls the raid off. Unless it is told, it would wait for him there.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]    // nobody was found, and the squad begins alone
    public void Who_calls_it_off_in_the_last_moment_says_that_he_stays_at_home(bool isMatch)
    {
        Ready(Bob);
        Ready(Ann);
        var silence = new TaskCompletionSource();
        if (!isMatch)
        {
            Backend.Silence = silence.Task;
            Pass(6);
        }
        MainThread.Post(() => MainThread.Forget(Bob.Matchmaking.CancelMatchmaking(auto: false), "Calling it off"));
        if (isMatch) FakeClient.Match("match", "apo", (FakeClient)Ann.Client, (FakeClient)Bob.Client, Backend.Enter("Somebody"));
        silence.SetResult();
        Pass(6);
        Assert.Equal((1, 0), (GameOf(Ann).Started.Count, GameOf(Bob).Started.Count));
        Assert.True(Ann.Squad.GetSquadMember(Bob.Id)!.StaysHome);
    }

    /// <summary>Ann's game sends the same message again and again. Bob's game must answer only a few times: the server takes a limited number of messages from
    /// him, and he needs them himself.</summary>
    [Theory]
    [InlineData("start")]
    [InlineData("call the raid off")]
    public void However_often_a_leader_says_something_her_guest_seldom_answers(string word)
    {
        var answers = 0;
        Ann.Socket.PartyData += _ => answers++;
        for (var i = 0; i < 50; i++) Happen(word);
        Assert.InRange(answers, 0, 10);
    }

    [Fact]
    public void Who_comes_too_late_for_a_match_can_search_again()
    {
        Ready(Bob);
        Ready(Ann);
        Backend.Failures["JoinMatch"] = new BackendException(404, "This match has begun without you.");
        FakeClient.Match("match", "apo", (FakeClient)Ann.Client, (FakeClient)Bob.Client, Backend.Enter("Somebody"));
        Pass(6);
        AssertFree();
    }

    /// <summary>A match in a private room is refused, since other players choose the raid there. The squad has searched for opponents in its own raid, and
    /// could lose its kits in another one.</summary>
    [Fact]
    public void No_match_is_in_a_room_where_others_choose_the_raid()
    {
        Ready(Bob);
        Ready(Ann);
        FakeClient.Match(PrivateRooms.PrivateRoom("1.0"), "apo", (FakeClient)Ann.Client, (FakeClient)Bob.Client, Backend.Enter("Somebody"));
        Pass(6);
        AssertFree();
    }

    /// <summary>Ann comes too late for her match. Bob isn't called to it: the server calls him only when Ann has come.</summary>
    [Fact]
    public void Nobody_waits_for_a_leader_who_comes_too_late_for_her_match()
    {
        Ready(Bob);
        Ready(Ann);
        Backend.Failures["JoinMatch"] = new BackendException(404, "This match has begun without you.");
        FakeClient.Match("match", "apo", (FakeClient)Ann.Client, Backend.Enter("Somebody"));
        Frame(8);
        AssertFree();
    }

    [Fact]
    public void Nobody_waits_for_a_mate_whom_the_server_lets_into_no_match()
    {
        Ready(Bob);
        Ready(Ann);
        FakeClient.Match("match", "apo", (FakeClient)Ann.Client, Backend.Enter("Somebody"));
        Frame(8);
        Backend.Failures["JoinMatch"] = new BackendUnreachableException("The server doesn't answer.");
        FakeClient.Match("match", "apo", (FakeClient)Bob.Client);
        Frame(8);
        Assert.Equal((1, 0), (GameOf(Ann).Started.Count, GameOf(Bob).Started.Count));
        Assert.True(Ann.Squad.GetSquadMember(Bob.Id)!.StaysHome);
    }

    /// <summary>Asserts that both players are at home, and get into a raid as soon as they want to.</summary>
    private void AssertFree()
    {
        Assert.Empty(_covered);
        Assert.Empty(GameOf(Ann).Started.Concat(GameOf(Bob).Started));
        Assert.False(Ann.Matchmaking.IsReady || Ann.Matchmaking.IsInMatchOrFakeMatch || Bob.Matchmaking.IsInMatchOrFakeMatch);
        Backend.Failures.Clear();
        Ready(Bob);
        Ready(Ann);
        Pass(6);
        Assert.Equal((1, 1), (GameOf(Ann).Started.Count, GameOf(Bob).Started.Count));
    }

    private void Happen(string word)
    {
        switch (word)
        {
            case "ready": Ready(Bob); break;
            case "not ready": Ready(Bob, false); break;
            case "search": Say(PartyMessage.OpcodeSentMatchmakingSearch, new { playID = "apo", region = "eu" }); break;
            case "nobody": Say(PartyMessage.OpcodeSentMatchmakingCancel, new { automatic = true }); break;
            case "stop": Say(PartyMessage.OpcodeSentMatchmakingCancel, new { automatic = false }); break;
            case "call the raid off": Do(() => Ann.Socket.SendPartyData(Ann.Squad.Current!.Id, PartyMessage.OpcodeSentCancelRaid, "")); break;
            case "start": Say(PartyMessage.OpcodeForceMatchmakingStart, new { MatchID = Ann.Id, playID = "apo" }); break;
            case "start in another room": Say(PartyMessage.OpcodeForceMatchmakingStart, new { MatchID = "private_room", playID = "apo" }); break;
            case "start after ages": Say(PartyMessage.OpcodeForceMatchmakingStart, new { MatchID = Ann.Id, playID = "apo", duration = 1e30 }); break;
            case "start elsewhere": Say(PartyMessage.OpcodeForceMatchmakingStart, new { MatchID = Ann.Id, playID = "rome" }); break;
            case "start squad only": Say(PartyMessage.OpcodeForceMatchmakingStart, new { MatchID = Ann.Id, playID = "apo", soloMode = true }); break;
            case "squad only": Say(PartyMessage.OpcodeSetSelectedRaid, new { raidID = "apo", soloMode = true }); break;
            case "with opponents": Say(PartyMessage.OpcodeSetSelectedRaid, new { raidID = "apo", soloMode = false }); break;
            case "choose elsewhere": Say(PartyMessage.OpcodeSetSelectedRaid, new { raidID = "rome" }); break;
            case "match": Match("apo"); break;
            case "match elsewhere": Match("rome"); break;
            case "silence": Pass(25); break;
            case "cancel": Do(() => Bob.Matchmaking.CancelMatchmaking(auto: false)); break;
            case "lost line":
                ((FakeClient)Ann.Client).Dispose();
                Frame(8);
                break;
            case "broken line": Do(() => Ann.Socket.JoinParty(Ann.Squad.Current!.Id, again: true)); break;
            case "his broken line": Do(() => Bob.Socket.JoinParty(Bob.Squad.Current!.Id, again: true)); break;
            default: throw new ArgumentException(word);
        }
    }

    private void Match(string raid)
    {
        FakeClient.Match("match", raid, (FakeClient)Bob.Client, Backend.Enter("Somebody"));
        Frame(8);
    }

    private void Say<T>(PartyMessage message, T body) => Do(() => Ann.Socket.SendPartyData(Ann.Squad.Current!.Id, message, JsonSerializer.Serialize(body)));
}
