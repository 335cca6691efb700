namespace Draskel.Trials.Sync;

/// <summary>Makes players leave, lose their connection, come back and join late, and makes their machines stand still for some seconds, as if they loaded
/// something.</summary>
public sealed class PlayerChurn(int peers, int seed) : IMishap
{
    private const int LongestStandstill = 8;

    private readonly Random _random = new(seed);
    private readonly TimeSpan?[] _next = new TimeSpan?[peers];

    public int Departures { get; private set; }

    public int Arrivals { get; private set; }

    public void Strike(Trial trial)
    {
        for (var seat = 0; seat < peers; seat++)
        {
            if ((_next[seat] ??= trial.Now + Seconds(1, 40)) > trial.Now) continue;

            var peer = trial.Peers.FirstOrDefault(peer => peer.Seat == seat && !peer.Session.IsOver);
            if (peer == null)
            {
                trial.Join(seat);
                Arrivals++;
                _next[seat] = trial.Now + Seconds(1, 40);
            }
            else if (trial.Peers.Count(other => other != peer && other.IsEstablished) >= 2)
            {
                var what = _random.Next(3);
                if (what == 0) peer.StandStill(Seconds(1, LongestStandstill));
                if (what == 1) trial.Leave(peer);
                if (what == 2) trial.Cut(peer);
                if (what > 0) Departures++;
                _next[seat] = trial.Now + Seconds(0, 20);
            }
        }
    }

    private TimeSpan Seconds(int from, int to) => TimeSpan.FromSeconds(from + (_random.NextDouble() * (to - from)));
}
