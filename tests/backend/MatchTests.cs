namespace Draskel.Backend.Tests;

/// <summary>Matches of squads, and the relays where they are played. These tests move the clock.</summary>
public class MatchTests(TwoHosts hosts)
{
    private readonly HashSet<string> _matchmakers = [];

    private Task<PartyTicket> Search(TestPlayer player, string map, int most = 4, int least = 2, string region = "")
    {
        var query = $"+properties.version:1.0 +properties.playDataID:{map} +properties.region:{region} ";
        var properties = new Dictionary<string, string> { ["playDataID"] = map, ["region"] = region, ["version"] = "1.0" };
        _matchmakers.Add(Wish.Read(query, properties, least, most).Matchmaker);
        return player.Socket.Search(player.Squad.Id, query, least, most, properties);
    }

    /// <summary>Moves the clock in steps. A matchmaker that the clock has woken answers only after its work, so each step waits for that.</summary>
    private async Task Wait(double seconds)
    {
        for (var i = 0; i < seconds * 8; i++)
        {
            hosts.Clock.Advance(TimeSpan.FromSeconds(0.125));
            foreach (var matchmaker in _matchmakers) await hosts.Grains.GetGrain<IMatchmaker>(matchmaker).Withdraw("no ticket");
        }
    }

    [Fact]
    public async Task Squads_that_look_for_the_same_meet()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await using var carl = await hosts.Enter();
        await using var dora = await hosts.Enter();
        await ben.Join(anna);
        Assert.Equal(403, await Answer.Of(Search(ben, "desert")));
        await Search(anna, "desert");
        await Search(dora, "city");
        await Wait(3);
        Assert.Empty(await anna.HearAll());    // a squad isn't its own opponent

        var ticket = await Search(carl, "desert");
        await Wait(1);
        Assert.Equal("match of 3", await carl.Hear());
        Assert.Equal("match of 3", await anna.Hear());

        // Ben is only notified once Anna, his leader, joins the match. If her game hangs, he would otherwise play with strangers and without her.
        Assert.Empty(await ben.HearAll());
        await anna.Socket.JoinMatch(anna.Match!);
        Assert.Equal("match of 3", await ben.Hear());
        Assert.Equal("desert", ben.Match!.PlayDataId);
        Assert.Empty(await dora.HearAll());
        Assert.Equal(404, await Answer.Of(carl.Socket.CancelSearch(ticket)));

        var match = await ben.Socket.JoinMatch(ben.Match);
        Assert.Equal(carl.Match!.MatchId, match.Id);

        // Even if the squad has changed, the relay learns who led it, and what is played.
        await anna.Socket.LeaveParty(anna.Squad.Id);
        foreach (var (player, leader) in new[] { (anna, anna), (ben, anna), (carl, carl) })
        {
            var entry = await player.MayEnter(hosts.Grains, match.Id);
            Assert.Equal((leader.Id, true, "desert", 3, false), (entry!.Leader, entry.IsMatch, entry.Mode, entry.People, entry.IsAlone));
        }

        Assert.Equal(404, await Answer.Of(dora.Socket.JoinMatch(ben.Match!)));
        await Wait(61);
        Assert.Equal(404, await Answer.Of(anna.Socket.JoinMatch(anna.Match!)));
    }

    [Fact]
    public async Task A_clock_that_is_set_back_keeps_nobody_from_opponents_and_no_dead_relay_alive()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await using var carl = await hosts.Enter();
        await hosts.Grains.GetGrain<IRelays>(0).Announce(new("gone", "relay.gone", 1), []);
        await Search(anna, "yesterday");
        hosts.Clock.SetBy = TimeSpan.FromDays(-1);
        try
        {
            await Search(carl, "today");    // nobody has searched for this raid before
            await Search(ben, "yesterday");
            await Wait(4);
            Assert.Equal(["match of 2"], await ben.HearAll());
            Assert.DoesNotContain(await ben.Client.ListRegions(), relay => relay.Code == "gone");
        }
        finally { hosts.Clock.SetBy = default; }
    }

    [Fact]
    public async Task Who_wants_more_company_than_there_is_waits_alone()
    {
        await using var choosy = await hosts.Enter();
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        Assert.Equal(400, await Answer.Of(Search(choosy, "castle", most: 1000, least: 1000)));
        await Search(choosy, "castle", most: 9, least: 9);
        await Search(anna, "castle");
        await Search(ben, "castle");
        await Wait(3);
        Assert.Equal("match of 2", await anna.Hear());
        Assert.Equal("match of 2", await ben.Hear());
        Assert.Empty(await choosy.HearAll());
    }

    /// <summary>Squads that ask for different numbers of players never meet. Otherwise, pairs of accounts that search for at most three players would take all
    /// others out of the queue, one by one.</summary>
    [Fact]
    public async Task Whoever_searches_with_other_counts_takes_nobody_away()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await using var hunter = await hosts.Enter();
        await Search(hunter, "hunted", most: 2);
        await Search(anna, "hunted", most: 8);
        await Search(ben, "hunted", most: 8);
        await Wait(3);
        Assert.Equal("match of 2", await anna.Hear());
        Assert.Equal("match of 2", await ben.Hear());
        Assert.Equal(anna.Match!.MatchId, ben.Match!.MatchId);
        Assert.Null(hunter.Match);
    }

    /// <summary>A player may search all the time and never come to a raid. His search must not take each new player away before the next one comes.</summary>
    [Theory]
    [InlineData(2, 0)]
    [InlineData(8, 0)]
    [InlineData(2, 90)]
    public async Task Whoever_searches_all_the_time_and_never_comes_keeps_nobody_from_meeting(int most, int secondsBetween)
    {
        var map = $"haunted {most} {secondsBetween}";
        await using var ghost = await hosts.Enter();
        await using var victim = await hosts.Enter();
        await Search(ghost, "elsewhere", most);
        await Wait(3);
        await Search(victim, "elsewhere", most);
        await Wait(1);
        Assert.Equal("match of 2", await victim.Hear());

        await Wait(secondsBetween);
        await Search(ghost, map, most);
        foreach (var _ in (int[])[1, 2])
        {
            await using var anna = await hosts.Enter();
            await using var ben = await hosts.Enter();
            await Search(anna, map, most);
            await Wait(3);
            await Search(ben, map, most);
            await Wait(1);
            await ben.Hear();
            await anna.Hear();
            Assert.Equal(anna.Match!.MatchId, ben.Match!.MatchId);
            await Search(ghost, map, most);
        }

        // Before a player has to play alone, he is matched even with the one who never comes.
        await using var last = await hosts.Enter();
        await Search(last, map, most);
        await Wait(4.5);
        Assert.Equal("match of 2", await last.Hear());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task Who_has_come_to_his_last_raid_is_expected_in_the_next(bool hasCome)
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await using var carl = await hosts.Enter();
        await Search(anna, "first");
        await Search(ben, "first");
        await Wait(3);
        Assert.Equal("match of 2", await anna.Hear());
        if (hasCome) Assert.NotNull(await anna.MayEnter(hosts.Grains, anna.Match!.MatchId));
        await Wait(61);

        await Search(anna, "second");
        await Search(carl, "second");
        await Wait(3);
        Assert.Equal(hasCome ? 1 : 0, (await carl.HearAll()).Length);
        await Wait(1.5);
        Assert.Equal(hasCome ? 0 : 1, (await carl.HearAll()).Length);
    }

    /// <summary>A game ends its search after five seconds. If the leader's game hangs and can't do so, the server ends the search: otherwise, her guest would
    /// meet strangers without her.</summary>
    [Fact]
    public async Task A_search_ends_when_no_game_goes_on_with_it()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await using var carl = await hosts.Enter();
        await ben.Join(anna);
        var ticket = await Search(anna, "hung");
        await Wait(6);
        await Search(carl, "hung");
        await Wait(5);
        Assert.Empty(await carl.HearAll());
        Assert.Empty(await ben.HearAll());

        // Once Anna's game works again, it ends the search as always.
        await anna.Socket.CancelSearch(ticket);
    }

    /// <summary>A guest leaves his leader's squad after a match was found for her, but before she joins it. He isn't called to this match. Otherwise, he
    /// couldn't come back into a raid of his own, and she could take him out of his raids again and again.</summary>
    [Fact]
    public async Task Whoever_has_left_his_leader_before_she_comes_to_a_match_isnt_called_to_it()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await using var carl = await hosts.Enter();
        await ben.Join(anna);
        await Search(anna, "late");
        await Search(carl, "late");
        await Wait(3);
        Assert.Equal("match of 3", await anna.Hear());
        await ben.Socket.LeaveParty(anna.Squad.Id);
        await anna.HearAll();
        await anna.Socket.JoinMatch(anna.Match!);
        Assert.Empty(await ben.HearAll());
    }

    /// <summary>A guest leaves his leader's squad after she has joined a match, and searches for a match of his own. <c>hasSaidSo</c>: he had joined her match,
    /// too, but never came. So the server doubts that he comes to the next one. False: he may not have been ready for her match, so the server doesn't doubt
    /// it.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task A_guest_is_expected_in_his_own_raid_unless_he_has_said_that_he_comes_to_the_last(bool hasSaidSo)
    {
        var (first, second) = ($"leader's {hasSaidSo}", $"guest's {hasSaidSo}");
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await using var carl = await hosts.Enter();
        await ben.Join(anna);
        await Search(anna, first);
        await Search(carl, first);
        await Wait(3);
        Assert.Equal("match of 3", await anna.Hear());
        await anna.Socket.JoinMatch(anna.Match!);
        Assert.Equal("match of 3", await ben.Hear());
        if (hasSaidSo) await ben.Socket.JoinMatch(ben.Match!);

        await anna.Socket.LeaveParty(anna.Squad.Id);
        await ben.HearAll();
        await Search(ben, second);
        await using var dora = await hosts.Enter();
        await Search(dora, second);
        await Wait(3);
        Assert.Equal(hasSaidSo ? 0 : 1, (await dora.HearAll()).Length);
    }

    /// <summary>A player was matched only with one who never came, and searches again. The server now doubts that either of them comes. He must still meet the
    /// next player before his game gives up after five seconds.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task Whoever_has_met_nobody_but_a_ghost_meets_the_next_one_all_the_same(bool searchesFirst)
    {
        var map = $"let down {searchesFirst}";
        await using var ghost = await hosts.Enter();
        await using var victim = await hosts.Enter();
        await using var other = await hosts.Enter();
        await Search(ghost, map);
        await Search(victim, map);
        await Wait(3);
        Assert.Equal("match of 2", await victim.Hear());

        await Search(searchesFirst ? victim : other, map);
        await Wait(3.5);
        await Search(searchesFirst ? other : victim, map);
        await Wait(1.25);
        Assert.Equal("match of 2", await other.Hear());
        Assert.Equal("match of 2", await victim.Hear());
    }

    [Fact]
    public async Task Whoever_never_comes_makes_no_raid_full()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await using var carl = await hosts.Enter();
        var ghosts = await Task.WhenAll(Enumerable.Range(0, 3).Select(_ => hosts.Enter()));
        foreach (var ghost in ghosts) await Search(ghost, "crowded");
        await Wait(3);
        foreach (var ghost in ghosts) await Search(ghost, "crowded");
        await Search(anna, "crowded");
        await Wait(0.75);
        await Search(ben, "crowded");
        await Wait(0.5);
        await Search(carl, "crowded");
        await Wait(1);
        foreach (var player in (TestPlayer[])[anna, ben, carl]) Assert.Equal("match of 4", await player.Hear());
        Assert.Equal((anna.Match!.MatchId, anna.Match.MatchId), (ben.Match!.MatchId, carl.Match!.MatchId));
        foreach (var ghost in ghosts) await ghost.DisposeAsync();
    }

    /// <summary>A guest can come back however often his connection breaks. If he breaks it on purpose, his leader can send him away.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task A_guest_whose_line_breaks_again_and_again_always_comes_back(bool isMatched)
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await ben.Join(anna);
        for (var i = 0; i < 5; i++)
        {
            await using var carl = await hosts.Enter();
            await Search(anna, $"storm {isMatched} {i}");
            if (isMatched)
            {
                await Search(carl, $"storm {isMatched} {i}");
                await Wait(4.5);    // she has just been matched, and may not come again
                Assert.Equal("match of 3", await carl.Hear());
            }

            await ben.Socket.Close();
            if (i % 2 == 0) await Search(anna, $"storm {isMatched} {i}");    // the leader doesn't wait for her guest
            await ben.Socket.Open(ben.Client.Session!, true, TwoHosts.LongEnough, "en");
            Assert.Equal(0, await Answer.Of(ben.Socket.JoinParty(anna.Squad.Id, again: true)));
        }
    }

    /// <summary>Each of these searches has a matchmaker of its own, which must not stay in memory.</summary>
    [Fact]
    public async Task Searches_for_what_nobody_else_wants_leave_nothing_behind()
    {
        await using var odd = await hosts.Enter();
        for (var i = 0; i < 20; i++) await Search(odd, $"nowhere {i}");
        Assert.Equal(429, await Answer.Of(Search(odd, "nowhere at all")));
        await odd.Socket.LeaveParty(odd.Squad.Id);
        await TwoHosts.Until(async () =>
            (await hosts.Grains.GetGrain<IManagementGrain>(0).GetDetailedGrainStatistics()).All(grain => !$"{grain.GrainId}".Contains("nowhere")));
    }

    /// <summary>Each change of a player's status may show a banner on a friend's screen.</summary>
    [Fact]
    public async Task Whoever_changes_his_status_all_the_time_is_heard_now_and_then()
    {
        await using var anna = await hosts.Enter();
        await using var restless = await hosts.Enter();
        await restless.Befriend(anna);
        await anna.Socket.Follow(restless.Id);
        Assert.Equal(400, await Answer.Of(restless.Socket.SetStatus("")));
        for (var i = 0; i < 100; i++) await restless.Socket.SetStatus($"{i}");
        Assert.InRange((await anna.HearAll()).Length, 5, 10);
        await Wait(7);
        Assert.Equal($"{restless.Name} is here 99", await anna.Hear());
        Assert.Empty(await anna.HearAll());
    }

    [Fact]
    public async Task A_full_match_begins_at_once()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await Search(anna, "small", most: 2);
        await Search(ben, "small", most: 2);
        await Wait(0.375);
        Assert.Empty(await anna.HearAll());
        await Wait(0.5);
        Assert.Equal("match of 2", await ben.Hear());
    }

    [Fact]
    public async Task A_match_is_played_where_all_have_searched_whoever_comes_first()
    {
        await using var anna = await hosts.Enter();
        await using var far = await hosts.Enter();
        await Search(anna, "harbour", most: 2, region: "eu");
        await Search(far, "harbour", most: 2, region: "eu");
        await Wait(1);
        Assert.Equal("match of 2", await far.Hear());
        Assert.Equal("match of 2", await anna.Hear());
        // One player has already opened the match's room at a relay in another region. All players are still sent to the region for which they have searched.
        Task Announce(string region, params string[] rooms) => hosts.Grains.GetGrain<IRelays>(0).Announce(new(region, $"relay.{region}", 1), rooms);
        await Announce("eu");
        await Announce("au", far.Match!.MatchId);
        // The directory of relays listens for a moment before it answers.
        await Wait(2);
        var place = (await far.FindRelay(far.Match.MatchId, "au")).Relay;
        Assert.Equal("eu", place.Code);
        await Announce("au", far.Match.MatchId);
        Assert.Equal(place, (await anna.FindRelay(anna.Match!.MatchId, "eu")).Relay);
    }

    [Fact]
    public async Task A_match_stays_where_it_was_placed_while_its_regions_relay_was_off()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await Search(anna, "island", most: 2, region: "north");
        await Search(ben, "island", most: 2, region: "north");
        await Wait(4);
        Assert.Equal("match of 2", await anna.Hear());
        Assert.Equal("match of 2", await ben.Hear());
        Task Announce(string region) => hosts.Grains.GetGrain<IRelays>(0).Announce(new(region, $"relay.{region}", 1), []);
        await Announce("south");
        await Wait(2);
        Assert.Equal("south", (await anna.FindRelay(anna.Match!.MatchId, "north")).Relay.Code);
        await Announce("north");
        Assert.Equal("south", (await ben.FindRelay(ben.Match!.MatchId, "north")).Relay.Code);
        Assert.Equal("north", (await ben.FindRelay("private_island", "north")).Relay.Code);
    }

    /// <summary>Two hosts must not announce a relay at the same address and port: players who want to meet would come to different relays.</summary>
    [Fact]
    public async Task A_host_hears_of_another_one_at_its_address_and_never_of_itself_before_a_restart()
    {
        var (before, now, other) = (Guid.NewGuid(), Guid.NewGuid(), Guid.NewGuid());
        var heard = new List<bool>();
        foreach (var host in (Guid[])[before, before, now, now, other, now, other])
            heard.Add(await hosts.Grains.GetGrain<IRelays>(0).Announce(new("east", "relay.east", 1), [], host));
        Assert.Equal([false, false, false, false, false, true, true], heard);
    }

    [Fact]
    public async Task A_search_ends_when_its_squad_changes()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await using var carl = await hosts.Enter();
        var ticket = await Search(anna, "forest");
        await ben.Join(anna);
        await Search(carl, "forest");
        await Wait(3);
        Assert.Empty(await carl.HearAll());
        await anna.Socket.CancelSearch(ticket);
    }

    [Fact]
    public async Task Who_is_sent_away_must_go()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await using var carl = await hosts.Enter();
        await ben.Join(anna);
        await SendAway();
        Assert.Equal([$"squad: {ben.Name} leaves"], await anna.HearAll());
        Assert.Equal([$$"""{{anna.Name}} says 10 {"userID":"{{ben.Id}}"}"""], await ben.HearAll());

        // The guest isn't part of the next raid, whatever his game does now. He is notified once more in case it does nothing.
        Assert.Null(await ben.MayEnter(hosts.Grains, anna.Id));
        await Search(anna, "without him");
        await Search(carl, "without him");
        await Wait(3);
        Assert.Equal("match of 2", await anna.Hear());
        Assert.Empty(await ben.HearAll());
        await Wait(8);
        Assert.Equal($"squad: {ben.Name} leaves", await ben.Hear());
        Assert.Empty(await ben.HearAll());
        Assert.Equal(404, await Answer.Of(ben.Socket.SendPartyData(anna.Squad.Id, OpcodeSetSelectedRaid, "")));

        // The guest can't come back without a new invitation, not even to an empty squad.
        Assert.Equal(403, await Answer.Of(ben.Socket.JoinParty(anna.Squad.Id)));
        await anna.Invite(ben);
        Assert.Equal(0, await Answer.Of(ben.Socket.JoinParty(anna.Squad.Id)));
        await ben.Socket.LeaveParty(anna.Squad.Id);
        await SendAway();    // Ben has left already, but could come back otherwise
        await anna.Socket.LeaveParty(anna.Squad.Id);
        Assert.Equal(403, await Answer.Of(ben.Socket.JoinParty(anna.Squad.Id, again: true)));

        Task SendAway() => anna.Socket.SendPartyData(anna.Squad.Id, OpcodeForceLeave, $$"""{"userID":"{{ben.Id}}"}""");
    }
}
