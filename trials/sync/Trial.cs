using Draskel.Lockstep;
using Draskel.Online;

namespace Draskel.Trials.Sync;

/// <summary>A whole raid of several machines and their relay in one process. Clock, connections and players depend on the seed, so the same trial runs alike each
/// time, as fast as this machine can.</summary>
public sealed class Trial
{
    /// <summary>How long the relay waits for a connection that has gone silent.</summary>
    private static readonly TimeSpan LineTimeout = TimeSpan.FromSeconds(5);

    private readonly TrialSettings _settings;
    private readonly IMishap[] _mishaps;
    private readonly TimeSpan _stretch;
    private readonly RoomSession _relay;
    private readonly List<TrialPeer> _peers = [];

    /// <summary>The connections of all peers, and of the machines that the caller runs itself (<c>Invite</c>).</summary>
    private readonly List<TrialConnection> _connections = [];
    private readonly List<(Packet Packet, TrialConnection From)> _atRelay = [];
    private readonly List<(TimeSpan When, SessionMember Member)> _silent = [];

    public Trial(TrialSettings settings, params IMishap[] mishaps)
    {
        _settings = settings;
        var rules = new SessionRules(settings.Raid.Definition, settings.Raid.Assets, (_, seed) => settings.Raid.CreateConfig(seed));
        _relay = new(RoomOptions.Places, settings.Seed, rules);
        _mishaps = mishaps;

        // How long the relay and the peers run independently of each other. This is at most as long as the fastest packet takes, so nothing that is sent in
        // such a stretch of time arrives within it.
        _stretch = TimeSpan.FromMilliseconds(Math.Min(settings.Quality.Shortest.TotalMilliseconds, 15));
    }

    public FrameComparison Comparison { get; } = new();

    /// <summary>All peers that take part now.</summary>
    public IReadOnlyList<TrialPeer> Peers => _peers;

    /// <summary>All peers that ever took part. A player who comes back is a new peer.</summary>
    public List<TrialPeer> AllPeers { get; } = [];

    /// <summary>The raid as its relay sees it. What is changed there counts for all.</summary>
    public Frame Truth => _relay.Frame!;

    public TimeSpan Now { get; private set; }

    /// <summary>The newest tick that the relay has closed.</summary>
    public int Tick => _relay.Tick;

    /// <summary>At most how far a peer's raid was behind the relay's.</summary>
    public TimeSpan FurthestBehind => TimeSpan.FromSeconds(AllPeers.Max(peer => peer.FurthestBehind) / 60.0);

    /// <summary>How far a peer may fall behind the relay: one second, and what the connection's delays and blackouts add.</summary>
    public TimeSpan Patience =>
        TimeSpan.FromMilliseconds(_settings.Quality.BlackoutEachMinute + (4 * _settings.Quality.Latency) + 1000);

    /// <summary>Whether no peer's raid was ever further behind the relay's than <c>Patience</c> allows.</summary>
    public bool IsFluent => FurthestBehind < Patience;

    /// <summary>Runs to the end, or to the first difference that no mishap explains.</summary>
    public void Run(CancellationToken isOver = default)
    {
        Gather();
        var end = _settings.Length;
        while (Now < end && Comparison.FirstDifference == null && (Comparison.Compared == 0 || !isOver.IsCancellationRequested))
        {
            foreach (var mishap in _mishaps) mishap.Strike(this);
            RunStretch(Now + _stretch);
        }

        foreach (var peer in _peers.ToArray()) peer.Session.Shutdown();
    }

    public void Gather()
    {
        for (var seat = 0; seat < _settings.Peers; seat++) Join(seat);
    }

    /// <summary>Adds a connection for a guest: a machine that the caller runs, beside the peers. The caller also sets its time, and ends it.</summary>
    public TrialConnection Invite(int seat)
    {
        var connection = new TrialConnection(seat, unchecked((_settings.Seed * 1_000_003) + seat), Now, _settings.Quality);
        connection.Member = _relay.Enter($"player {seat}", connection);
        _connections.Add(connection);
        return connection;
    }

    /// <summary>Runs the relay and the peers up to <c>time</c>. Use it instead of <c>Run</c> to change something in between, or to run a machine of your own
    /// (see <c>Invite</c>).</summary>
    public void RunUntil(TimeSpan time)
    {
        while (Now < time) RunStretch(TimeSpan.FromTicks(Math.Min((Now + _stretch).Ticks, time.Ticks)));
    }

    /// <summary>Ends a trial that wasn't played by <c>Run</c>.</summary>
    public void End()
    {
        foreach (var peer in _peers.ToArray())
        {
            peer.Session.Shutdown();
            peer.ReleaseConnection();
        }

        _peers.Clear();
        _connections.Clear();
    }

    public void Join(int seat)
    {
        var seed = unchecked((_settings.Seed * 1_000_003) + (seat * 7919) + (int)Now.TotalMilliseconds);
        var peer = new TrialPeer(seat, seed, Now, _settings, Comparison);
        peer.Member = _relay.Enter($"player {seat}", peer, new(_settings.AreRivals ? $"{seat}" : "", Plan: _settings.Raid.Plan));
        _peers.Add(peer);
        _connections.Add(peer);
        AllPeers.Add(peer);
    }

    /// <summary>The player leaves the raid, and his machine notifies the relay.</summary>
    public void Leave(TrialPeer peer) => peer.Session.Shutdown();

    /// <summary>Cuts the peer's connection without notice. The relay removes the player after <c>LineTimeout</c>.</summary>
    public void Cut(TrialPeer peer)
    {
        peer.Session.Shutdown();
        peer.ReleaseConnection();
        Remove(peer);
        _silent.Add((Now + LineTimeout, peer.Member!));
    }

    private void RunStretch(TimeSpan end)
    {
        Parallel.For(-1, _peers.Count, i =>
        {
            if (i < 0) RunRelay(end);
            else _peers[i].RunUntil(end);
        });

        Now = end;
        foreach (var connection in _connections) connection.Exchange();
        foreach (var peer in _peers) peer.Compare(_relay.Tick);

        foreach (var peer in _peers.FindAll(peer => peer.Session.IsOver && peer.ToRelay.Count == 0))
        {
            peer.ReleaseConnection();
            Remove(peer);
        }

        foreach (var (_, member) in _silent.Where(silence => silence.When <= Now)) _relay.Lose(member);
        _silent.RemoveAll(silence => silence.When <= Now);
    }

    private void Remove(TrialPeer peer)
    {
        _peers.Remove(peer);
        _connections.Remove(peer);
    }

    private void RunRelay(TimeSpan end)
    {
        _atRelay.Clear();
        foreach (var connection in _connections)
        {
            var arrived = connection.ToRelay.FindIndex(packet => packet.Arrival >= end);
            if (arrived < 0) arrived = connection.ToRelay.Count;
            for (var i = 0; i < arrived; i++) _atRelay.Add((connection.ToRelay[i], connection));
            connection.ToRelay.RemoveRange(0, arrived);
        }

        _atRelay.Sort((a, b) => (a.Packet.Arrival, a.From.Seat, a.Packet.Number)
            .CompareTo((b.Packet.Arrival, b.From.Seat, b.Packet.Number)));
        foreach (var (packet, from) in _atRelay)
        {
            AdvanceRelay(packet.Arrival);
            _relay.Receive(from.Member!, packet.Message, packet.Arrival);
        }

        AdvanceRelay(end);
    }

    private void AdvanceRelay(TimeSpan until)
    {
        while (_relay.NextClose is { } next && next <= until)
        {
            SetTime(next);
            _relay.Advance(next);
        }

        SetTime(until);
    }

    private void SetTime(TimeSpan now)
    {
        foreach (var connection in _connections) connection.Down.Now = now;
    }
}

/// <summary>Something that goes wrong in a trial now and then.</summary>
public interface IMishap
{
    void Strike(Trial trial);
}
