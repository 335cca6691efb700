using System.Net;

namespace Draskel.Backend.Tests;

/// <summary>Relays that run on their own. These tests move the clock.</summary>
public class RelayRegistrationTests(TwoHosts hosts)
{
    internal sealed class Visitor : IRoomListener, IDisposable
    {
        private readonly RoomClient _client = new(hasThread: false);
        private readonly string _room;
        private string? _answer;

        public Visitor(RelayAccess access, TestPlayer player, string room, ulong rules = 0)
        {
            _room = room;
            _client.Key = player.Game;
            _client.Secret = access.Secret;
            _client.Rules = rules;
            _client.AddListener(this);
            _client.Connect(new() { Address = access.Relay.Address, Port = access.Relay.Port }, player.Id);
        }

        public async Task<string> Answer()
        {
            await TwoHosts.Until(() =>
            {
                _client.Service();
                return Task.FromResult(_answer != null);
            });
            return _answer!;
        }

        public void Dispose() => _client.Disconnect();

        void IRoomListener.OnConnectedToMaster(string region) => _client.JoinOrCreate(new(_room, 9));
        void IRoomListener.OnJoinedRoom() => _answer = "inside";
        void IRoomListener.OnJoinRoomFailed(string? message) => _answer = message;
        void IRoomListener.OnDisconnected(DisconnectCause cause) => _answer ??= cause.ToString();
    }

    /// <summary>After a wrong key, the next attempts from the same network have to wait. Otherwise, an attacker could try a thousand keys a second.</summary>
    [Fact]
    public async Task Whoever_guesses_the_relays_key_has_to_wait_and_a_relay_beside_him_no_longer()
    {
        const string key = "the relays' secret";
        var (guesser, relay) = (new Backend.AcceptedConnection(IPAddress.Parse("203.0.113.7")), new Backend.AcceptedConnection(IPAddress.Parse("203.0.113.7")));
        await Assert.ThrowsAsync<Refused>(() => Ask(guesser, "a guess"));
        var guesses = Enumerable.Range(0, 100).Select(i => Ask(guesser, $"guess {i}")).ToArray();
        var waiting = Ask(relay, key);
        Assert.All([.. guesses, waiting], asked => Assert.False(asked.IsCompleted));
        await Ask(new(IPAddress.Parse("198.51.100.1")), key);

        hosts.Clock.Advance(Subnet.TimeToSpeak);
        await waiting;
        foreach (var guess in guesses) await Assert.ThrowsAsync<Refused>(() => guess);

        // The relay has shown the right key, so the server knows its connection from now on. Its next questions don't have to wait, although wrong keys came
        // from the same network.
        relay.IsKnown = true;
        await Ask(relay, key);

        Task<byte[]> Ask(Backend.AcceptedConnection visitor, string shown) => hosts.LoginHandler.Answer(new MayEnter(shown, Ids.New(), Guid.Empty, "private_1"), 1, visitor);
    }

    [Fact]
    public async Task Players_find_their_room_wherever_it_is()
    {
        // Moves the clock, so that the relays of other tests have been silent for too long to count.
        hosts.Clock.Advance(TimeSpan.FromSeconds(10));
        using var registration = new RelayRegistration(hosts.Address(0), "the relays' secret");
        using var impostor = new BackendClient(new() { Address = hosts.Address(1) });
        using var first = Relay.Start(NoRaids.Rules, 0, isPublic: false, registration.MayEnter, new Region("eu", "127.0.0.1", 0));
        using var second = Relay.Start(NoRaids.Rules, 0, isPublic: false, registration.MayEnter, new Region("eu", "127.0.0.1", 0));
        foreach (var relay in new[] { first, second }) _ = registration.Announce(relay, new("eu", "127.0.0.1", relay.Port));

        // When this question is answered, the server has heard from all relays. The directory of relays listens for a moment longer before it answers.
        Assert.Null(await registration.MayEnter(Ids.New(), default, "private_1"));
        _ = impostor.Connect();
        Assert.Equal(401, await Answer.Of(impostor.Ask(new AnnounceRelay("a guess", new("us", "127.0.0.1", 1), []))));
        hosts.Clock.Advance(TimeSpan.FromSeconds(2));

        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter("Benny");
        await using var stranger = await hosts.Enter();
        await ben.Join(anna);
        Assert.Equal(404, await Answer.Of(ben.FindRelay(anna.Id, "eu")));    // the leader, whose raid it is, has to ask first
        var access = await anna.FindRelay(anna.Id, "eu");
        Assert.Equal(["eu"], (await anna.Client.ListRegions()).Select(region => region.Code));
        var hisWay = await ben.FindRelay(anna.Id, "eu");
        Assert.Equal(access.Relay, hisWay.Relay);
        Assert.NotEqual(access.Relay, (await ben.FindRelay("private_1", "eu")).Relay);    // the emptier one
        Assert.Equal("eu", (await ben.FindRelay("private_2", "us")).Relay.Code);    // that region's relay is off
        Assert.Equal(404, await Answer.Of(stranger.FindRelay(anna.Id, "eu")));    // otherwise, a stranger would choose where her raid is
        Assert.Equal(404, await Answer.Of(stranger.FindRelay($"private_{new string('x', 100)}", "eu")));

        // The server remembers each room that a player asks for, so their number is limited.
        var hisOwnWay = await stranger.FindRelay("private_of_stranger", "eu");
        var answers = new List<long>();
        for (var i = 0; i < 10; i++) answers.Add(await Answer.Of(stranger.FindRelay($"private_of_stranger_{i}", "eu")));
        Assert.Equal([.. Enumerable.Repeat(0L, 9), 429], answers);

        // Wherever the players are, the relay knows which of them belong together, and their leader says what they play.
        var passes = await Task.WhenAll(new[] { anna, ben, stranger }.Select(player => registration.MayEnter(player.Id, player.Game, "private_1")));
        Assert.Equal((true, false), (passes[0]!.Squad == passes[1]!.Squad, passes[1]!.Squad == passes[2]!.Squad));
        Assert.Equal(new Pass(passes[0]!.Squad, IsLed: true, "Benny", anna.Id), await registration.MayEnter(ben.Id, ben.Game, anna.Id));
        await anna.Client.FindRelay(anna.Id, "eu", anna.Game, "rome", isAlone: true);
        await ben.Client.FindRelay(anna.Id, "eu", ben.Game, "desert");
        Assert.Equal(new("rome", 2, IsAlone: true), (await registration.MayEnter(anna.Id, anna.Game, anna.Id))!.Plan);

        using var inside = new Visitor(access, anna, anna.Id);
        Assert.Equal("inside", await inside.Answer());
        using var mate = new Visitor(hisWay, ben, anna.Id);
        Assert.Equal("inside", await mate.Answer());
        using var outsider = new Visitor(hisOwnWay, stranger, anna.Id);
        Assert.Equal("The server knows nothing of this match. Search again.", await outsider.Answer());
        using var thief = new Visitor(access, stranger, anna.Id);
        Assert.Equal("ConnectFailed", await thief.Answer());

        // Questions about players who don't exist must not fill the server's memory.
        var known = await hosts.Count<Player>();
        for (var i = 0; i < 100; i++) Assert.Null(await registration.MayEnter(Ids.New(), default, "private_1"));
        Assert.InRange(await hosts.Count<Player>(), 3, known + 10);

        // The server forgets a player who has gone, but not at once.
        var (gone, game) = (stranger.Id, stranger.Game);
        await stranger.DisposeAsync();
        await TwoHosts.Until(async () => await hosts.Grains.GetGrain<IPlayer>(gone).Look() == null);
        hosts.Clock.Advance(TimeSpan.FromMinutes(4));
        Assert.NotNull(await registration.MayEnter(gone, game, "private_1"));
        hosts.Clock.Advance(TimeSpan.FromMinutes(2));
        await TwoHosts.Until(async () => await registration.MayEnter(gone, game, "private_1") == null);
    }
}
