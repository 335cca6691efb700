using System.Diagnostics;
using System.Text.Json;
using Draskel.Online;

namespace Draskel.Headless.Backend;

/// <summary>A single account or address floods the server with requests, in one way after the other, each for <c>length</c>. Other players must not notice
/// it.</summary>
internal sealed class FloodTrial(ServerProcess server, string folder, int seed, TimeSpan length)
{
    private const int Impatient = 8;

    private readonly List<TrialPlayer> _players = [];
    private int _harmful;

    /// <summary>Runs all floods, one after the other. Returns how many of them did harm.</summary>
    public async Task<int> Run()
    {
        var (flooder, victim) = (await Enter(), await Enter());
        await Impatience(victim);
        await Requests(flooder, victim);
        await Statuses(flooder, victim);
        await Texts(flooder, victim);
        await Squads(flooder);
        await Searches(flooder);
        await Wins(flooder);
        await Rooms(flooder);
        await FullRoom(flooder, victim);
        await RoomNames(flooder);
        await Accounts();
        foreach (var player in _players) player.Dispose();
        return _harmful;
    }

    private async Task<TrialPlayer> Enter()
    {
        var player = new TrialPlayer(server.Address, $"flood {seed} player {_players.Count}", 1000 + _players.Count);
        _players.Add(player);
        await player.Enter();
        return player;
    }

    /// <summary>Asks for friendship, takes it back and asks again.</summary>
    private async Task Requests(TrialPlayer flooder, TrialPlayer victim)
    {
        var heard = 0;
        victim.Socket.Notification += notice => Interlocked.Add(ref heard, notice.Code == NotificationCode.FriendRequest ? 1 : 0);
        await Repeat(async () =>
        {
            await flooder.Client.AddFriends([], [victim.Name]);
            await flooder.Client.DeleteFriends(victim.Id);
        });
        Report($"{heard} friend requests heard", heard <= Most(10, TimeSpan.FromMinutes(1)));
    }

    private async Task Rooms(TrialPlayer flooder)
    {
        var inside = await RoomVisitor.EnterAll(server.RelayPort, Enumerable.Range(0, 40).Select(i => (flooder, $"private_{i}")), length);
        Report($"{inside} rooms held by one account", inside <= 1);
    }

    /// <summary>Two players enter the same room. Each of them asks for a room with a single place, to have it for himself. The relay must let both in all the
    /// same.</summary>
    private async Task FullRoom(TrialPlayer flooder, TrialPlayer victim)
    {
        var inside = await RoomVisitor.EnterAll(server.RelayPort, [(flooder, "private_full"), (victim, "private_full")], length);
        Report($"{inside} of 2 players in a room that one of them wants for himself", inside == 2);
    }

    /// <summary>Changes the flooder's status again and again. The victim is his friend, and would be notified each time.</summary>
    private async Task Statuses(TrialPlayer flooder, TrialPlayer victim)
    {
        await victim.Client.AddFriends([], [flooder.Name]);
        await flooder.Client.AddFriends([victim.Id], []);
        await victim.Socket.Follow(flooder.Id);
        var heard = 0;
        var number = 0;
        victim.Socket.StatusPresence += _ => Interlocked.Increment(ref heard);
        await Repeat(() => flooder.Socket.SetStatus($"{number++ % 5}"));
        Report($"{heard} of {number} changes of status heard", heard <= 2 + Most(10, TimeSpan.FromMinutes(1)));
    }

    /// <summary>Sends long messages to the squad's leader, whose connection may be slow.</summary>
    private async Task Texts(TrialPlayer flooder, TrialPlayer victim)
    {
        var invitation = JsonSerializer.Serialize(new { playerId = flooder.Id, partyId = victim.SquadId, version = "" });
        await victim.Client.Call(Procedure.RpcInvitePlayerToParty, invitation);
        await flooder.Socket.JoinParty(victim.SquadId);
        var heard = 0;
        victim.Socket.PartyData += message => Interlocked.Add(ref heard, message.Data.Length);
        var text = $"\"{new string('x', 8000)}\"";
        await Repeat(() => flooder.Socket.SendPartyData(victim.SquadId, PartyMessage.OpcodeRequestReadyStatus, text));
        Report($"{heard / 1000} kB heard of a squad mate", heard <= 100_000);
    }

    /// <summary>Founds squads, and removes from each a player who was never in it.</summary>
    private async Task Squads(TrialPlayer flooder)
    {
        var founded = await Repeat(async () =>
        {
            await flooder.FoundSquad();
            await flooder.Socket.SendPartyData(flooder.SquadId, PartyMessage.OpcodeForceLeave, $$"""{"userID":"{{Guid.NewGuid():n}}"}""");
        });
        Report($"{founded} squads founded by one account", founded <= Most(20, TimeSpan.FromSeconds(10)));
    }

    /// <summary>Starts many searches for other players, each for another raid, so that the server has to remember each search.</summary>
    private async Task Searches(TrialPlayer flooder)
    {
        var begun = await Repeat(() =>
        {
            var query = $"+properties.playDataID:{Guid.NewGuid()}";
            return flooder.Socket.Search(flooder.SquadId, query, 2, 4, new Dictionary<string, string>());
        });
        Report($"{begun} searches of one account", begun <= Most(20, TimeSpan.FromMinutes(1)));
    }

    private async Task Wins(TrialPlayer flooder)
    {
        await Repeat(() => flooder.AddScore(20));
        Report($"a rating of {flooder.Score} without a raid", flooder.Score <= 20 * Most(3, TimeSpan.FromMinutes(5)));
    }

    private async Task RoomNames(TrialPlayer flooder)
    {
        var before = server.Memory;
        var found = await Repeat(() => flooder.Client.FindRelay($"private_{Guid.NewGuid()}" + new string('x', 60_000), "", flooder.Game));
        Report($"{found} rooms with long names placed, {(server.Memory - before) >> 20} MB more memory", found == 0);
    }

    /// <summary>Creates accounts on a server of its own with <c>--new-players</c>: without this option a server doesn't limit the accounts from its own
    /// machine.</summary>
    private async Task Accounts()
    {
        using var strict = new ServerProcess(Path.Combine(folder, "newcomers.db"), "--new-players", "10");
        strict.Start();
        while (!await Come()) await Task.Delay(50);
        var lines = await Task.WhenAll(Enumerable.Range(0, 8).Select(_ => Repeat(async () =>
        {
            if (!await Come()) throw new BackendException(429, "");
        })));
        var made = 1 + lines.Sum();
        Report($"{made} new accounts from one address", made <= 40);    // thirty at once, and ten a minute

        async Task<bool> Come()
        {
            using var stranger = new RawConnection(strict.Address);
            return await stranger.Ask("Login", new { DeviceId = $"flood {Guid.NewGuid()}", Create = true, BackendProtocol.Game, BackendProtocol.Protocol }) == 0;
        }
    }

    /// <summary>Several clients send requests without ever waiting for an answer. The victim, who does wait, must still get his in time.</summary>
    private async Task Impatience(TrialPlayer victim)
    {
        var quiet = await Measure(victim);
        using var end = new CancellationTokenSource();
        var floods = new List<Task>();
        for (var i = 0; i < Impatient; i++)
        {
            var connection = new RawConnection(server.Address);
            _ = await connection.Ask("Login", new { DeviceId = $"flood {seed} impatient {i}", Create = true, BackendProtocol.Game, BackendProtocol.Protocol });
            floods.Add(connection.Pour(JsonSerializer.SerializeToUtf8Bytes(new { n = 1, op = "ReadAccount", a = new { } }), end.Token));
        }

        var loud = await Measure(victim);
        await end.CancelAsync();
        await Task.WhenAll(floods);
        Report($"answers after {quiet.TotalMilliseconds:n1} ms, and {loud.TotalMilliseconds:n1} ms beside {Impatient} players who don't wait for theirs",
            loud < (quiet * 20) + TimeSpan.FromMilliseconds(50));
    }

    private async Task<TimeSpan> Measure(TrialPlayer player)
    {
        var times = new List<TimeSpan>();
        await Repeat(async () =>
        {
            var clock = Stopwatch.StartNew();
            await player.AddScore(-1);
            times.Add(clock.Elapsed);
            await Task.Delay(20);
        });
        times.Sort();
        return times[times.Count / 2];
    }

    /// <summary>How many attempts a limit allows within <c>length</c>. <c>atOnce</c>: how many it allows at once. <c>within</c>: after what time it allows as
    /// many again.</summary>
    private int Most(int atOnce, TimeSpan within) => atOnce + (int)Math.Ceiling(atOnce * (length / within));

    /// <summary>Repeats the attempt for <c>length</c>, and returns how often it succeeded.</summary>
    private async Task<int> Repeat(Func<Task> attempt)
    {
        var done = 0;
        for (var clock = Stopwatch.StartNew(); clock.Elapsed < length;)
        {
            try
            {
                await attempt();
                done++;
            }
            catch (BackendException) { }    // refused
        }
        return done;
    }

    private void Report(string figure, bool isHarmless)
    {
        Console.WriteLine($"{figure}{(isHarmless ? "" : ": too much")}");
        if (!isHarmless) _harmful++;
    }
}
