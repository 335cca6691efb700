using Orleans.Core.Internal;

namespace Draskel.Backend.Tests;

/// <summary>Players who go while something fails. Their connection ends only once, so the server must not miss it.</summary>
public class PartingTests(TwoHosts hosts)
{
    [Theory]
    [InlineData(null)]    // null: the database is away
    [InlineData(typeof(IParty))]
    [InlineData(typeof(IPlayer))]
    public async Task Who_goes_while_the_server_has_a_fault_is_gone_for_his_squad_and_his_friends(Type? busy)
    {
        await using var anna = await hosts.Enter();
        var ben = await hosts.Enter();
        await ben.Join(anna);
        await anna.Socket.Follow(ben.Id);
        if (busy == null) await hosts.Store.Write("ALTER TABLE friend RENAME TO away");
        else LoseOne(busy, "Leave");
        await End(ben);
        if (busy == null) await hosts.Store.Write("ALTER TABLE away RENAME TO friend");

        await anna.Socket.SendPartyData(anna.Squad.Id, OpcodeRequestLoadout, "");
        hosts.Clock.Advance(TimeSpan.FromSeconds(6));
        string[] heard = [await anna.Hear(), await anna.Hear()];
        Assert.Equal([$"{ben.Name} leaves", $"squad: {ben.Name} is lost"], heard.Order(StringComparer.Ordinal));
    }

    /// <summary>A player's host may have died, so it can't say that he has gone.</summary>
    [Fact]
    public async Task A_squad_notices_by_itself_who_has_gone()
    {
        await using var anna = await hosts.Enter();
        await using var cleo = await hosts.Enter();
        var ben = await hosts.Enter();
        await ben.Join(anna);
        await anna.Befriend(cleo);
        LoseOne(typeof(IParty), "Leave");
        await End(ben);
        Assert.Empty(await anna.HearAll());

        hosts.Clock.Advance(TimeSpan.FromSeconds(30));
        Assert.Equal($"squad: {ben.Name} is lost", await anna.Hear());
        await anna.Invite(cleo);
        Assert.Equal(0, await Answer.Of(cleo.Socket.JoinParty(anna.Squad.Id)));
    }

    /// <summary>A host has died, and had no time to say that a player's connection is gone. The connections of all other players go on, although they send
    /// nothing.</summary>
    [Fact]
    public async Task Whose_line_has_died_with_its_host_is_gone_for_his_squad_and_his_friends()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await ben.Join(anna);
        await anna.Socket.Follow(ben.Id);
        await hosts.Grains.GetGrain<IPlayer>(ben.Id).Enter(hosts.Grains.CreateObjectReference<ILine>(new ClientTests.DeafConnection()), ben.Name);

        var (player, kept, heard) = (hosts.Grains.GetGrain<IPlayer>(anna.Id).GetGrainId(), 0, new List<string>());
        hosts.BeforeCall = call =>
        {
            if (call.TargetId == player && call.MethodName == nameof(IPlayer.KeepLine)) Interlocked.Increment(ref kept);
            return Task.CompletedTask;
        };
        for (var times = 1; heard.Count < 2; times++)
        {
            Assert.True(times < 1000, "He is here for ever.");
            hosts.Clock.Advance(TimeSpan.FromSeconds(5));
            await TwoHosts.Until(() => Task.FromResult(kept >= times));
            heard.AddRange(anna.HeardSoFar());
        }
        hosts.BeforeCall = null;
        Assert.Equal([$"{ben.Name} leaves", $"squad: {ben.Name} is lost"], heard.Order(StringComparer.Ordinal));
    }

    /// <summary>The player's grain was on a host that has died. He himself is connected to another host, which still runs.</summary>
    [Fact]
    public async Task Whom_the_server_knew_at_a_host_that_has_died_comes_back_by_himself()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await ben.Join(anna);
        await hosts.Grains.GetGrain<IPlayer>(ben.Id).AsReference<IGrainManagementExtension>().DeactivateOnIdle();
        hosts.Clock.Advance(TimeSpan.FromSeconds(5));
        while (await ben.Hear() != $"squad of {anna.Name}, {ben.Name}, led by {anna.Name}") { }
        await anna.Socket.SendPartyData(anna.Squad.Id, OpcodeRequestLoadout, "");
        Assert.Contains($"{anna.Name} says {OpcodeRequestLoadout:D}", await ben.HearAll());
    }

    /// <summary>Once, a player whose squad had just died with its host couldn't log in. He could only try again until the other hosts had noticed it.</summary>
    [Fact]
    public async Task Whose_squad_has_just_died_with_its_host_can_begin_his_game_anew()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await ben.Join(anna);
        LoseOne(typeof(IParty), nameof(IParty.Update));
        await using var again = new TestPlayer(hosts.Address(0), ben.Secret);
        Assert.Equal(0, await Answer.Of(again.Begin()));
        Assert.Null(hosts.BeforeCall);
        await again.Socket.JoinParty(anna.Squad.Id, again: true);
        Assert.Contains($"squad of {anna.Name}, {ben.Name}, led by {anna.Name}", await again.HearAll());
    }

    [Fact]
    public async Task Who_goes_while_the_server_has_a_fault_is_nobodys_opponent()
    {
        await using var anna = await hosts.Enter();
        await using var cleo = await hosts.Enter();
        var ben = await hosts.Enter();
        await Search(ben);
        LoseOne(typeof(IMatchmaker), nameof(IMatchmaker.Withdraw));
        await End(ben);
        await Search(anna);
        await Search(cleo);
        hosts.Clock.Advance(TimeSpan.FromSeconds(1));
        Assert.Equal("match of 2", await anna.Hear());
        Assert.Contains(anna.Match!.Users, user => user.UserId == cleo.Id);

        static Task Search(TestPlayer player) =>
            player.Socket.Search(player.Squad.Id, "+properties.mode:parting", 2, 2, new Dictionary<string, string> { ["mode"] = "parting" });
    }

    private void LoseOne(Type receiver, string call) => hosts.BeforeCall = next =>
    {
        if (next.MethodName != call || next.InterfaceMethod.DeclaringType != receiver) return Task.CompletedTask;
        hosts.BeforeCall = null;
        throw new TimeoutException();
    };

    private async Task End(TestPlayer player)
    {
        await player.DisposeAsync();
        var gone = hosts.Grains.GetGrain<IPlayer>(player.Id);
        await TwoHosts.Until(async () => await gone.Look() == null);

        // This call waits until the player's grain has notified everybody whom it can reach.
        await gone.Leave(hosts.Grains.CreateObjectReference<ILine>(new ClientTests.DeafConnection()));
        Assert.Null(hosts.BeforeCall);
    }
}
