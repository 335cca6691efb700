using Draskel.Online;

namespace Draskel.Headless.Backend;

/// <summary>A player who remembers what the server has confirmed to him.</summary>
internal sealed class TrialPlayer(Uri address, string deviceId, int number) : IDisposable
{
    /// <summary>A random text in all names of this run, since names from earlier runs may still be taken.</summary>
    private static readonly string Run = Guid.NewGuid().ToString("n")[..6];

    private readonly HashSet<string> _mates = [];
    private string _name = "";
    private long _score;
    private int _names;

    /// <summary>The name and score that the player has requested, but that the server hasn't confirmed. If the server is killed before it answers, both the old
    /// and the new value are right.</summary>
    private string? _askedName;
    private long? _askedScore;

    /// <summary>How long the player waits for an answer: a server that has just started may answer late, above all on a busy machine.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(5);

    public BackendClient Client { get; } = new(new() { Address = address, Patience = Patience }) { Timeout = Patience };
    public IBackendSocket Socket => Client.Socket;
    public string Id => Client.Session!.UserId;
    public string Name => _name.ToUpperInvariant();
    public string SquadId { get; private set; } = "";

    /// <summary>The key that this player's game shows to relays.</summary>
    public Guid Game { get; } = Guid.NewGuid();
    public int Confirmed { get; private set; }
    public long Score => _score;
    public int TimesLost { get; private set; }

    public async Task Enter()
    {
        Socket.IsPatient = true;
        Socket.Reconnecting += () => ChangeMates(_mates.Clear);
        Socket.Reconnecting += () => TimesLost++;
        Socket.Party += party => ChangeMates(() =>
        {
            _mates.Clear();
            _mates.UnionWith(party.Presences.Select(user => user.UserId));
        });
        Socket.PartyPresence += change => ChangeMates(() =>
        {
            _mates.UnionWith((change.Joins ?? []).Select(user => user.UserId));
            _mates.ExceptWith((change.Leaves ?? []).Select(user => user.UserId));
        });
        var session = await Client.Login(deviceId);
        await Socket.Open(session, true, TimeSpan.FromSeconds(30), "en");
        await CountMissing();
        await Rename();
        await FoundSquad();
    }

    /// <summary>Gets the secret that proves the player's identity to relays.</summary>
    public async Task<string> AskForSecret() => (await Client.FindRelay("private_", "", Game)).Secret;

    public async Task FoundSquad()
    {
        SquadId = (await Socket.CreateParty(true, 2)).Id;
        ChangeMates(_mates.Clear);
    }

    public async Task Rename()
    {
        _askedName = $"{Run} {number} {_names++}";
        await Client.ChangeNames(_askedName.ToUpperInvariant(), _askedName);
        _name = _askedName;
        _askedName = null;
        Confirmed++;
    }

    public async Task AddScore(int change)
    {
        _askedScore = Math.Max(0, _score + change);
        await Client.Call(Procedure.AddScoreToLeaderboard, $$"""{"id":"leaderboard_elo","score":{{change}},"ownerId":"{{Id}}"}""");
        _score = _askedScore.Value;
        _askedScore = null;
        Confirmed++;
    }

    /// <summary>Returns how many confirmed changes the server has lost. The server's present data counts as right from then on.</summary>
    public async Task<int> CountMissing()
    {
        var name = (await Client.ReadAccount()).User.DisplayName;
        var score = await Client.ReadRank("leaderboard_elo", Id) is [var rank] ? long.Parse(rank.Score) : 0;
        var missing = (name == _name || name == _askedName ? 0 : 1) + (score == _score || score == _askedScore ? 0 : 1);
        _name = name;
        _score = score;
        _askedName = null;
        _askedScore = null;
        return missing;
    }

    public bool Sees(TrialPlayer mate)
    {
        lock (_mates) return _mates.Contains(mate.Id);
    }

    public void Dispose() => Client.Dispose();

    private void ChangeMates(Action change)
    {
        lock (_mates) change();
    }
}
