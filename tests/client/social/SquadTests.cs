using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client.Tests;

public sealed class SquadTests : SocialTest
{
    private static string Names(SocialPlayer player) => string.Join(' ', player.Squad.Members.Select(static member => member.DisplayName));

    [Fact]
    public void Who_accepts_an_invitation_sees_who_is_there_what_he_wears_and_where_it_goes()
    {
        GameOf(Ann).Loadout.OutfitId = "scout";
        GameOf(Bob).Loadout.WeaponId = "rifle";
        Ann.Choice.SelectRaid("arena");    // a raid for testers
        Meet();
        Assert.Equal(("Ann_ Bob_", "Ann_ Bob_"), (Names(Ann), Names(Bob)));
        Assert.Equal((true, false), (Ann.Squad.IsLeader, Bob.Squad.IsLeader));
        Assert.Equal("arena", Bob.Game.Raids.CurrentPlayData!.RaidId);
        Assert.Equal("scout", Bob.Squad.GetSquadMember(Ann.Id)!.Loadout.OutfitId);
        Assert.Equal("rifle", Ann.Squad.GetSquadMember(Bob.Id)!.Loadout.WeaponId);
        Assert.Equal([Bob.Id], Ann.Friends.RecentPlayers.Select(static user => user.Id));

        Do(() => Bob.TrySetStatus(PlayerStatusCode.InRaid));
        Assert.Equal(PlayerStatusCode.InRaid, Ann.Squad.GetSquadMember(Bob.Id)!.Status);
    }

    [Theory]
    [InlineData(PartyMessage.OpcodeSentMatchmakingSearch, "playID", "nowhere")]
    [InlineData(PartyMessage.OpcodeForceMatchmakingStart, "playID", "nowhere")]
    [InlineData(PartyMessage.OpcodeSetSelectedRaid, "raidID", "nowhere")]
    [InlineData(PartyMessage.OpcodeSetSelectedRaid, "raidID", "Intro")]    // a lesson: at home it leaves no choice of raids
    public void A_raid_that_nobody_can_choose_changes_nothing(PartyMessage message, string field, string raid)
    {
        Ann.Choice.SelectRaid("rome");
        Meet();
        Ready(Bob);
        Do(() => Ann.Socket.SendPartyData(Ann.Squad.Current!.Id, message, $$"""{"{{field}}":"{{raid}}"}"""));
        Assert.Equal(("rome", false, 0), (Bob.Game.Raids.CurrentPlayData?.RaidId, Bob.Matchmaking.IsInMatchmaking, GameOf(Bob).Started.Count));
    }

    /// <summary>Bob's game asks for Ann's equipment again and again. The server takes a limited number of messages from each player, so her game answers many
    /// requests with one message, which brings her newest equipment.</summary>
    [Fact]
    public void Nobody_makes_another_ones_game_talk_without_end()
    {
        Meet();
        Frame(20, .1f);
        var (answers, newest) = (0, "");
        Bob.Socket.PartyData += message =>
        {
            if (message.OpCode != PartyMessage.OpcodeLoadoutChanged) return;
            answers++;
            newest = PartyBody.Read<SquadMemberLoadout>(message.Data).WeaponId!;
        };
        for (var i = 0; i < 20; i++) Do(Bob.Squad.RequestLoadout, frames: 1);
        GameOf(Ann).Loadout = new() { WeaponId = "rifle" };
        Frame(30, .1f);
        Assert.Equal((2, "rifle"), (answers, newest));
    }

    [Fact]
    public void Who_finds_no_place_plays_on_in_a_squad_of_his_own()
    {
        var late = Enter("Cleo");
        Do(() => Ann.Invitations.InviteToSquad(late.Id));
        Meet();
        Do(late.Squad.AcceptPlayInvite);
        Assert.Contains("Squad is full!", Dialog);
        Assert.Equal(("Cleo", true), (Names(late), late.Squad.Current != null));
    }

    /// <summary>Bob invites Ann while he is joining her squad. He must not found a squad of his own in between, and end up in one of which the server knows
    /// nothing.</summary>
    [Fact]
    public void Who_invites_somebody_while_he_is_on_his_way_to_a_friend_comes_to_him()
    {
        Do(() => Ann.Invitations.InviteToSquad(Bob.Id));
        Do(Bob.Squad.AcceptPlayInvite, frames: 0);
        Do(() => Bob.Invitations.InviteToSquad(Ann.Id));
        Assert.Equal(("Ann_ Bob_", "Ann_ Bob_"), (Names(Ann), Names(Bob)));
    }

    [Theory]
    [InlineData(8)]
    [InlineData(0)]    // at the same moment
    public void Friends_who_accept_each_others_invitations_end_up_together(int framesBetween)
    {
        Do(() => Ann.Invitations.InviteToSquad(Bob.Id));
        Do(() => Bob.Invitations.InviteToSquad(Ann.Id));
        Do(Ann.Squad.AcceptPlayInvite, framesBetween);
        Do(Bob.Squad.AcceptPlayInvite, frames: 4 * 64);
        Assert.Equal((2, 2), (Ann.Squad.Members.Count, Bob.Squad.Members.Count));
        Assert.DoesNotContain("no longer exists", Dialog);
    }

    [Fact]
    public void Whose_answer_to_an_invitation_is_lost_with_the_line_can_be_invited_again()
    {
        Do(() => Ann.Invitations.InviteToSquad(Bob.Id));
        Backend.Failures["JoinParty"] = new BackendUnreachableException("The server doesn't answer.");
        var lost = Bob.Squad.AcceptPlayInvite();
        Frame();
        Assert.True(lost.IsCompletedSuccessfully);

        Backend.Failures.Clear();
        Meet();
        Assert.Equal("Ann_ Bob_", Names(Ann));
    }

    /// <summary>The player accepts an invitation to a squad that is full or gone. He stays with his mate, who must not read that he has left and joined
    /// again.</summary>
    [Theory]
    [InlineData(true, "Squad is full!")]
    [InlineData(false, "This squad no longer exists.")]
    public void An_invitation_that_has_run_out_parts_no_squad(bool isFull, string told)
    {
        var (late, news) = (Enter("Cleo"), 0);
        Meet();
        Do(() => late.Invitations.InviteToSquad(Bob.Id));
        if (isFull) Backend.Enter("Dan_").JoinParty(late.Squad.Current!.Id);
        else Do(() => late.Squad.LeaveSquad());
        foreach (var player in (SocialPlayer[])[Ann, Bob]) player.Notices.OnSquadChanged.Subscribe(this, () => news++);
        Frame(30);
        Click("JOIN!");
        Frame(8);
        Assert.Contains(told, Dialog);
        Assert.Equal(("Ann_ Bob_", "Ann_ Bob_", 0), (Names(Ann), Names(Bob), news));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_goes_from_one_squad_to_another_is_missed_in_the_first(bool isLeader)
    {
        var (late, (goes, stays)) = (Enter("Cleo"), isLeader ? (Ann, Bob) : (Bob, Ann));
        Meet();
        Do(() => late.Invitations.InviteToSquad(goes.Id));
        Accept(goes);
        Assert.Equal((late.Squad.Current!.Id, 2, 2), (goes.Squad.Current!.Id, goes.Squad.Members.Count, late.Squad.Members.Count));
        Assert.Equal((1, true), (stays.Squad.Members.Count, stays.Squad.IsLeader));
    }

    [Fact]
    public void When_the_leader_leaves_the_other_one_leads()
    {
        Meet();
        Do(() => Ann.Squad.LeaveSquad());
        Assert.Equal(("Ann_", "Bob_", true), (Names(Ann), Names(Bob), Bob.Squad.IsLeader));
        Assert.NotEqual(Ann.Squad.Current!.Id, Bob.Squad.Current!.Id);
    }

    /// <summary>After each reconnection the server sends the player his squad. If he leaves it before his game has handled this message, he must not end up in
    /// it again.</summary>
    [Fact]
    public void Who_leaves_a_squad_before_he_has_taken_up_that_he_is_in_it_stays_out()
    {
        var (left, silence) = (Ann.Squad.Current!.Id, new TaskCompletionSource());
        Ann.InTurn(() => silence.Task, "Something that takes long");
        Do(() => Ann.Socket.JoinParty(left, again: true));
        Do(() => Ann.Squad.LeaveSquad());
        silence.SetResult();
        Frame(8);
        Assert.NotEqual(left, Ann.Squad.Current!.Id);
        Assert.Equal("Ann_", Names(Ann));
    }

    [Fact]
    public void Who_presses_play_while_his_line_is_taken_up_again_sets_out()
    {
        var silence = new TaskCompletionSource();
        Ann.Socket.JoinParty(Ann.Squad.Current!.Id, again: true);
        Backend.Silence = silence.Task;
        Frame();
        Backend.Silence = Task.CompletedTask;
        Ready(Ann);
        silence.SetResult();
        Frame(8);
        Assert.Single(GameOf(Ann).Started);
    }

    /// <summary>The player presses "Ready" while his connection is lost. When it is back, a guest is ready. A leader is asked again, since her mate may lead
    /// now.</summary>
    [Theory]
    [InlineData("guest", "his line is away")]
    [InlineData("guest", "he hasn't taken up yet who is in his squad")]    // otherwise, his mate would see him ready, and play alone in a raid for two
    [InlineData("leader", "his line is away")]
    [InlineData("leader", "he hasn't taken up yet who is in his squad")]
    [InlineData("alone", "his line is away")]
    public void Who_presses_ready_while_his_line_is_lost_is_seen_as_he_sees_himself(string who, string when)
    {
        if (who != "alone") Meet();
        var (me, mate) = who == "guest" ? (Bob, Ann) : (Ann, Bob);
        var connection = (Online.FakeClient)me.Client;
        var asked = 0;
        var silence = new TaskCompletionSource();
        me.Notices.OnAskedAgain.Subscribe(this, () => asked++);
        if (who != "alone") Ready(mate);
        connection.Lose(forGood: false);
        Frame(8);
        if (when == "his line is away") Ready(me);
        else me.InTurn(() => silence.Task, "Something that takes long");
        Assert.Empty(GameOf(me).Started);

        RestoreConnection(me, me.Squad.Current!.Id);
        if (when != "his line is away") Ready(me);
        silence.SetResult();
        Frame(8);
        var isReady = who == "guest";
        Assert.Equal((isReady, who == "leader" ? 1 : 0, who == "alone" ? 1 : 0), (me.Matchmaking.IsReady, asked, GameOf(me).Started.Count));
        Assert.Equal((isReady, 0), (mate.Squad.GetSquadMember(me.Id)?.IsReady == true, GameOf(mate).Started.Count));
    }

    [Theory]
    [InlineData("apo", true)]
    [InlineData("rome", false)]
    public void Who_was_ready_when_his_line_broke_still_is_unless_his_leader_goes_elsewhere_now(string raid, bool isReady)
    {
        Ann.Choice.SelectRaid("apo");
        Meet();
        Ready(Bob);
        var asked = 0;
        Bob.Notices.OnAskedAgain.Subscribe(this, () => asked++);
        ((Online.FakeClient)Bob.Client).Lose(forGood: false);
        if (raid != "apo") Ann.Choice.SelectRaid(raid);
        Frame(8);
        RestoreConnection(Bob, Bob.Squad.Current!.Id);
        Pass(3);
        Assert.Equal((isReady, isReady ? 0 : 1), (Bob.Matchmaking.IsReady, asked));
        Assert.Equal(isReady, Ann.Squad.GetSquadMember(Bob.Id)!.IsReady);
        Ready(Ann);
        Pass(6);
        Assert.Equal((isReady ? 1 : 0, isReady ? 1 : 0), (GameOf(Ann).Started.Count, GameOf(Bob).Started.Count));
    }

    [Fact]
    public void Whom_a_player_has_met_he_still_knows_after_a_new_start()
    {
        Meet();
        Do(() => Bob.Squad.LeaveSquad());
        var kept = GameOf(Ann).Met;
        ((Online.FakeClient)Ann.Client).Dispose();
        var ann = Begin("Ann_", met: kept);
        Assert.Equal(["Bob_"], ann.Friends.RecentPlayers.Select(static user => user.DisplayName));
        ann.Friends.ForgetMet(Bob.Id);
        Assert.Empty(GameOf(ann).Met);
    }

    /// <summary>The player has met Lin, but the server doesn't tell Lin's name. Lin must stay in the list of met players all the same: otherwise, the next
    /// player whom he meets would replace the whole list.</summary>
    [Fact]
    public void Whom_a_player_has_met_is_kept_also_while_the_server_does_not_say_who_that_is()
    {
        var met = Enter("Lin_").Id;
        Backend.Failures["ReadUsers"] = new BackendException(429, "You do this too often. Wait a moment.");
        var me = Begin("Mina", met: [met]);
        Backend.Failures.Clear();
        Do(() => Ann.Invitations.InviteToSquad(me.Id));
        Accept(me);
        Do(() => me.Squad.LeaveSquad());
        Assert.Equal([met, Ann.Id], GameOf(me).Met);
    }

    /// <summary>Ann leaves the squad while her connection is lost. When it is back, she must be out of the squad, and not read that only leaders may call a
    /// raid off.</summary>
    [Fact]
    public void Who_leaves_a_squad_while_her_line_is_lost_is_out_of_it_afterwards()
    {
        Meet();
        var squad = Ann.Squad.Current!.Id;
        ((Online.FakeClient)Ann.Client).Dispose();
        Do(() => Ann.Squad.LeaveSquad());
        RestoreConnection(Ann, squad);
        Assert.Equal((null, "Ann_", "Bob_"), (Dialog, Names(Ann), Names(Bob)));
        Assert.NotEqual(squad, Ann.Squad.Current!.Id);
    }

    [Fact]
    public void Where_a_leader_goes_who_has_chosen_while_her_line_was_lost_her_mate_hears_afterwards()
    {
        Ann.Choice.SelectRaid("apo");
        Meet();
        ((Online.FakeClient)Ann.Client).Lose(forGood: false);
        Ann.Choice.SelectRaid("rome");
        Frame(8);
        Assert.Equal("apo", Bob.Game.Raids.CurrentPlayData!.RaidId);
        RestoreConnection(Ann, Ann.Squad.Current!.Id);
        Assert.Equal("rome", Bob.Game.Raids.CurrentPlayData!.RaidId);
    }

    [Fact]
    public void Who_changes_squads_never_seems_to_be_unarmed()
    {
        Meet();
        var (silence, wasUnarmed) = (new TaskCompletionSource(), false);
        Backend.Silence = silence.Task;
        Do(() => Bob.Squad.LeaveSquad());
        for (var answers = 0; answers < 12; answers++)
        {
            var next = new TaskCompletionSource();
            Backend.Silence = next.Task;
            silence.SetResult();
            silence = next;
            Frame();
            wasUnarmed |= Bob.Matchmaking.IsUnarmed;
        }
        Assert.Equal(("Bob_", false), (Names(Bob), wasUnarmed));
    }

    [Fact]
    public void Who_presses_play_while_he_leaves_a_squad_hears_of_no_fault()
    {
        Meet();
        var (leaving, ready) = (new TaskCompletionSource(), new TaskCompletionSource());
        Backend.Silence = leaving.Task;
        Do(() => Bob.Squad.LeaveSquad());
        Backend.Silence = ready.Task;
        Ready(Bob);
        Backend.Silence = Task.CompletedTask;
        leaving.SetResult();
        Frame(8);
        ready.SetResult();
        Frame(8);
        Assert.Equal((null, false), (Dialog, Bob.Matchmaking.IsReady));
    }

    [Fact]
    public void Who_has_waited_for_a_mate_who_goes_decides_anew()
    {
        Meet();
        Ready(Ann);
        Do(() => Bob.Squad.LeaveSquad());
        Assert.Equal((false, false), (Ann.Matchmaking.IsReady, Ann.Squad.GetSquadMember(Ann.Id)!.IsReady));
    }

    /// <summary>After its restart, a server lets the first player who comes back lead the squad.</summary>
    [Fact]
    public void Who_leads_since_the_line_is_back_chooses_for_himself()
    {
        Meet();
        GameOf(Ann).Raids.SoloPlay = true;
        Ann.Choice.SelectRaid("rome");
        Frame(8);
        Assert.True(GameOf(Bob).Raids.SoloPlay);

        var squad = Bob.Squad.Current!.Id;
        Online.FakeClient[] connections = [(Online.FakeClient)Bob.Client, (Online.FakeClient)Ann.Client];
        foreach (var connection in connections) connection.Dispose();
        foreach (var connection in connections)
        {
            connection.Reconnect();
            Do(() => connection.JoinParty(squad, again: true));
        }
        Assert.Equal((false, true, false), (Ann.Squad.IsLeader, Bob.Squad.IsLeader, GameOf(Bob).Raids.SoloPlay));
    }

    [Fact]
    public void Only_who_is_named_is_kicked()
    {
        Meet();
        Do(() => Ann.Squad.KickSquadMember("somebody else"));
        Assert.Equal("Ann_ Bob_", Names(Bob));
        Do(() => Ann.Squad.KickSquadMember(Bob.Id));
        Assert.Equal(("Ann_", "Bob_", true), (Names(Ann), Names(Bob), Bob.Squad.IsLeader));
        Assert.Contains("You have been kicked from the squad!", Dialog);
    }

    [Fact]
    public void Who_is_kicked_in_the_middle_of_a_raid_has_his_hands_free()
    {
        Meet();
        GameOf(Bob).IsAtHome = false;
        Do(() => Ann.Squad.KickSquadMember(Bob.Id));
        Assert.Null(Dialog);
        Assert.Contains("You have been kicked from the squad!", Words());
    }

    /// <summary>The last other member has left Ann's squad or was sent away. Her game forgets the squad: otherwise, her next start would take her back there,
    /// and the member who was sent away might lead it by then.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_is_alone_again_has_no_squad_to_come_back_to(bool isSentAway)
    {
        Meet();
        Assert.Equal(Ann.Squad.Current!.Id, GameOf(Ann).LastSquad);
        Do(() => isSentAway ? Ann.Squad.KickSquadMember(Bob.Id) : Bob.Squad.LeaveSquad());
        Assert.Equal("Ann_", Names(Ann));
        Assert.Equal("", GameOf(Ann).LastSquad);
    }

    [Fact]
    public void A_crash_parts_no_friends_and_leaving_does()
    {
        Meet();
        ((Online.FakeClient)Bob.Client).Dispose();
        Frame(2);
        Assert.Equal("Ann_", Names(Ann));
        Assert.Equal(Ann.Squad.Current!.Id, GameOf(Ann).LastSquad);    // she may crash as well
        var again = Enter("Bob_", GameOf(Bob).LastSquad);
        Assert.Equal(("Ann_ Bob_", "Ann_ Bob_"), (Names(Ann), Names(again)));

        Do(() => again.Squad.LeaveSquad());
        Assert.Equal("", GameOf(again).LastSquad);
    }

    /// <summary>After a restart, the player's game tries to bring him back into his squad. While the server is only busy, the game must not forget the
    /// squad.</summary>
    [Theory]
    [InlineData(500, 2, true)]
    [InlineData(429, 2, true)]
    [InlineData(500, 15, false)]    // the player needn't wait for ever, and can come back with his next start
    [InlineData(403, 2, false)]
    public void Who_begins_anew_while_the_server_is_busy_comes_back_to_his_squad(int code, int seconds, bool isBack)
    {
        Meet();
        var squad = Ann.Squad.Current!.Id;
        Backend.Failures["JoinParty"] = new Online.BackendException(code, "That didn't work. Please try again.");
        var again = Begin("Bob_", squad);
        Pass(seconds);
        Backend.Failures.Clear();
        Pass(2);
        Assert.Equal((isBack, null), (again.Squad.Current!.Id == squad, Dialog));
        Assert.Equal(code == 403 ? "" : squad, GameOf(again).LastSquad);
    }

    /// <summary>Restores a player's connection. The server first sends him his squad, and answers his requests only some frames later.</summary>
    private void RestoreConnection(SocialPlayer player, string squad)
    {
        var (connection, silence) = ((Online.FakeClient)player.Client, new TaskCompletionSource());
        Do(() =>
        {
            connection.JoinParty(squad, again: true);
            connection.Reconnect();
            Backend.Silence = silence.Task;
            return Task.CompletedTask;
        });
        Backend.Silence = Task.CompletedTask;
        silence.SetResult();
        Frame(8);
    }
}
