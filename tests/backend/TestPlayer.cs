using System.Text;
using System.Threading.Channels;

namespace Draskel.Backend.Tests;

/// <summary>A player with his client. All news that he gets is written down in words.</summary>
public sealed class TestPlayer(Uri address, string secret) : IAsyncDisposable
{
    private readonly Channel<string> _heard = Channel.CreateUnbounded<string>();

    public string Secret => secret;
    public BackendClient Client { get; } = new(new() { Address = address, Patience = TwoHosts.LongEnough }) { Timeout = TwoHosts.LongEnough };
    public IBackendSocket Socket => Client.Socket;
    public string Id => Client.Session!.UserId;
    public string Name { get; private set; } = "";

    /// <summary>The key with which the player's game enters relays.</summary>
    public Guid Game { get; } = Guid.NewGuid();
    public Party Squad { get; private set; } = null!;
    public Matched? Match { get; private set; }

    public async Task Login(string name)
    {
        Name = name.ToUpperInvariant();
        await Begin();
        await Client.ChangeNames(Name, name);
        await FoundSquad();
        await HearAll();
    }

    /// <summary>Logs in as a game does at each start, also while the player's last connection still counts.</summary>
    public async Task Begin()
    {
        var session = await Client.Login(secret);
        Listen();
        await Socket.Open(session, true, TwoHosts.LongEnough, "en");
    }

    public async Task FoundSquad() => Squad = await Socket.CreateParty(true, 2);

    /// <summary>Waits for the next news. The time limit only makes sure that a failed test ends.</summary>
    public async Task<string> Hear()
    {
        using var patience = new CancellationTokenSource(TwoHosts.LongEnough);
        return await _heard.Reader.ReadAsync(patience.Token);
    }

    /// <summary>All news that the server has sent so far: an answer comes after the news before it.</summary>
    public async Task<string[]> HearAll()
    {
        await Client.ReadAccount();
        return HeardSoFar();
    }

    public string[] HeardSoFar()
    {
        var all = new List<string>();
        while (_heard.Reader.TryRead(out var news)) all.Add(news);
        return [.. all];
    }

    public async Task Befriend(TestPlayer other)
    {
        await Client.AddFriends([], [other.Name]);
        await other.Client.AddFriends([Id], []);
        await HearAll();
        await other.HearAll();
    }

    /// <summary>Joins the leader's squad as an invited friend.</summary>
    public async Task Join(TestPlayer leader)
    {
        await Befriend(leader);
        await leader.Invite(this);
        await Socket.JoinParty(leader.Squad.Id);
        await HearAll();
        await leader.HearAll();
    }

    public Task Invite(TestPlayer friend) => Client.Call(Procedure.RpcInvitePlayerToParty, $$"""{"playerId":"{{friend.Id}}","partyId":"{{Squad.Id}}","version":""}""");

    /// <summary>Asks where the player's raid is, and for the secret that lets him in.</summary>
    public Task<RelayAccess> FindRelay(string room, string region) => Client.FindRelay(room, region, Game);

    /// <summary>Asks the server the question that a relay asks when the player wants to enter a room. His game has always asked for a relay before
    /// that.</summary>
    public async Task<Entry?> MayEnter(IGrainFactory grains, string room)
    {
        await Answer.Of(FindRelay("nowhere", ""));
        return await grains.GetGrain<IPlayer>(Id).MayEnter(Game, room);
    }

    public ValueTask DisposeAsync()
    {
        Client.Dispose();
        return ValueTask.CompletedTask;
    }

    private void Listen()
    {
        Socket.StatusPresence += change => Write(Describe(change));
        Socket.Notification += notice => Write($"notice {notice.Code:D} {notice.Content}".Trim());
        Socket.Party += party =>
        {
            Squad = party;
            Write($"squad of {string.Join(", ", party.Presences.Select(member => member.Username))}, led by {party.Leader.Username}");
        };
        Socket.PartyPresence += change => Write($"squad: {Describe(change)}");
        Socket.PartyLeader += leader => Write($"{leader.Presence.Username} leads");
        Socket.PartyData += data => Write($"{data.Sender.Username} says {data.OpCode:D} {Encoding.UTF8.GetString(data.Data)}".Trim());
        Socket.Matched += matched =>
        {
            Match = matched;
            Write($"match of {matched.Users.Count}");
        };
        Socket.Closed += () => Write("closed");
        Socket.Error += error => Write($"error: {error.Message}");
        Socket.Reconnecting += () => Write("reconnecting");
        Socket.Connected += () => Write("connected");
    }

    private void Write(string news) => _heard.Writer.TryWrite(news);

    private static string Describe(PresenceChange change) => string.Join(", ",
        [.. (change.Joins ?? []).Select(user => $"{user.Username} is here {user.Status}".Trim()),
            .. (change.Leaves ?? []).Select(user => $"{user.Username} {(user.Status == null ? "is lost" : "leaves")}")]);
}
