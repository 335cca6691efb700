using System.Text.Json;
using Orleans.Placement;

namespace Draskel.Backend;

// The player's connection, and the order in which he gets his messages.
/// <summary>A player's grain usually lives on the host to which he is connected. It is forgotten some minutes after he has gone. Even with an idle connection,
/// he stays logged in for at least seven days.</summary>
[PreferLocalPlacement, CollectionAgeLimit(Days = 7)]
public sealed partial class Player(
    IGrainFactory grains, Accounts accounts, Friendships friendships, Scores scores, ServerKey key, ConnectedPlayers connectedPlayers, TimeProvider clock,
    FaultLog faults) : Grain, IPlayer
{
    /// <summary>How long the server remembers a player who has gone. His account stays in the store.</summary>
    private static readonly TimeSpan Remembered = TimeSpan.FromMinutes(5);

    private static readonly TimeSpan WatchPause = TimeSpan.FromSeconds(2);

    /// <summary>How many rounds of <c>Watch</c> a connection may be silent. These aren't counted in seconds: while this host hangs, the connection has no
    /// chance to answer.</summary>
    private const int RoundsUntilGone = 10;

    private readonly List<byte[]> _held = [];
    private ILine? _connection;
    private IGrainTimer? _expiry, _watch;
    private int _silence;
    private long _sent, _since;
    private bool _isBusy;
    private string _token = "", _username = "", _status = "";

    /// <summary><c>_isOpen</c>: the client gets news. <c>_isVisible</c>: others see that the player is online, which is his choice.</summary>
    private bool _isOpen, _isVisible;

    /// <summary>Whether others were notified that the player is online.</summary>
    private bool _isKnownHere;

    private string Id => this.GetPrimaryKeyString();
    private Member Self => new(Id, _username, _status);

    /// <summary>Forgets this grain soon if its player doesn't log in. It may exist only because other players have asked about him.</summary>
    public override Task OnActivateAsync(CancellationToken cancelled)
    {
        ForgetSoon();
        return Task.CompletedTask;
    }

    public Task<(string Token, long Since)?> Enter(ILine connection, string username, long? since)
    {
        var isAutomatic = since == 0;
        // A game that was asleep, or that logs in by itself, must not end the session in which the player plays now.
        if (isAutomatic ? _connection != null : since < _since) return Task.FromResult<(string, long)?>(null);
        if (since is null or 0)
        {
            // A new login forgets the key for relays. A game that resumes its session keeps the key: the game may be on its way into a raid, and the relay will
            // ask about it.
            _game = null;
            // The session begins at the time of day, which is the same for other hosts. If the clock was set back, the session still gets a later time than the
            // last one that this grain remembers.
            since = Math.Max(_since + 1, clock.GetUtcNow().ToUnixTimeMilliseconds());
        }
        _since = since.Value;
        _expiry?.Dispose();
        _connection?.Close(isElsewhere: true, last: 0).Ignore();
        _connection = connection;
        _silence = 0;
        _sent = 0;
        _username = username;
        _isOpen = false;
        _hasJoined = false;
        _followed.Clear();
        if (!connectedPlayers.IsEverybody) _watch ??= this.RegisterGrainTimer(Watch, WatchPause, WatchPause);
        // The client has to show this token before it gets news.
        _token = $"{Id}.{Ids.New()}";
        return Task.FromResult<(string, long)?>((_token, _since));
    }

    /// <summary>The connection is closed or lost. From now on the player's friends see him offline.</summary>
    public async Task Leave(ILine connection)
    {
        if (!connection.Equals(_connection)) return;
        _connection = null;
        _watch?.Dispose();
        _watch = null;
        // The server forgets the player some minutes later, even after a logout. Otherwise, a player who logs in again at once would have all his limits
        // refilled.
        ForgetSoon();
        await GoOffline(Parting.Lost);
    }

    public async Task<long?> Request(ILine connection, byte[] message)
    {
        if (_connection == null) return 0;
        if (!connection.Equals(_connection)) return null;
        _silence = 0;
        _isBusy = true;
        var answer = await Answer(message);
        _isBusy = false;
        Send(answer);
        var number = _sent;
        SendHeld();
        if (_token == "") _connection.Close(isElsewhere: false, last: _sent).Ignore();
        return number;
    }

    public Task<bool?> KeepLine(ILine connection)
    {
        ForgetIfNew();
        if (_connection == null) return Task.FromResult<bool?>(false);
        if (!connection.Equals(_connection)) return Task.FromResult<bool?>(null);
        _silence = 0;
        return Task.FromResult<bool?>(true);
    }

    public Task<Member?> Look()
    {
        ForgetIfNew();
        return Task.FromResult(_isVisible ? Self : null);
    }

    public Task<bool> HasLine()
    {
        ForgetIfNew();
        return Task.FromResult(_connection != null);
    }

    public Task Tell(byte[] news)
    {
        if (!_isOpen) return Task.CompletedTask;
        // News that is caused by the player's own request is sent after its answer.
        if (_isBusy) _held.Add(news);
        else Send(news);
        return Task.CompletedTask;
    }

    internal Task Run(Open request)
    {
        if (!Ids.Knows(request.Token, _token)) throw Refused.NotLoggedIn;
        _isOpen = true;
        _isVisible = request.AppearOnline;
        _status = "";
        return Announce();
    }

    internal Task Run(Close request) => GoOffline(Parting.Closed);

    private async Task GoOffline(Parting how)
    {
        _isOpen = false;
        _isVisible = false;
        await LeaveSquad(how);
        await TellPresence();
    }

    internal Task Run(Logout request)
    {
        _token = "";
        _game = null;
        _since = 0;
        return Task.CompletedTask;
    }

    /// <summary>Looks for what has died with another host: the player's connection, or his squad.</summary>
    private Task Watch(CancellationToken cancelled) => _connection is { } connection && ++_silence > RoundsUntilGone ? Leave(connection) : WatchSquad();

    private async Task<byte[]> Answer(byte[] message)
    {
        var number = 0L;
        try
        {
            using var json = JsonDocument.Parse(message);
            number = BackendProtocol.ReadNumber(json.RootElement);
            return await RequestDispatcher.Run(this, BackendProtocol.ReadRequest(json.RootElement) ?? throw Refused.Malformed, number);
        }
        catch (Exception error)
        {
            return BackendProtocol.Answer(number, Refuse(error));
        }
    }

    private Refusal Refuse(Exception error)
    {
        if (Refused.Of(error) is { } refused) return new(refused.Code, refused.Message);
        faults.Tell("A request", error);
        return new(500, "That didn't work. Please try again.");
    }

    /// <summary>A question about a player who isn't logged in must not keep his grain in memory.</summary>
    private void ForgetIfNew()
    {
        if (_username == "") DeactivateOnIdle();
    }

    private void ForgetSoon() => _expiry = this.RegisterGrainTimer(_ =>
    {
        DeactivateOnIdle();
        return Task.CompletedTask;
    }, new() { DueTime = Remembered, Period = Timeout.InfiniteTimeSpan });

    private void Send(byte[] message) => _connection?.Send(++_sent, message).Ignore();

    private void SendHeld()
    {
        _held.ForEach(Send);
        _held.Clear();
    }
}
