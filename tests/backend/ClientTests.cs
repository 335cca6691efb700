using System.Net;
using System.Net.WebSockets;
using System.Text;

namespace Draskel.Backend.Tests;

/// <summary>What a game notices of its own connection.</summary>
public class ClientTests(TwoHosts hosts)
{
    internal sealed class DeafConnection : ILine
    {
        public Task Send(long number, byte[] message) => Task.CompletedTask;
        public Task Close(bool isElsewhere, long last) => Task.CompletedTask;
    }

    [Fact]
    public async Task A_reload_leaves_nothing_behind()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await anna.Befriend(ben);
        await ben.Socket.Follow(anna.Id);
        var asked = Enumerable.Range(0, 50).Select(_ => anna.Client.ReadAccount()).ToArray();
        await using var again = await hosts.Enter(of: anna);
        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => Task.WhenAll(asked));
        await again.Client.AddFriends([], [ben.Name]);
        Assert.Equal(anna.Id, again.Id);
        Assert.Empty(anna.HeardSoFar());
        Assert.DoesNotContain(await ben.HearAll(), news => news.Contains("leaves"));    // she was online all the time
    }

    [Fact]
    public async Task Who_logs_in_elsewhere_ends_the_first_game()
    {
        await using var anna = await hosts.Enter();
        using var elsewhere = new ClientWebSocket();
        elsewhere.Options.CollectHttpResponseDetails = true;
        await elsewhere.ConnectAsync(hosts.Address(0), CancellationToken.None);
        var server = ServerProof.Read(elsewhere.HttpResponseHeaders![ServerProof.Header].Single(), ServerProof.NoCertificate)!;
        Assert.Equal(server, anna.Client.Server);
        var greeting = BackendProtocol.Request(1, new Login(PlayerId.At(server, anna.Secret), true, BackendProtocol.Game, BackendProtocol.Protocol));
        await elsewhere.SendAsync(greeting, WebSocketMessageType.Text, true, CancellationToken.None);
        Assert.Equal("error: You have logged in somewhere else.", await anna.Hear());
        Assert.False(anna.Socket.CanSpeak);
        await Assert.ThrowsAsync<BackendUnreachableException>(anna.Client.ReadAccount);
    }

    /// <summary>A laptop may have been left at home asleep, while its player goes on at another computer. When it wakes up, its game must not end his session
    /// there.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task A_game_that_was_asleep_throws_nobody_out_of_another_one(bool beginsAnew)
    {
        await using var asleep = new TestPlayer(hosts.Address(0), $"device asleep {beginsAnew}");
        await asleep.Login($"Sleeper {(beginsAnew ? 1 : 2)}");
        hosts.BeforeCall = call => call.MethodName == nameof(ILine.Close) ? throw new TimeoutException() : Task.CompletedTask;
        await using var awake = new TestPlayer(hosts.Address(1), asleep.Secret);
        await awake.Begin();
        hosts.BeforeCall = null;

        await using var reloaded = new TestPlayer(hosts.Address(0), asleep.Secret);
        if (beginsAnew) Assert.Equal(401, await Answer.Of(reloaded.Begin()));
        else
        {
            // Breaks the connection: the server closes it, because the message is larger than any request.
            await Assert.ThrowsAsync<BackendUnreachableException>(
                () => asleep.Socket.SendPartyData(asleep.Squad.Id, OpcodeRequestLoadout, new string('x', BackendProtocol.LargestRequest)));
            Assert.Equal(("reconnecting", "error: You have logged in somewhere else."), (await asleep.Hear(), await asleep.Hear()));
        }
        Assert.Equal(["connected"], await awake.HearAll());

        await using var asked = new TestPlayer(hosts.Address(0), asleep.Secret);
        await asked.Begin();
        Assert.Equal("error: You have logged in somewhere else.", await awake.Hear());
    }

    /// <summary>If a player has played without the server, his game looks for it later, and logs in by itself.</summary>
    [Fact]
    public async Task A_game_that_logs_in_by_itself_gets_in_only_while_its_player_is_in_no_other()
    {
        await using var playing = new TestPlayer(hosts.Address(0), "device of two computers");
        await playing.Login("Two Computers");
        await using var second = new TestPlayer(hosts.Address(1), playing.Secret);
        Assert.Equal(401, await Answer.Of(second.Client.Login(playing.Secret, isAutomatic: true)));
        Assert.Empty(await playing.HearAll());

        // The player has gone to the second computer, and the first one was asleep.
        var (player, last) = (hosts.Grains.GetGrain<IPlayer>(playing.Id), playing.Client.Session!.Since);
        playing.Client.Dispose();
        await TwoHosts.Until(async () => !await player.HasLine());
        await using var later = new TestPlayer(hosts.Address(1), playing.Secret);
        await later.Client.Login(playing.Secret, isAutomatic: true);
        await later.Begin();
        Assert.Null(await player.Enter(hosts.Grains.CreateObjectReference<ILine>(new DeafConnection()), playing.Name, last));
        Assert.Equal(["connected"], await later.HearAll());
    }

    [Fact]
    public async Task Whose_server_never_stops_talking_hears_only_so_much_of_it()
    {
        await using var anna = await hosts.Enter();
        var player = hosts.Grains.GetGrain<IPlayer>(anna.Id);
        var news = BackendProtocol.Event(new Notification(NotificationCode.PlayInvitation, anna.Id, ""));
        var heard = new List<string>();
        while (!heard.Exists(static word => word.StartsWith("error", StringComparison.Ordinal)))
        {
            await Task.WhenAll(Enumerable.Range(0, 200).Select(_ => player.Tell(news)));
            heard.AddRange(anna.HeardSoFar());
            Assert.True(heard.Count < 10_000, "She hears all of it.");
        }

        Assert.Contains("more than a game can take in", heard[^1]);
        await Assert.ThrowsAsync<BackendUnreachableException>(anna.Client.ReadAccount);
    }

    /// <summary>A player has started a second game, and the first one may not have been notified yet. Its requests must change nothing.</summary>
    [Fact]
    public async Task What_the_first_game_still_says_changes_nothing()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await ben.Befriend(anna);
        var (player, first) = (hosts.Grains.GetGrain<IPlayer>(anna.Id), hosts.Grains.CreateObjectReference<ILine>(new DeafConnection()));
        await player.Enter(first, anna.Name);

        // Anna's first game has to notice first that its connection was replaced.
        await TwoHosts.Until(() => Task.FromResult(anna.Client.IsLost));
        await using var second = await hosts.Enter(of: anna);
        foreach (var request in (ClientRequest[])[new LeaveParty(second.Squad.Id), new Close(), new Logout()])
            Assert.Null(await player.Request(first, BackendProtocol.Request(1, request)));
        await ben.Invite(second);
        Assert.StartsWith("notice 11 ", Assert.Single(await second.HearAll()));
        Assert.Equal(0, await Answer.Of(second.Socket.SendPartyData(second.Squad.Id, OpcodeSetSelectedRaid, "")));
    }

    /// <summary>The server reads no further requests from a client that doesn't take its answers. Otherwise, such a client would hold up all others.</summary>
    [Fact]
    public async Task Whoever_takes_no_answers_is_read_no_further()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await using var cleo = await hosts.Enter();
        var (player, read, taken) = (hosts.Grains.GetGrain<IPlayer>(anna.Id).GetGrainId(), 0, new TaskCompletionSource());
        hosts.BeforeCall = call =>
        {
            if (call.TargetId == player && call.MethodName == nameof(IPlayer.Request)) Interlocked.Increment(ref read);
            return call.SourceId == player && call.MethodName == nameof(ILine.Send) ? taken.Task : Task.CompletedTask;
        };
        var asked = Enumerable.Range(0, 20).Select(_ => anna.Client.ReadAccount()).ToArray();
        await TwoHosts.Until(() => Task.FromResult(read >= 4));

        // Gives both hosts enough time to read on.
        for (var i = 0; i < 20; i++) await Task.WhenAll(ben.HearAll(), cleo.HearAll());
        Assert.Equal(4, read);
        taken.SetResult();
        await Task.WhenAll(asked);
        hosts.BeforeCall = null;
    }

    /// <summary>The server refuses connections from web pages. Otherwise, any page in a player's browser could use the server on his machine.</summary>
    [Fact]
    public async Task A_web_page_gets_no_line()
    {
        using var page = new ClientWebSocket();
        page.Options.SetRequestHeader("Origin", "https://example.com");
        page.Options.CollectHttpResponseDetails = true;
        await Assert.ThrowsAsync<WebSocketException>(() => page.ConnectAsync(hosts.Address(0), CancellationToken.None));
        Assert.Equal(HttpStatusCode.Forbidden, page.HttpStatusCode);
    }

    [Theory]
    [InlineData("nonsense")]
    [InlineData("""{"n":"one","op":"ReadAccount","a":{}}""")]
    public async Task A_stranger_whom_nobody_can_read_is_told_so(string words)
    {
        using var stranger = new ClientWebSocket();
        await stranger.ConnectAsync(hosts.Address(0), CancellationToken.None);
        await stranger.SendAsync(Encoding.UTF8.GetBytes(words), WebSocketMessageType.Text, true, CancellationToken.None);
        var answer = new byte[512];
        var told = await stranger.ReceiveAsync(answer, CancellationToken.None);
        Assert.Contains("Please update the game", Encoding.UTF8.GetString(answer, 0, told.Count));
    }

    [Fact]
    public async Task Whoever_takes_up_his_line_while_the_server_is_busy_stays_in_his_squad()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await ben.Join(anna);
        hosts.BeforeHeIsIn = () => throw new TimeoutException();
        // Breaks the connection: the server closes it, because the message is larger than any request.
        await Assert.ThrowsAsync<BackendUnreachableException>(() => ben.Socket.SendPartyData(anna.Squad.Id, OpcodeRequestLoadout, new string('x', BackendProtocol.LargestRequest)));
        string heard;
        do heard = await ben.Hear();
        while (!heard.StartsWith("squad of", StringComparison.Ordinal));
        Assert.Equal($"squad of {anna.Name}, {ben.Name}, led by {anna.Name}", heard);
    }

    /// <summary>The relay asks the server about a player who is on his way into a raid. Once, a player whose connection broke at that moment was refused, and
    /// lost the match.</summary>
    [Fact]
    public async Task Whoever_takes_up_his_line_may_still_enter_his_raid()
    {
        await using var anna = await hosts.Enter();
        Assert.NotNull(await anna.MayEnter(hosts.Grains, "private_1"));
        await Assert.ThrowsAsync<BackendUnreachableException>(
            () => anna.Socket.SendPartyData(anna.Squad.Id, OpcodeRequestLoadout, new string('x', BackendProtocol.LargestRequest)));
        while (await anna.Hear() != "connected") { }
        var player = hosts.Grains.GetGrain<IPlayer>(anna.Id);
        Assert.NotNull(await player.MayEnter(anna.Game, "private_1"));

        // A new login comes from another game, which has a key of its own.
        await using var again = await hosts.Enter(of: anna);
        Assert.Null(await player.MayEnter(anna.Game, "private_1"));
    }

    /// <summary>What a game sends while it isn't connected must fail. It used to arrive after the reconnection: a player counted as "ready" though his own game
    /// had forgotten it, and his squad played without him.</summary>
    [Fact]
    public async Task What_is_said_without_a_line_is_never_heard()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await ben.Join(anna);
        var (id, said) = (anna.Squad.Id, new List<Task>());
        anna.Socket.Reconnecting += () => said.AddRange(
            anna.Socket.SendPartyData(id, OpcodeRequestLoadout, ""), anna.Socket.Search(id, "", 2, 8, new Dictionary<string, string>()));
        // Breaks the connection: the server closes it, because the message is larger than any request.
        await Assert.ThrowsAsync<BackendUnreachableException>(() => anna.Socket.SendPartyData(id, OpcodeRequestLoadout, new string('x', BackendProtocol.LargestRequest)));
        while (await anna.Hear() != "connected") { }
        foreach (var word in said) await Assert.ThrowsAsync<BackendUnreachableException>(() => word);
        Assert.Equal(2, said.Count);
        Assert.DoesNotContain($"{anna.Name} says 21", await ben.HearAll());
        Assert.Equal(0, await Answer.Of(anna.Socket.SendPartyData(id, OpcodeRequestLoadout, "")));
        Assert.Contains($"{anna.Name} says 21", await ben.HearAll());
    }

    [Fact]
    public async Task Whose_line_breaks_while_he_asks_for_a_full_squad_stays_in_his_own()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await using var cleo = await hosts.Enter();
        await using var dora = await hosts.Enter();
        await ben.Join(anna);
        await dora.Join(cleo);
        var tooMuch = ben.Socket.SendPartyData(anna.Squad.Id, OpcodeRequestLoadout, new string('x', BackendProtocol.LargestRequest));
        Assert.Equal(409, await Answer.Of(ben.Socket.JoinParty(cleo.Squad.Id)));
        await Assert.ThrowsAsync<BackendUnreachableException>(() => tooMuch);
        Assert.Equal(0, await Answer.Of(ben.Socket.SendPartyData(anna.Squad.Id, OpcodeRequestLoadout, "")));
    }

    [Fact]
    public async Task Who_closes_his_game_is_gone_and_hears_nothing_of_it()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await anna.Befriend(ben);
        await ben.Socket.Follow(anna.Id);
        await ben.Join(anna);
        await anna.Socket.Close();
        Assert.Equal([$"squad: {anna.Name} is lost", $"{ben.Name} leads", $"{anna.Name} leaves"], await ben.HearAll());
        await anna.Client.Logout();
        Assert.Empty(anna.HeardSoFar());
    }
}
