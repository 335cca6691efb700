/*
 * Plays through the life of a squad with simulated players: invitations, joins, a change of
 * leader, broken lines, searches and floods. A test lets players enter through the shared TwoHosts
 * fixture, acts through their Socket or Client, and reads a refusal as a number from Answer.Of,
 * where 0 means success. What the others learn is read as plain text with Hear, which takes the
 * next message, or HearAll, which empties the queue, so the order of reads matters. Races are
 * staged with hosts.BeforeHeIsIn, which runs in the midst of a join, and limits in time are passed
 * by advancing hosts.Clock instead of waiting.
 */
using System.Text.Json;
using Orleans.Core.Internal;

namespace Draskel.Backend.Tests;

public class SquadTests(TwoHosts hosts)
{
    /// <summary>
    /// The two dollar signs let single braces stand for themselves in the JSON, so only the doubled
    /// ones are filled in. The fixed playID and version come back in the notice that
    /// A_friend_follows_an_invitation checks.
    /// </summary>
    private static string Invitation(TestPlayer friend, string squad) =>
        $$"""{"playerId":"{{friend.Id}}","partyId":"{{squad}}","playID":"desert","version":"1.0"}""";

    /// <summary>
    /// Body for OpcodeForceLeave. It names the player who has to go, while the squad is given
    /// separately in the call.
    /// </summary>
    private static string SendAway(TestPlayer guest) => $$"""{"userID":"{{guest.Id}}"}""";

    /// <summary>
    /// A failed join must not cost a player his place. A fresh id names no squad, hence 404, and
    /// afterwards Ben's message still has to reach Anna.
    /// </summary>
    [Fact]
    public async Task Whoever_is_refused_by_a_squad_stays_in_his_own()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await ben.Join(anna);
        Assert.Equal(404, await Answer.Of(ben.Socket.JoinParty(Ids.New())));
        // The text is empty, so Anna hears only the sender and the opcode. With a text, it would
        // follow the 21.
        Assert.Equal(0, await Answer.Of(ben.Socket.SendPartyData(anna.Squad.Id, OpcodeRequestLoadout, "")));
        Assert.Equal([$"{ben.Name} says 21"], await anna.HearAll());
    }

    /// <summary>A player who gets no answer from a squad stays in his old one. Perhaps the new squad has let him in, and only its answer was lost.</summary>
    [Fact]
    public async Task Whoever_joins_a_squad_in_vain_stays_in_his_own_alone()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await using var cleo = await hosts.Enter();
        await ben.Join(anna);
        await ben.Befriend(cleo);
        await cleo.Invite(ben);
        // The join breaks off after Cleo's squad has taken Ben in, as the "is here" below shows,
        // but before he has given up Anna's. That leaves the two squads with different views of
        // him.
        hosts.BeforeHeIsIn = () => throw new TimeoutException();
        Assert.Equal(500, await Answer.Of(ben.Socket.JoinParty(cleo.Squad.Id)));
        Assert.Equal(0, await Answer.Of(ben.Socket.SendPartyData(anna.Squad.Id, OpcodeRequestLoadout, "")));
        Assert.Equal([$"{ben.Name} says 21"], await anna.HearAll());

        // Cleo's game sends a greeting, and her squad learns that Ben isn't there.
        Assert.Equal($"squad: {ben.Name} is here", await cleo.Hear());
        // Cleo's squad notices its mistake only when it has something to deliver to Ben, so this
        // message has to come before the next Hear.
        await cleo.Socket.SendPartyData(cleo.Squad.Id, OpcodeRequestLoadout, "");
        Assert.Equal($"squad: {ben.Name} is lost", await cleo.Hear());
        Assert.Equal(0, await Answer.Of(ben.Socket.JoinParty(cleo.Squad.Id)));    // Ben may try again
    }

    /// <summary>Two players accept each other's invitations at once. If each left for the other's squad, they would miss each other.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task Two_who_go_to_each_other_at_the_same_moment_meet(bool isFirstToStay)
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await ben.Befriend(anna);
        await anna.Invite(ben);
        await ben.Invite(anna);
        // The comparison with 0 binds more tightly than ==, so first gets the smaller squad id if
        // isFirstToStay is true and the larger one otherwise. With Anna's id smaller and false,
        // true == false picks (ben, anna), and Ben, with the larger id, goes first.
        var (first, second) = string.CompareOrdinal(anna.Squad.Id, ben.Squad.Id) < 0 == isFirstToStay ? (anna, ben) : (ben, anna);
        // The ids are kept now because a join changes which squad a player's Squad is.
        var (left, right) = (first.Squad.Id, second.Squad.Id);
        // Clears away the invitations, so that what is heard later comes from the joins alone.
        foreach (var player in (TestPlayer[])[anna, ben]) await player.HearAll();

        var other = 0L;
        // The second player's whole join runs inside the first one's, which makes the bad moment
        // happen every time and not just by luck.
        hosts.BeforeHeIsIn = async () => other = await Answer.Of(second.Socket.JoinParty(left));
        var one = await Answer.Of(first.Socket.JoinParty(right));
        // The squad with the smaller id survives, whoever asks first. If first owns it, he is
        // refused with 409 and the other comes to him; if not, he moves and the other gets the
        // 409.
        Assert.Equal(isFirstToStay ? (409, 0) : (0, 409), (one, other));
        var (host, guest) = isFirstToStay ? (first, second) : (second, first);
        Assert.Contains($"squad: {guest.Name} is here", await host.HearAll());
        Assert.Equal($"squad of {host.Name}, {guest.Name}, led by {host.Name}", (await guest.HearAll())[^1]);
        // The guest's old squad must be gone, or an empty one would be left over from each such
        // meeting.
        Assert.Null(await hosts.Grains.GetGrain<IParty>(isFirstToStay ? right : left).Read());
        foreach (var (speaker, listener) in ((TestPlayer, TestPlayer)[])[(host, guest), (guest, host)])
        {
            Assert.Equal(0, await Answer.Of(speaker.Socket.SendPartyData(host.Squad.Id, OpcodeRequestLoadout, "")));
            Assert.Equal([$"{speaker.Name} says 21"], await listener.HearAll());
        }
    }

    /// <summary>
    /// Walks through an invitation from its refusals to the join. The order matters: the 403 needs
    /// the two to be strangers still, and the last 409 needs Ben to be in the squad already.
    /// </summary>
    [Fact]
    public async Task A_friend_follows_an_invitation()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        Assert.Equal(403, await Answer.Of(anna.Client.Call(Procedure.RpcInvitePlayerToPlay, Invitation(ben, anna.Squad.Id))));
        await anna.Befriend(ben);
        // They are friends now, but Anna isn't in the squad that she names, so for her it doesn't
        // exist.
        Assert.Equal(404, await Answer.Of(anna.Client.Call(Procedure.RpcInvitePlayerToPlay, Invitation(ben, ben.Squad.Id))));
        await anna.Socket.SendPartyData(anna.Squad.Id, OpcodeForceLeave, SendAway(anna));    // which nobody can do to himself
        await anna.Client.Call(Procedure.RpcInvitePlayerToPlay, Invitation(ben, anna.Squad.Id));
        var notice = await ben.Hear();
        Assert.StartsWith("notice 11 ", notice);
        // What follows the prefix is a JSON object whose values are all strings, otherwise this
        // would throw.
        var invitation = JsonSerializer.Deserialize<Dictionary<string, string>>(notice["notice 11 ".Length..])!;
        Assert.Equal((anna.Squad.Id, anna.Name, "desert", "1.0"),
            (invitation["partyId"], invitation["username"].ToUpperInvariant(), invitation["playID"], invitation["version"]));

        await ben.Socket.JoinParty(invitation["partyId"]);
        Assert.Equal($"squad of {anna.Name}, {ben.Name}, led by {anna.Name}", await ben.Hear());
        Assert.Equal($"squad: {ben.Name} is here", await anna.Hear());
        Assert.Equal(409, await Answer.Of(anna.Client.Call(Procedure.RpcInvitePlayerToPlay, Invitation(ben, anna.Squad.Id))));

        // Ben is asked for twice and "nobody" has no account. The answer names him once, leaves
        // out the unknown id and keeps the order of the request.
        var users = await anna.Client.ReadUsers(ben.Id, anna.Id, ben.Id, "nobody");
        Assert.Equal([(ben.Id, true), (anna.Id, true)], users.Select(user => (user.Id, user.Online)));
    }

    /// <summary>A squad's id alone lets nobody in, since players can pass it on.</summary>
    [Fact]
    public async Task Nobody_comes_into_a_squad_uninvited()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await using var stranger = await hosts.Enter();
        var id = anna.Squad.Id;
        Assert.Equal(403, await Answer.Of(stranger.Socket.JoinParty(id)));
        await ben.Join(anna);
        // Closing the connections empties the squad but takes nobody's place away, so both can
        // come back below without a new invitation.
        foreach (var player in (TestPlayer[])[ben, anna]) await player.Client.Do(new Close());
        Assert.Equal(403, await Answer.Of(stranger.Socket.JoinParty(id, again: true)));    // nor while the squad is empty
        foreach (var player in (TestPlayer[])[ben, anna]) Assert.Equal(0, await Answer.Of(player.Socket.JoinParty(id, again: true)));

    }

    /// <summary>A player who was sent away from a squad must not come back, even if he is the first to ask after a restart of the server. <c>isForgotten</c>:
    /// the server has to read the squad from its database again.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Who_was_sent_away_stays_out_and_who_lost_her_line_comes_back(bool isForgotten)
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await using var pest = await hosts.Enter();
        await pest.Join(anna);
        var id = anna.Squad.Id;
        await anna.Socket.SendPartyData(id, OpcodeForceLeave, SendAway(pest));
        await ben.Join(anna);
        await anna.DisposeAsync();
        // Waits until the squad has noticed Anna's absence and made Ben its leader. Messages
        // before that one are dropped.
        while (await ben.Hear() != $"{ben.Name} leads") { }
        // Ends the grain's activation, so the next call has to load the squad from storage. The
        // pest's ban and Anna's right to lead must both outlast that.
        if (isForgotten) await hosts.Grains.GetGrain<IParty>(id).AsReference<IGrainManagementExtension>().DeactivateOnIdle();

        // The pest has to ask before anybody else, since he would then be the one who wakes the
        // squad.
        Assert.Equal(403, await Answer.Of(pest.Socket.JoinParty(id, again: true)));
        Assert.Equal(0, await Answer.Of(ben.Socket.JoinParty(id, again: true)));
        // Ben leads, but Anna has only lost her line, so he can't use her absence to throw her
        // out.
        Assert.Equal(403, await Answer.Of(ben.Socket.SendPartyData(id, OpcodeForceLeave, SendAway(anna))));
        await using var again = await hosts.Enter(of: anna);
        Assert.Equal(0, await Answer.Of(again.Socket.JoinParty(id, again: true)));
        Assert.Equal(403, await Answer.Of(ben.Socket.SendPartyData(id, OpcodeForceLeave, SendAway(anna))));

        // Ben has led the squad while Anna was away. Now he is her guest again, and she can send him away.
        await ben.DisposeAsync();
        while (await again.Hear() != $"{anna.Name} leads") { }
        Assert.Equal(0, await Answer.Of(again.Socket.SendPartyData(id, OpcodeForceLeave, SendAway(ben))));
    }

    /// <summary>A guest whose friendship with the leader has ended can still come back after a broken connection: if she didn't want him there, she could have
    /// sent him away.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Whose_friendship_ends_in_a_squad_comes_back_there_after_a_broken_line_but_not_much_later(bool isNoticed)
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await ben.Join(anna);
        var id = anna.Squad.Id;
        await anna.Client.DeleteFriends(ben.Id);
        // If the loss isn't noticed first, Ben's new connection arrives while his old one still
        // seems to be alive. Both ways must let him in.
        if (isNoticed) await Lose(ben);
        await using var again = new TestPlayer(hosts.Address(0), ben.Secret);
        await again.Begin();
        Assert.Equal(0, await Answer.Of(again.Socket.JoinParty(id, again: true)));

        await Lose(again);
        // Five minutes after the loss his place is no longer kept, so he is judged like any
        // newcomer, and he is no friend now.
        hosts.Clock.Advance(TimeSpan.FromMinutes(5));
        await using var late = await hosts.Enter(of: ben);
        Assert.Equal(403, await Answer.Of(late.Socket.JoinParty(id, again: true)));

        async Task Lose(TestPlayer player)
        {
            // Old messages must go first. When Ben comes back over a live connection, an earlier
            // "is lost" may still be queued, and the loop below would stop at it too soon.
            await anna.HearAll();
            await player.DisposeAsync();
            while (await anna.Hear() != $"squad: {ben.Name} is lost") { }
        }
    }

    /// <summary>
    /// The former leader returns as a guest, either after a broken line (wasLost) or after he
    /// closed his socket himself. Only a broken line protects him for a while from being sent away.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task A_guest_who_has_led_ends_no_search_and_can_be_sent_away(bool wasLost)
    {
        await using var pest = await hosts.Enter();
        await using var anna = await hosts.Enter();
        await using var rival = await hosts.Enter();
        await anna.Join(pest);
        var id = pest.Squad.Id;
        if (!wasLost) await pest.Socket.Close();
        await pest.DisposeAsync();
        while (await anna.Hear() != $"{anna.Name} leads") { }
        await using var guest = await hosts.Enter(of: pest);
        await guest.Socket.JoinParty(id, again: true);
        await anna.HearAll();

        // Anna's squad of two and the rival make the three players that the search asks for. The
        // property holds wasLost, so the two cases of this test can't be matched with each other.
        foreach (var player in (TestPlayer[])[anna, rival])
            await player.Socket.Search(player.Squad.Id, $"+properties.lost:{wasLost}", 3, 3, new Dictionary<string, string> { ["lost"] = $"{wasLost}" });
        await guest.Socket.JoinParty(id, again: true);
        Assert.Empty(await anna.HearAll());    // otherwise, her game would stop searching
        hosts.Clock.Advance(TimeSpan.FromSeconds(1));
        Assert.Equal("match of 3", await rival.Hear());

        if (wasLost)
        {
            // He lost his line while leading, so he keeps his protection for now. After five
            // minutes Anna may send him away, as she may at once if he had left on purpose.
            Assert.Equal(403, await Answer.Of(anna.Socket.SendPartyData(id, OpcodeForceLeave, SendAway(guest))));
            hosts.Clock.Advance(TimeSpan.FromMinutes(5));
        }
        Assert.Equal(0, await Answer.Of(anna.Socket.SendPartyData(id, OpcodeForceLeave, SendAway(guest))));
    }

    /// <summary>A player can found one squad after the other, so empty ones must not stay in memory.</summary>
    [Fact]
    public async Task An_empty_squad_leaves_nothing_behind()
    {
        await using var anna = await hosts.Enter();
        // Other tests may have left squads in memory, so the count is compared with this start and
        // not with a fixed number. Anna's present squad is in it, as her last one will be at the
        // end.
        var before = await hosts.Count<PartyGrain>();
        for (var i = 0; i < 15; i++)
        {
            // Sends away somebody who was never there, so that the squad has had something to deal
            // with before Anna abandons it.
            await anna.Socket.SendPartyData(anna.Squad.Id, OpcodeForceLeave, $$"""{"userID":"{{Ids.New()}}"}""");
            await anna.FoundSquad();
        }
        await TwoHosts.Until(async () => await hosts.Count<PartyGrain>() <= before);
        // Founds squads until one is refused. Without a limit on founding, this loop would never
        // end.
        while (await Answer.Of(anna.FoundSquad()) == 0) { }
        Assert.Equal(0, await Answer.Of(anna.Socket.SendPartyData(anna.Squad.Id, OpcodeRequestLoadout, "")));    // she keeps the one that she has
    }

    /// <summary>Each time a guest joins or leaves, the leader's search ends. So a guest who has left needs a new invitation, and must still be a
    /// friend.</summary>
    [Fact]
    public async Task Nobody_comes_and_goes_for_ever()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await ben.Join(anna);
        var id = anna.Squad.Id;
        await ben.Socket.LeaveParty(id);
        // He is still Anna's friend, but his old invitation doesn't count any more.
        Assert.Equal(403, await Answer.Of(ben.Socket.JoinParty(id)));

        // Now it is the other way round: he has a new invitation but loses the friendship before
        // he uses it.
        await anna.Invite(ben);
        await anna.Client.DeleteFriends(ben.Id);
        Assert.Equal(403, await Answer.Of(ben.Socket.JoinParty(id)));
    }

    /// <summary>
    /// The seventh invitation within a minute is refused. The clock isn't advanced here, so the
    /// limit still holds at the end, and the 404 shows that an absent friend is reported even then.
    /// </summary>
    [Fact]
    public async Task Only_so_many_invitations_a_minute()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await anna.Befriend(ben);
        for (var i = 0; i < 6; i++) await anna.Client.Call(Procedure.RpcInvitePlayerToParty, Invitation(ben, anna.Squad.Id));
        Assert.Equal(429, await Answer.Of(anna.Client.Call(Procedure.RpcInvitePlayerToParty, Invitation(ben, anna.Squad.Id))));
        // Anna follows Ben to hear when he is gone. Without that, the last call could come before
        // the server has noticed.
        await anna.Socket.Follow(ben.Id);
        await ben.DisposeAsync();
        while (await anna.Hear() != $"{ben.Name} leaves") { }
        Assert.Equal(404, await Answer.Of(anna.Client.Call(Procedure.RpcInvitePlayerToParty, Invitation(ben, anna.Squad.Id))));
    }

    /// <summary>Strangers may have become a player's friends through his link. Their invitations must not keep out those of his other friends.</summary>
    [Fact]
    public async Task Many_who_invite_a_player_again_and_again_leave_room_for_his_friends()
    {
        await using var ben = await hosts.Enter();
        var pests = await Task.WhenAll(Enumerable.Range(0, 5).Select(_ => hosts.Enter()));
        foreach (var pest in pests) await pest.Befriend(ben);
        // Answer.Of turns a refusal into a number, so the loop goes on after the limit is reached.
        // Five pests with five invitations each make 25 attempts.
        for (var i = 0; i < 5; i++)
            foreach (var pest in pests) await Answer.Of(pest.Invite(ben));
        Assert.Equal(10, (await ben.HearAll()).Length);    // of 25

        await using var anna = await hosts.Enter();
        await anna.Befriend(ben);
        await anna.Invite(ben);
        // The minute isn't over, so this shows that Anna's invitation gets through although the
        // pests have used up what they are allowed.
        Assert.StartsWith("notice 11 ", await ben.Hear());
        hosts.Clock.Advance(TimeSpan.FromMinutes(1));
        await pests[0].Invite(ben);
        // They are in an array, so no "await using" disposes of them.
        foreach (var pest in pests) await pest.DisposeAsync();
    }

    /// <summary>A guest is sent away while his game joins the same squad again, or another one.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task Who_is_sent_away_while_he_joins_is_out(bool joinsAgain)
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await using var carl = await hosts.Enter();
        await ben.Join(anna);
        var sentAway = SendAway(ben);
        // Anna sends Ben away while his join is under way. The text is made beforehand because the
        // same one is expected in the message he hears.
        hosts.BeforeHeIsIn = () => anna.Socket.SendPartyData(anna.Squad.Id, OpcodeForceLeave, sentAway);
        // Joining the same squad again is answered with 0 although he is out by then, and Carl's
        // squad refuses him because he has no invitation. Either way, being sent away must be the
        // last thing he hears.
        Assert.Equal(joinsAgain ? 0 : 403, await Answer.Of(ben.Client.Do(new JoinParty((joinsAgain ? anna : carl).Squad.Id, Again: false))));
        Assert.Equal($"{anna.Name} says 10 {sentAway}", (await ben.HearAll())[^1]);
        Assert.Null(await ben.MayEnter(hosts.Grains, anna.Id));
    }

    /// <summary>
    /// Leadership passes to the member who has been in the squad longest when the leader goes, and
    /// stays put when a guest goes.
    /// </summary>
    [Fact]
    public async Task Who_has_been_there_longest_leads()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await using var carl = await hosts.Enter();
        await ben.Join(anna);
        // Carl has no invitation, but with two members in it the squad answers 409, not the 403
        // that a stranger gets from a squad with one.
        Assert.Equal(409, await Answer.Of(carl.Socket.JoinParty(anna.Squad.Id)));
        Assert.Equal(404, await Answer.Of(carl.Socket.JoinParty("0123456789abcdef0123456789abcdef")));
        Assert.Equal(404, await Answer.Of(carl.Socket.SendPartyData(anna.Squad.Id, OpcodeSetSelectedRaid, "{}")));

        // Founding a new squad takes Anna out of the old one, which lives on with Ben.
        await anna.Socket.CreateParty(true, 2);
        Assert.Equal($"squad: {anna.Name} leaves", await ben.Hear());
        Assert.Equal($"{ben.Name} leads", await ben.Hear());
        await carl.Join(ben);
        await carl.Socket.LeaveParty(ben.Squad.Id);
        Assert.Equal([$"squad: {carl.Name} leaves"], await ben.HearAll());    // and nobody else leads now
        await ben.Client.Do(new Close());
        // Nobody is connected to the squad now, so Carl is told that there is none. It isn't lost,
        // though: Ben returns to it below and still leads.
        Assert.Equal(404, await Answer.Of(carl.Socket.JoinParty(ben.Squad.Id)));
        await ben.Socket.JoinParty(ben.Squad.Id, again: true);
        Assert.Equal($"squad of {ben.Name}, led by {ben.Name}", await ben.Hear());
    }

    /// <summary>
    /// The game starts again while its old connection is still open. Ben hears that Anna is lost
    /// and back, with no "leads" between, so the lead never passed to him.
    /// </summary>
    [Fact]
    public async Task A_leader_whose_game_begins_anew_still_leads()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await ben.Join(anna);
        await using var again = new TestPlayer(hosts.Address(0), anna.Secret);
        await again.Begin();
        await again.Socket.JoinParty(anna.Squad.Id, again: true);
        Assert.Equal($"squad of {anna.Name}, {ben.Name}, led by {anna.Name}", (await again.HearAll())[^1]);
        Assert.Equal([$"squad: {anna.Name} is lost", $"squad: {anna.Name} is here"], await ben.HearAll());
    }

    [Fact]
    public async Task Nobody_floods_his_squad()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await ben.Join(anna);
        // 8193 characters are one too many. The long text further down has 8190 and two quotation
        // marks, which makes 8192, and that is accepted.
        Assert.Equal(400, await Answer.Of(anna.Socket.SendPartyData(anna.Squad.Id, OpcodeRequestLoadout, new string('x', 8193))));
        for (var i = 0; i < 20; i++) await ben.Socket.SendPartyData(anna.Squad.Id, OpcodeRequestLoadout, $"{i}");
        Assert.Equal(429, await Answer.Of(ben.Socket.SendPartyData(anna.Squad.Id, OpcodeRequestLoadout, "20")));
        // The 21st message must not have reached Anna, and the first 20 must have come in order.
        Assert.Equal(Enumerable.Range(0, 20).Select(i => $"{ben.Name} says 21 {i}"), await anna.HearAll());

        // Fewer long messages are allowed than short ones: they would fill the other members' connections.
        hosts.Clock.Advance(TimeSpan.FromMinutes(1));
        var (answers, text) = (new List<long>(), $"\"{new string('x', 8190)}\"");
        for (var i = 0; i < 6; i++) answers.Add(await Answer.Of(ben.Socket.SendPartyData(anna.Squad.Id, OpcodeRequestLoadout, text)));
        // Four long messages use up the allowance where twenty short ones were possible, so length
        // counts as well as number. Three seconds later there is room for another one.
        Assert.Equal([0, 0, 0, 0, 429, 429], answers);
        hosts.Clock.Advance(TimeSpan.FromSeconds(3));
        Assert.Equal(0, await Answer.Of(ben.Socket.SendPartyData(anna.Squad.Id, OpcodeRequestLoadout, text)));
    }

    /// <summary>
    /// Nobody waits for one message before sending the next, so the order has to be kept by the
    /// server and the connections. Many rounds give a rare mix-up more chances to show.
    /// </summary>
    [Fact]
    public async Task Two_who_talk_at_once_hear_each_other_in_order()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await ben.Join(anna);
        for (var round = 0; round < 25; round++)
        {
            // The numbers go on from round to round, 0 to 19, then 20 to 39 and so on to 499, so a
            // message that comes a round late can't pass for a right one.
            var words = Enumerable.Range(round * 20, 20).ToArray();
            await Task.WhenAll(words.SelectMany(word => new[] { anna, ben }.Select(player => player.Socket.SendPartyData(anna.Squad.Id, OpcodeRequestLoadout, $"{word}"))));
            Assert.Equal(words.Select(word => $"{ben.Name} says 21 {word}"), await anna.HearAll());
            Assert.Equal(words.Select(word => $"{anna.Name} says 21 {word}"), await ben.HearAll());
            // Twenty messages use up what a player may send at once, so a second has to pass
            // before the next round, or it would be refused with 429.
            hosts.Clock.Advance(TimeSpan.FromSeconds(1));
        }
    }
}
