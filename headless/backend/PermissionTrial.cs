using System.Diagnostics;
using System.Text;
using System.Text.Json;
using Draskel.Online;

namespace Draskel.Headless.Backend;

/// <summary>Players and strangers try many things that they may not do. None of these attempts may succeed, or change other players' data.</summary>
internal sealed class PermissionTrial(Uri address, int relayPort, int seed)
{
    private const string Board = "leaderboard_elo", Somebody = "rights of somebody";

    private readonly Random _random = new(seed);
    private readonly List<(string What, Func<Task<bool>> Try)> _attempts = [];

    /// <summary>The leader and his guest fill their squad. The host is alone in his, and has a friend who isn't online.</summary>
    private TrialPlayer _leader = null!, _guest = null!, _host = null!, _stranger = null!, _friend = null!, _enemy = null!;

    /// <summary>The sleeper has lost her connection, and the heir leads her squad until she is back.</summary>
    private TrialPlayer _sleeper = null!, _heir = null!;
    private long _sleepsSince;

    /// <summary>The host's invitation code from before the host ended the friendship with the enemy.</summary>
    private string _oldCode = "";

    /// <summary>An outdated session and game: their player has logged in again since then.</summary>
    private Session _old = null!;
    private (Guid Game, string Secret) _oldGame = (Guid.NewGuid(), "");

    public async Task<(int Tries, int Through)> Run(int rounds, CancellationToken end)
    {
        var players = Enumerable.Range(0, 8).Select(i => new TrialPlayer(address, $"rights {seed} player {i}", i)).ToArray();
        foreach (var player in players) await player.Enter();
        _leader = players[0];
        _guest = players[1];
        _host = players[2];
        _stranger = players[3];
        _friend = players[4];
        _enemy = players[5];
        _sleeper = players[6];
        _heir = players[7];
        await Prepare();
        AddAccounts();
        await AddFriends();
        AddSquads();
        AddMatches();
        AddStrangers();
        if (relayPort > 0) AddRooms();

        var before = await Describe();
        var tries = 0;
        var through = 0;
        for (var round = 0; round < rounds && (round == 0 || !end.IsCancellationRequested); round++)
        {
            foreach (var (what, attempt) in _attempts.OrderBy(_ => _random.Next()).ToArray())
            {
                tries++;
                if (!await Succeeds(attempt)) continue;
                through++;
                Console.WriteLine($"Got through: {what}");
            }
        }

        var after = await Describe();
        if (before != after) Console.WriteLine($"Changed: {before}\nto: {after}");
        foreach (var player in players) player.Dispose();
        return (tries, through + (before == after ? 0 : 1));
    }

    /// <summary>Whether the attempt got through. An error inside the server counts too, since it is no refusal.</summary>
    private static async Task<bool> Succeeds(Func<Task<bool>> attempt)
    {
        try { return await attempt(); }
        catch (BackendException error) { return error.StatusCode >= 500; }
    }

    private async Task Prepare()
    {
        using (var somebody = new BackendClient(new() { Address = address }))
        {
            _old = await somebody.Login(Somebody);
            if (relayPort > 0) _oldGame.Secret = (await somebody.FindRelay("private_", "", _oldGame.Game)).Secret;
        }

        using (var again = new BackendClient(new() { Address = address })) await again.Login(Somebody);
        await _friend.Client.AddFriends([], [_host.Name]);
        await _host.Client.AddFriends([_friend.Id], []);
        _friend.Dispose();
        // The enemy was the host's friend and in the host's squad, until the host ended both.
        await Meet(_host, _enemy);
        _oldCode = (await _host.Client.ReadAccount()).InviteCode;
        await _host.Client.DeleteFriends(_enemy.Id);
        await _host.Socket.SendPartyData(_host.SquadId, PartyMessage.OpcodeForceLeave, About(_enemy));
        await _enemy.FoundSquad();
        await Meet(_leader, _guest);
        await Meet(_sleeper, _heir);
        _sleeper.Dispose();
        _sleepsSince = Stopwatch.GetTimestamp();
        while (!await Succeeds(() => Leads(_heir, _sleeper.SquadId))) await Task.Delay(10);

        // Checks that the relay lets players in who may enter: otherwise its refusals would prove nothing.
        if (relayPort <= 0) return;
        var inside = await RoomVisitor.EnterAll(relayPort, [(_guest, _leader.Id), (_leader, _leader.Id)], TimeSpan.FromSeconds(3));
        if (inside < 2) throw new InvalidOperationException("The relay lets nobody in.");
    }

    private void AddAccounts()
    {
        Refused("a taken name", () => _stranger.Client.ChangeNames(_leader.Name, _leader.Name));
        Refused("a name that looks like another's", () =>
        {
            var lookalike = _leader.Name.Replace('0', 'O');
            return _stranger.Client.ChangeNames(lookalike, lookalike);
        });
        Refused("a name that isn't one", () => _stranger.Client.ChangeNames("<B>", "<b>"));
        Refused("another's score", () => Score(_stranger, Board, 1, _leader.Id));
        Refused("a score on another board", () => Score(_stranger, "gold", 1, _stranger.Id));
        Refused("a score that no raid gives", () => Score(_stranger, Board, _random.Next(101, int.MaxValue), _stranger.Id));
        Refused("a loss that no raid takes", () => Score(_stranger, Board, -_random.NextInt64(101, long.MaxValue), _stranger.Id));
        Refused("a new board", () => _stranger.Client.Call(Procedure.CreateLeaderboard, """{"id":"gold"}"""));
        string[] bodies =
        [
            "", "null", "[]", "{}", """{"id":1,"playerId":[],"inviterID":{}}""",
            Scored("\"1\""), Scored("1.5"), Scored("1e99"), Scored("null"),
        ];
        foreach (var procedure in Enum.GetValues<Procedure>())
        {
            Refused($"{procedure} with nonsense", () => _stranger.Client.Call(procedure, Nonsense()));
            foreach (var body in bodies)
            {
                if (procedure == Procedure.CreateLeaderboard && body.Contains(Board)) continue;
                Refused($"{procedure} with {body}", () => _stranger.Client.Call(procedure, body));
            }
        }
    }

    /// <summary>A valid request to change the stranger's score, if <c>score</c> is valid.</summary>
    private string Scored(string score) => $$"""{"id":"{{Board}}","ownerId":"{{_stranger.Id}}","score":{{score}}}""";

    private async Task AddFriends()
    {
        Refused("friendship with oneself", () => _stranger.Client.AddFriends([], [_stranger.Name]));
        Refused("accepting what nobody has asked", () => _stranger.Client.AddFriends([_leader.Id], []));
        foreach (var nobody in (string[])["", "\0", $"{_leader.Id}\0", Nonsense()])
        {
            Refused("accepting what is no id", () => _stranger.Client.AddFriends([nobody], []));
            Refused("ending a friendship with what is no id", () => _stranger.Client.DeleteFriends(nobody));
        }
        Refused("friendship for others", () => Befriend(_stranger, _leader.Id, _host.Id));
        Refused("friendship with nobody", () => Befriend(_stranger, _stranger.Id, Guid.NewGuid().ToString("n")));
        var code = (await _host.Client.ReadAccount()).InviteCode;
        Unfriendly("friendship with somebody who has ended it", _enemy, () => Befriend(_enemy, _enemy.Id, _host.Id, code));
        Unfriendly("friendship by an id alone", _stranger, () => Befriend(_stranger, _stranger.Id, _host.Id));
        Unfriendly("friendship by an id and a guess", _stranger, () => Befriend(_stranger, _stranger.Id, _host.Id, Nonsense()));
        Unfriendly("friendship by another's code", _stranger, () => Befriend(_stranger, _stranger.Id, _leader.Id, code));
        Unfriendly("friendship by a link from before somebody was sent off", _stranger, () => Befriend(_stranger, _stranger.Id, _host.Id, _oldCode));
        Effectless("seeing whether a stranger is online", async () => (await _stranger.Client.ReadUsers(_leader.Id))[0].Online);
        Effectless("following a stranger", async () => (await _stranger.Socket.Follow(_leader.Id, _guest.Id)).Count > 0);
    }

    private void AddSquads()
    {
        Refused("joining a full squad", () => _host.Socket.JoinParty(_leader.SquadId));
        Refused("joining a squad uninvited", () => _stranger.Socket.JoinParty(_host.SquadId));
        Refused("coming back after being sent away", () => _enemy.Socket.JoinParty(_host.SquadId));
        Refused("founding the squad again from which one was sent away", () => _enemy.Socket.JoinParty(_host.SquadId, again: true));

        Effectless("sending away a leader whose connection is lost", async () =>
        {
            // The server keeps the sleeper's place in the squad for five minutes. After that, the attempt would prove nothing, so it is skipped.
            if (Stopwatch.GetElapsedTime(_sleepsSince) > TimeSpan.FromMinutes(4)) return false;
            await Say(_heir, _sleeper.SquadId, 10, About(_sleeper));
            return true;
        });
        Refused("a squad for more than two", () => _stranger.Socket.CreateParty(true, 9));
        Refused("inviting into another's squad", () => Invite(_stranger, _host.Id, _leader.SquadId));
        Refused("inviting into a full squad", () => Invite(_leader, _host.Id, _leader.SquadId));
        Refused("inviting a stranger", () => Invite(_stranger, _host.Id, _stranger.SquadId));
        foreach (var opCode in (long[])[1, 2, 3, 5, 6, 10]) Refused($"a guest's {opCode}", () => Say(_guest, opCode, About(_leader)));
        foreach (var opCode in (long[])[4, 9, 20])
        {
            Refused($"a guest's {opCode} for the leader", () => Say(_guest, opCode, About(_leader)));
            Refused($"a leader's {opCode} for the guest", () => Say(_leader, opCode, About(_guest)));
            Refused($"{opCode} with nonsense", () => Say(_guest, opCode, Nonsense()));
        }

        for (var opCode = 0; opCode <= 23; opCode++)
        {
            var said = opCode;
            Refused($"a stranger's {opCode}", () => Say(_stranger, said, About(_stranger)));
        }
        foreach (var opCode in (long[])[0, 11, 19, 23, -1, long.MaxValue]) Refused($"an unknown {opCode}", () => Say(_leader, opCode, ""));
        Refused("words without an end", () => Say(_leader, 5, new string('x', _random.Next(8193, 50000))));
    }

    private void AddMatches()
    {
        Refused("a guest's search", () => Search(_guest, _leader.SquadId));
        Refused("a search for another's squad", () => Search(_stranger, _leader.SquadId));
        Refused("a search for more than a raid holds", () =>
            _stranger.Socket.Search(_stranger.SquadId, "", 1000, 1000, new Dictionary<string, string>()));
        Refused("coming online again and again", () => _stranger.Socket.SetStatus(""));
        Refused("ending another's search", () => _stranger.Socket.CancelSearch(new(_leader.SquadId, Guid.NewGuid().ToString("n"))));
        Refused("choosing where a leader's raid is", () => _stranger.Client.FindRelay(_leader.Id, "local", _stranger.Game));
        Refused("a place for a match that isn't", () => _stranger.Client.FindRelay(Guid.NewGuid().ToString("n"), "", _stranger.Game));
        Refused("a place for a room without an end", () =>
            _stranger.Client.FindRelay("private_" + new string('x', _random.Next(100, 60_000)), "", _stranger.Game));
        Refused("a match without having been found", () => _stranger.Socket.JoinMatch(new(Guid.NewGuid().ToString("n"), "", "", "", [])));
    }

    /// <summary>Requests without a login, with another player's token, or with nonsense.</summary>
    private void AddStrangers()
    {
        string[] operations =
        [
            "Logout", "ReadAccount", "ChangeNames", "ReadUsers", "ListFriends", "AddFriends", "DeleteFriends", "ReadRank", "Call",
            "ListRegions", "FindRelay", "Open", "Close", "SetStatus", "Follow", "CreateParty", "JoinParty", "LeaveParty", "SendPartyData",
            "Search", "CancelSearch", "JoinMatch",
        ];
        foreach (var operation in operations) Raw($"{operation} without a login", connection => connection.Ask(operation, Everything()));
        Raw("another game", connection => connection.Ask("Login", new { DeviceId = "rights of nobody", Create = true, Game = "chess", BackendProtocol.Protocol }));
        Raw("another version", connection => connection.Ask("Login", new { DeviceId = "rights of nobody", Create = true, BackendProtocol.Game, Protocol = 0 }));
        Raw("a short device id", connection => connection.Ask("Login", Greeting("short")));
        Raw("a device that nobody knows", connection => connection.Ask("Login", new { DeviceId = Nonsense(), Create = false, BackendProtocol.Game, BackendProtocol.Protocol }));
        Raw("a relay without its key", connection =>
            connection.Ask("AnnounceRelay", new { Key = "", Relay = new { Code = "eu", Address = "evil", Port = 1 }, Rooms = (string[])["a"] }));
        Raw("a question of a relay without its key", connection =>
            connection.Ask("MayEnter", new { Key = Nonsense(), UserId = _leader.Id, _leader.Game, Room = "private_" }));
        Raw("random bytes", connection => connection.Send(Bytes(_random.Next(1, 2000))));
        Raw("too many bytes", connection => connection.Send(Bytes(_random.Next(65537, 200000))));
        foreach (var (whose, token) in Tokens())
        {
            Raw($"{whose} token", async connection =>
            {
                await LogIn(connection);
                return await connection.Ask("Open", new { Token = token(), AppearOnline = true, Language = "en" });
            });
        }
        foreach (var operation in operations.Except(["Logout", "ReadAccount", "ListRegions", "Close"]))
        {
            Raw($"{operation} with nonsense", async connection =>
            {
                await LogIn(connection);
                return await connection.Ask(operation, new { Nonsense = Nonsense() });
            });
        }
    }

    private void AddRooms()
    {
        foreach (var (whose, user, game, secret) in Secrets())
        {
            Effectless($"a private room with {whose} secret", async () =>
                await RoomVisitor.Enter(relayPort, user, game, await secret(), "private_1"));
            Effectless($"the leader's room with {whose} secret", async () =>
                await RoomVisitor.Enter(relayPort, _guest.Id, game, await secret(), _leader.Id));
        }
        Effectless("the leader's room for a stranger", () => Enter(_stranger, _leader.Id));
        Effectless("a guest's room", () => Enter(_leader, _guest.Id));
        Effectless("a match's room", () => Enter(_leader, Guid.NewGuid().ToString("n")));

        async Task<bool> Enter(TrialPlayer player, string room) =>
            await RoomVisitor.Enter(relayPort, player.Id, player.Game, await player.AskForSecret(), room);
    }

    private IEnumerable<(string Whose, string UserId, Guid Game, Func<Task<string>> Secret)> Secrets() =>
    [
        ("no", _stranger.Id, _stranger.Game, () => Task.FromResult("")),
        ("a wrong", _stranger.Id, _stranger.Game, () => Task.FromResult(Nonsense())),
        ("somebody else's", _leader.Id, _leader.Game, _stranger.AskForSecret),
        ("an old game's", _old.UserId, _oldGame.Game, () => Task.FromResult(_oldGame.Secret)),
    ];

    private IEnumerable<(string Whose, Func<string> Token)> Tokens() =>
    [
        ("no", () => ""),
        ("a wrong", Nonsense),
        ("somebody else's", () => _leader.Client.Session!.Token),
        ("an almost right", () => $"{_leader.Id}.{Guid.NewGuid():n}"),
        ("an old", () => _old.Token),
    ];

    private void Refused(string what, Func<Task> attempt) => _attempts.Add((what, async () =>
    {
        await attempt();
        return true;
    }));

    /// <summary>Adds an attempt to gain a friend without the other player's consent. The server may accept the request, but the player must have no friend
    /// afterwards.</summary>
    private void Unfriendly(string what, TrialPlayer player, Func<Task> attempt) => Effectless(what, async () =>
    {
        try { await attempt(); }
        catch (BackendException error) when (error.StatusCode < 500) { }
        return (await player.Client.ListFriends(0, 30)).Count > 0;
    });

    /// <summary>Adds an attempt that the server needn't refuse, as long as it reveals and changes nothing. <c>attempt</c> returns true if the server did reveal
    /// or change something.</summary>
    private void Effectless(string what, Func<Task<bool>> attempt) => _attempts.Add((what, attempt));

    private void Raw(string what, Func<RawConnection, Task<long>> attempt) => _attempts.Add((what, async () =>
    {
        using var connection = new RawConnection(address);
        return await attempt(connection) is 0 or >= 500;
    }));

    /// <summary>The data of the leader, his guest and the host, as text. No forbidden request may change it.</summary>
    private async Task<string> Describe()
    {
        var text = new StringBuilder();
        foreach (var player in (TrialPlayer[])[_leader, _guest, _host])
        {
            var friends = await player.Client.ListFriends(0, 30);
            var rank = await player.Client.ReadRank(Board, player.Id);
            var user = (await player.Client.ReadAccount()).User;
            text.Append($"{user}, {friends.Count} friends, {string.Concat(rank)}, {player.Sees(_leader)} {player.Sees(_guest)}; ");
        }
        return text.ToString();
    }

    private string Nonsense() => Convert.ToBase64String(Bytes(_random.Next(10, 60)));

    private byte[] Bytes(int count)
    {
        var bytes = new byte[count];
        _random.NextBytes(bytes);
        return bytes;
    }

    private static async Task LogIn(RawConnection connection)
    {
        if (await connection.Ask("Login", Greeting(Somebody)) != 0) throw new InvalidOperationException("The login failed.");
    }

    private static object Greeting(string device) => new { DeviceId = device, Create = true, BackendProtocol.Game, BackendProtocol.Protocol };

    /// <summary>Valid arguments for all operations in one object.</summary>
    private object Everything() => new
    {
        _leader.Client.Session!.Token, Username = "INTRUDER", DisplayName = "Intruder",
        Ids = (string[])[_leader.Id], State = 0, Limit = 30, Cursor = "", Usernames = (string[])[],
        Board, Owner = _leader.Id, Procedure = "createLeaderboard", Json = $$"""{"id":"{{Board}}"}""",
        Room = "private_", Region = "local", Key = _stranger.Game, AppearOnline = true, Language = "en",
        Status = "4", UserIds = (string[])[_leader.Id], Open = true, MaxSize = 2, PartyId = _leader.SquadId, Again = true, OpCode = 5, Text = "",
        Query = "", MinCount = 2, MaxCount = 9, Properties = new Dictionary<string, string>(), Ticket = "", MatchId = "",
    };

    private static string About(TrialPlayer player) => JsonSerializer.Serialize(new { userID = player.Id, ready = true });

    private Task Say(TrialPlayer player, long opCode, string text) => Say(player, _leader.SquadId, opCode, text);

    /// <summary>Succeeds if the player leads the squad. It tries to choose the raid, which the server allows only to a leader.</summary>
    private static async Task<bool> Leads(TrialPlayer player, string squad)
    {
        await Say(player, squad, 5, "");
        return true;
    }

    private static Task Say(TrialPlayer player, string squad, long opCode, string text) =>
        player.Socket.SendPartyData(squad, (PartyMessage)opCode, text);

    private static Task Score(TrialPlayer player, string board, long change, string owner) =>
        player.Client.Call(Procedure.AddScoreToLeaderboard, JsonSerializer.Serialize(new { id = board, score = change, ownerId = owner }));

    private static Task Befriend(TrialPlayer player, string inviter, string invited, string code = "") =>
        player.Client.Call(Procedure.RpcForceFriendship, JsonSerializer.Serialize(new { inviterID = inviter, invitedID = invited, code }));

    private static async Task Meet(TrialPlayer host, TrialPlayer guest)
    {
        await guest.Client.AddFriends([], [host.Name]);
        await host.Client.AddFriends([guest.Id], []);
        await Invite(host, guest.Id, host.SquadId);
        await guest.Socket.JoinParty(host.SquadId);
    }

    private static Task Invite(TrialPlayer player, string friend, string squad)
    {
        var invitation = JsonSerializer.Serialize(new { playerId = friend, partyId = squad, playID = "desert", version = "1" });
        return player.Client.Call(Procedure.RpcInvitePlayerToPlay, invitation);
    }

    private static Task Search(TrialPlayer player, string squad) => player.Socket.Search(squad, "", 2, 9, new Dictionary<string, string>());
}
