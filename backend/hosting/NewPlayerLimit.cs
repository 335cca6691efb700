using System.Net;

namespace Draskel.Backend;

/// <summary>Limits how many new players come from one network in a minute. Unused places add up, so that a school class can start together.</summary>
internal sealed class NewPlayerLimit(HostSettings settings, TimeProvider clock)
{
    private const int Usual = 10;

    private static readonly TimeSpan Minute = TimeSpan.FromMinutes(1), AddsUp = 3 * Minute;

    /// <summary>For each network, the time at which its whole limit is available again.</summary>
    private readonly Dictionary<IPAddress, TimeSpan> _full = [];

    public bool MayCome(IPAddress from)
    {
        if (settings.NewPlayers == null && IPAddress.IsLoopback(from)) return true;
        if (settings.NewPlayers <= 0) throw new Refused(403, "This server takes no new players.");
        lock (_full)
        {
            var now = clock.SinceStart();
            foreach (var (network, full) in _full)
                if (full <= now) _full.Remove(network);
            var next = _full.GetValueOrDefault(Subnet.Of(from), now) + (Minute / (settings.NewPlayers ?? Usual));
            if (next - now > AddsUp) return false;
            _full[Subnet.Of(from)] = next;
            return true;
        }
    }
}
