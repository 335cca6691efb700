using System.Net;
using System.Runtime.InteropServices;

namespace Draskel.Backend;

/// Lets only so many new players come from one address in each minute.
internal sealed class Newcomers(Settings settings, TimeProvider clock)
{
    private const int Usual = 10;

    private readonly Dictionary<IPAddress, int> _counts = [];
    private long _minute;

    public bool MayCome(IPAddress from)
    {
        if (settings.NewPlayers == null && IPAddress.IsLoopback(from)) return true;
        lock (_counts)
        {
            var minute = clock.GetUtcNow().ToUnixTimeSeconds() / 60;
            if (minute != _minute) _counts.Clear();
            _minute = minute;
            return ++CollectionsMarshal.GetValueRefOrAddDefault(_counts, Network.Of(from), out _) <= (settings.NewPlayers ?? Usual);
        }
    }
}
