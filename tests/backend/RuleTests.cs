using System.Net;
using System.Net.WebSockets;
using System.Text;
using Microsoft.Extensions.Logging.Abstractions;
using Microsoft.Extensions.Time.Testing;

namespace Draskel.Backend.Tests;

/// <summary>What players may do, and what they read when they may not.</summary>
public class RuleTests(TwoHosts hosts)
{
    [Theory]
    [InlineData("NEW NAME", "New Name", 0)]
    [InlineData("NEW_NAME 2", "new_name 2", 0)]
    [InlineData("TAKEN SOIL", "taken soil", 409)]
    [InlineData("TAKEN S0LL", "taken s0ll", 409)]    // looks the same at a glance
    [InlineData("New name", "New name", 400)]    // not in capitals
    [InlineData("ABC", "Abc", 400)]
    [InlineData("    ", "    ", 400)]
    [InlineData("TWIN  ANNA", "Twin  anna", 400)]    // nobody could tell them apart from Twin anna
    [InlineData("TWIN ANNA ", "Twin anna ", 400)]
    [InlineData(" TWIN ANNA", " Twin anna", 400)]
    [InlineData("A-HYPHEN", "a-hyphen", 400)]
    [InlineData("A23456789012345678901", "a23456789012345678901", 400)]
    public async Task A_player_chooses_a_name(string username, string displayName, int refusal)
    {
        await using var player = await hosts.Enter();
        await using var other = await hosts.Enter();
        await Answer.Of(other.Client.ChangeNames("TAKEN SOIL", "Taken soil"));    // refused if the player of another row has it already
        Assert.Equal(refusal, await Answer.Of(player.Client.ChangeNames(username, displayName)));
        if (refusal > 0) return;
        Assert.Equal(0, await Answer.Of(player.Client.ChangeNames(username, displayName)));    // the player's own name isn't taken
        Assert.Equal(displayName, (await player.Client.ReadAccount()).User.DisplayName);
    }

    [Fact]
    public async Task Nobody_tries_names_without_end()
    {
        await using var player = await hosts.Enter();
        var answers = new List<long>();
        for (var i = 0; i < 20; i++) answers.Add(await Answer.Of(player.Client.ChangeNames(player.Name, player.Name)));
        Assert.Equal([.. Enumerable.Repeat(0L, 19), 429], answers);    // the player has already chosen a name at his login
    }

    [Fact]
    public async Task Twins_from_older_days_keep_their_names()
    {
        var folder = Directory.CreateTempSubdirectory("draskel-").FullName;
        await using (var store = new Store(Path.Combine(folder, "players.db")))
        {
            var accounts = new Accounts(store);
            var twins = new List<(string Id, string Name)>();
            foreach (var name in (string[])["OLD ILLICH", "OLD LLLICH"])
            {
                var id = (await accounts.Login($"device of {name}", true, IPAddress.Loopback, () => true)).Id;
                await store.Write("UPDATE account SET username = @name WHERE id = @id", ("name", name), ("id", id));
                twins.Add((id, name));
            }
            foreach (var (id, name) in twins) await accounts.Rename(id, name, name.ToLowerInvariant());
            await Assert.ThrowsAsync<Refused>(() => accounts.Rename(twins[0].Id, "0LD ILLICH", "0ld Illich"));
        }
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>If the disk is full when a player leaves, the database still has him in the squad. After a restart he could lead it.</summary>
    [Fact]
    public async Task Who_has_left_a_squad_is_struck_off_as_soon_as_the_database_takes_changes_again()
    {
        var folder = Directory.CreateTempSubdirectory("draskel-").FullName;
        await using (var store = new Store(Path.Combine(folder, "players.db")))
        {
            var clock = new FakeTimeProvider();
            var squads = new LastSquads(store, clock, NullLogger<LastSquads>.Instance);
            foreach (var player in (string[])["anna", "ben", "pest"]) await squads.Keep("squad", player, 1);
            await store.Write("CREATE TRIGGER full BEFORE DELETE ON squad BEGIN SELECT RAISE(FAIL, 'full'); END");
            foreach (var player in (string[])["ben", "pest"]) await squads.Forget("squad", player);
            await squads.Keep("squad", "ben", 2);    // Ben is back
            await store.Write("DROP TRIGGER full");
            await TwoHosts.Until(async () =>
            {
                clock.Advance(TimeSpan.FromSeconds(10));
                return (await squads.Read("squad")).Count == 2;
            });
            Assert.Equal([("anna", 1L), ("ben", 2)], (await squads.Read("squad")).Order());
        }
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public async Task Whoever_talked_much_before_the_clock_was_set_back_may_go_on()
    {
        await using var player = await hosts.Enter();
        for (var i = 0; i < 20; i++) await player.Socket.SendPartyData(player.Squad.Id, OpcodeSetSelectedRaid, "");
        Assert.Equal(429, await Answer.Of(player.Socket.SendPartyData(player.Squad.Id, OpcodeSetSelectedRaid, "")));
        hosts.Clock.SetBy = TimeSpan.FromHours(-1);
        hosts.Clock.Advance(TimeSpan.FromSeconds(1));
        try { Assert.Equal(0, await Answer.Of(player.Socket.SendPartyData(player.Squad.Id, OpcodeSetSelectedRaid, ""))); }
        finally { hosts.Clock.SetBy = default; }
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(2, false)]
    [InlineData(3, false)]
    [InlineData(4, true)]
    [InlineData(5, false)]
    [InlineData(6, false)]
    [InlineData(7, true)]
    [InlineData(8, true)]
    [InlineData(9, true)]
    [InlineData(10, false)]
    [InlineData(11, null)]
    [InlineData(20, true)]
    [InlineData(21, true)]
    [InlineData(22, true)]
    [InlineData(0, null)]
    public async Task A_guest_may_say(long opCode, bool? allowed)
    {
        await using var leader = await hosts.Enter();
        await using var guest = await hosts.Enter();
        await guest.Join(leader);
        var text = $$"""{"userID":"{{guest.Id}}"}""";
        var answer = await Answer.Of(guest.Socket.SendPartyData(leader.Squad.Id, (PartyMessage)opCode, text));
        Assert.Equal(allowed == null ? 400 : allowed.Value ? 0 : 403, answer);
        Assert.Equal(allowed == true ? [$"{guest.Name} says {opCode} {text}"] : [], await leader.HearAll());
    }

    [Theory]
    [InlineData(4)]
    [InlineData(9)]
    [InlineData(20)]
    public async Task Nobody_speaks_for_somebody_else(long opCode)
    {
        await using var leader = await hosts.Enter();
        await using var guest = await hosts.Enter();
        await guest.Join(leader);
        Assert.Equal(403, await Answer.Of(guest.Socket.SendPartyData(leader.Squad.Id, (PartyMessage)opCode, $$"""{"userID":"{{leader.Id}}"}""")));
        Assert.Equal(403, await Answer.Of(guest.Socket.SendPartyData(leader.Squad.Id, (PartyMessage)opCode, "")));
        foreach (var nonsense in (string[])[$$"""{"userID":"{{guest.Id}}","userID":"{{leader.Id}}"}""", """{"userID":"\ud800"}"""])
            Assert.Equal(400, await Answer.Of(guest.Socket.SendPartyData(leader.Squad.Id, (PartyMessage)opCode, nonsense)));
    }

    [Theory]
    [InlineData("""{"id":"leaderboard_elo"}""")]
    [InlineData("""{"id":"leaderboard_elo","score":"1","ownerId":"somebody"}""")]
    [InlineData("""{"id":"leaderboard_elo","score":1.5,"ownerId":"somebody"}""")]
    [InlineData("""{"id":{},"playerId":7,"inviterID":null}""")]
    [InlineData("""{"id":"\ud800","playerId":"\ud800","inviterID":"\ud800"}""")]    // half a surrogate pair
    [InlineData("[]")]
    [InlineData("")]
    public async Task A_procedure_that_is_called_with_nonsense_says_so(string body)
    {
        await using var player = await hosts.Enter();
        foreach (var procedure in Enum.GetValues<Procedure>().Where(procedure => procedure != Procedure.CreateLeaderboard || !body.Contains("elo")))
            Assert.Equal(400, await Answer.Of(player.Client.Call(procedure, body)));
    }

    /// <summary>The server refuses malformed requests, both before the login and after it.</summary>
    [Theory]
    [InlineData("""{"n":2,"op":"\ud800","a":{}}""")]
    [InlineData("""{"n":2,"op":"CreateParty","a":{"Open":true,"MaxSize":"\ud800"}}""")]
    [InlineData("""{"n":2,"op":7}""")]
    public async Task Whoever_writes_nonsense_reads_that_nobody_understands_it(string nonsense)
    {
        foreach (var hasLoggedIn in (bool[])[false, true])
        {
            using var socket = new ClientWebSocket();
            await socket.ConnectAsync(hosts.Address(0), CancellationToken.None);
            var login = new Login("device of nonsense", true, BackendProtocol.Game, BackendProtocol.Protocol);
            if (hasLoggedIn) await Ask(socket, Encoding.UTF8.GetString(BackendProtocol.Request(1, login)));
            Assert.Contains("\"Code\":400", await Ask(socket, nonsense));
        }

        static async Task<string> Ask(ClientWebSocket socket, string message)
        {
            var answer = new byte[4096];
            await socket.SendAsync(Encoding.UTF8.GetBytes(message), WebSocketMessageType.Text, true, CancellationToken.None);
            return Encoding.UTF8.GetString(answer, 0, (await socket.ReceiveAsync(answer, CancellationToken.None)).Count);
        }
    }

    [Theory]
    [InlineData(20, "20")]
    [InlineData(-50, "0")]    // never below zero
    [InlineData(21, null)]
    [InlineData(-101, null)]
    public async Task A_raid_changes_the_rating(long change, string? rating)
    {
        await using var player = await hosts.Enter();
        await using var other = await hosts.Enter();
        string Body(string owner, string board = "leaderboard_elo") => $$"""{"id":"{{board}}","score":{{change}},"ownerId":"{{owner}}"}""";
        Assert.Equal(rating == null ? 403 : 0, await Answer.Of(player.Client.Call(Procedure.AddScoreToLeaderboard, Body(player.Id))));
        Assert.Equal(403, await Answer.Of(other.Client.Call(Procedure.AddScoreToLeaderboard, Body(player.Id))));
        Assert.Equal(403, await Answer.Of(player.Client.Call(Procedure.AddScoreToLeaderboard, Body(player.Id, "another"))));
        Assert.Equal(rating, (await other.Client.ReadRank("leaderboard_elo", player.Id)).SingleOrDefault()?.Score);
        Assert.Empty(await player.Client.ReadRank("leaderboard_elo", other.Id));
    }

    [Fact]
    public async Task A_change_of_the_rating_that_is_told_again_counts_once()
    {
        await using var player = await hosts.Enter();
        string Body(string id) => $$"""{"id":"leaderboard_elo","score":10,"ownerId":"{{player.Id}}","change":"{{id}}"}""";
        var (first, second) = (Ids.New(), Ids.New());
        foreach (var id in (string[])[first, second, first]) await player.Client.Call(Procedure.AddScoreToLeaderboard, Body(id));
        Assert.Equal("20", (await player.Client.ReadRank("leaderboard_elo", player.Id)).Single().Score);
        Assert.Equal(400, await Answer.Of(player.Client.Call(Procedure.AddScoreToLeaderboard, Body("%"))));
    }

    /// <summary>The server limits how often a player can win. Otherwise, a changed client would be first on the leaderboard within seconds.</summary>
    [Fact]
    public async Task Nobody_wins_more_often_than_raids_can_be_played()
    {
        await using var player = await hosts.Enter();
        Assert.Equal("0 0 0 429 429", await Win(player, 5));
        hosts.Clock.Advance(TimeSpan.FromMinutes(5));
        Assert.Equal("0", await Win(player, 1));
        Assert.Equal("80", (await player.Client.ReadRank("leaderboard_elo", player.Id)).Single().Score);
    }

    [Fact]
    public async Task Whoever_logs_out_and_in_again_may_do_no_more_than_before()
    {
        await using var friend = await hosts.Enter();
        var player = await hosts.Enter();
        await player.Befriend(friend);
        await friend.Socket.Follow(player.Id);
        Assert.Equal("0 0 0", await Win(player, 3));
        for (var i = 0; i < 15; i++)
        {
            await player.Client.Logout();
            await TwoHosts.Until(async () => await hosts.Grains.GetGrain<IPlayer>(player.Id).Look() == null);
            player = await hosts.Enter(of: player);
            Assert.Equal("429", await Win(player, 1));
        }
        Assert.InRange((await friend.HearAll()).Count(news => news.Contains("is here")), 1, 10);
        await player.DisposeAsync();
    }

    private static async Task<string> Win(TestPlayer player, int times)
    {
        var answers = new long[times];
        for (var i = 0; i < times; i++)
            answers[i] = await Answer.Of(player.Client.Call(Procedure.AddScoreToLeaderboard, $$"""{"id":"leaderboard_elo","score":20,"ownerId":"{{player.Id}}"}"""));
        return string.Join(' ', answers);
    }
}
