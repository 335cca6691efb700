using System.Text.Json;
using Orleans.Placement;

namespace Draskel.Backend;

// The line: who sits at its other end, and in which order he hears what.
/// A player lives where his line ends, and for some minutes after that. With an idle line he stays logged in for seven days.
[PreferLocalPlacement, CollectionAgeLimit(Days = 7)]
public sealed partial class Player(
    IGrainFactory grains, Accounts accounts, Friendships friendships, Scores scores, ServerKey key, ConnectedPlayers crowd, TimeProvider clock, FaultLog faults) : Grain, IPlayer
{
    /// So long after he has gone the server forgets him. His account stays in the store.
    private static readonly TimeSpan Remembered = TimeSpan.FromMinutes(5);

    private static readonly TimeSpan WatchPause = TimeSpan.FromSeconds(2);

    /// Rounds of the watch, not seconds: after a standstill of this host his line has had no time to speak.
    private const int RoundsUntilGone = 10;

    private readonly List<byte[]> _held = [];
    private ILine? _line;
    private IGrainTimer? _farewell, _watch;
    private int _silence;
    private long _sent, _since;
    private bool _isBusy;
    private string _token = "", _username = "", _status = "";

    /// He has opened the line for news; whether others see him too is his choice.
    private bool _isOpen, _isVisible;

    /// Others have heard that he is here.
    private bool _isKnownHere;

    private string Id => this.GetPrimaryKeyString();
    private Member Self => new(Id, _username, _status);

    /// Others may ask for somebody who never comes.
    public override Task OnActivateAsync(CancellationToken cancelled)
    {
        ForgetSoon();
        return Task.CompletedTask;
    }

    public Task<(string Token, long Since)?> Enter(ILine line, string username, long? since)
    {
        var isLeftOn = since == 0;
        // A game that was asleep or left on must not throw him out where he plays now.
        if (isLeftOn ? _line != null : since < _since) return Task.FromResult<(string, long)?>(null);
        // Who takes up his line may be on his way into a raid, and the relay will ask about him.
        if (since == null) _game = null;
        // By the time of day, which other hosts know as well, but never backwards. A game that was left on counts as older than the last one, which may
        // only have lost its connection and comes back.
        _since = isLeftOn ? Math.Max(_since - 1, 1) : since ?? Math.Max(_since + 1, clock.GetUtcNow().ToUnixTimeMilliseconds());
        _farewell?.Dispose();
        _line?.Close(isElsewhere: true, last: 0).Ignore();
        (_line, _silence, _sent, _username, _isOpen) = (line, 0, 0, username, false);
        _hasJoined = false;
        _followed.Clear();
        if (!crowd.IsEverybody) _watch ??= this.RegisterGrainTimer(Watch, WatchPause, WatchPause);
        // Whoever shows the token tells with it whom to ask about it.
        return Task.FromResult<(string, long)?>((_token = $"{Id}.{Ids.New()}", _since));
    }

    /// His line is closed or lost: from now on his friends see him offline.
    public async Task Leave(ILine line)
    {
        if (!line.Equals(_line)) return;
        _line = null;
        _watch?.Dispose();
        _watch = null;
        // Also who has logged out: else he would come again at once, and might do everything as often as before.
        ForgetSoon();
        await GoOffline(Parting.Lost);
    }

    public async Task<long?> Request(ILine line, byte[] message)
    {
        if (_line == null) return 0;
        if (!line.Equals(_line)) return null;
        _silence = 0;
        _isBusy = true;
        var answer = await Answer(message);
        _isBusy = false;
        Send(answer);
        var number = _sent;
        SendHeld();
        if (_token == "") _line.Close(isElsewhere: false, last: _sent).Ignore();
        return number;
    }

    public Task<bool?> KeepLine(ILine line)
    {
        ForgetIfNew();
        bool? isKept = _line == null ? false : line.Equals(_line) ? true : null;
        if (isKept == true) _silence = 0;
        return Task.FromResult(isKept);
    }

    public Task<Member?> Look()
    {
        ForgetIfNew();
        return Task.FromResult(_isVisible ? Self : null);
    }

    public Task<bool> HasLine()
    {
        ForgetIfNew();
        return Task.FromResult(_line != null);
    }

    public Task Tell(byte[] news)
    {
        if (!_isOpen) return Task.CompletedTask;
        // What his own request stirs up waits for its answer.
        if (_isBusy) _held.Add(news);
        else Send(news);
        return Task.CompletedTask;
    }

    internal Task Run(Open request)
    {
        if (!Ids.Knows(request.Token, _token)) throw Refused.NotLoggedIn;
        (_isOpen, _isVisible, _status) = (true, request.AppearOnline, "");
        return Announce();
    }

    internal Task Run(Close request) => GoOffline(Parting.Closed);

    private async Task GoOffline(Parting how)
    {
        (_isOpen, _isVisible) = (false, false);
        await LeaveSquad(how);
        await TellPresence();
    }

    internal Task Run(Logout request)
    {
        (_token, _game, _since) = ("", null, 0);
        return Task.CompletedTask;
    }

    /// What has died with another host: his line, or his squad.
    private Task Watch(CancellationToken cancelled) => _line is { } line && ++_silence > RoundsUntilGone ? Leave(line) : WatchSquad();

    private async Task<byte[]> Answer(byte[] message)
    {
        var number = 0L;
        try
        {
            using var json = JsonDocument.Parse(message);
            number = Wire.ReadNumber(json.RootElement);
            return await Operations.Run(this, Wire.ReadRequest(json.RootElement) ?? throw Refused.Malformed, number);
        }
        catch (Exception error)
        {
            return Wire.Answer(number, Refuse(error));
        }
    }

    private Refusal Refuse(Exception error)
    {
        if (Refused.Of(error) is { } refused) return new(refused.Code, refused.Message);
        faults.Tell("A request", error);
        return new(500, "That didn't work. Please try again.");
    }

    /// Somebody who only asks about a player must not keep him in memory.
    private void ForgetIfNew()
    {
        if (_username == "") DeactivateOnIdle();
    }

    private void ForgetSoon() => _farewell = this.RegisterGrainTimer(_ =>
    {
        DeactivateOnIdle();
        return Task.CompletedTask;
    }, new() { DueTime = Remembered, Period = Timeout.InfiniteTimeSpan });

    private void Send(byte[] message) => _line?.Send(++_sent, message).Ignore();

    private void SendHeld()
    {
        _held.ForEach(Send);
        _held.Clear();
    }
}
