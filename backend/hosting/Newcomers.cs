using System.Net;
using System.Net.Sockets;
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
            return ++CollectionsMarshal.GetValueRefOrAddDefault(_counts, NetworkOf(from), out _) <= (settings.NewPlayers ?? Usual);
        }
    }

    /// One customer of a provider has all addresses that begin alike.
    internal static IPAddress NetworkOf(IPAddress address)
    {
        if (address.IsIPv4MappedToIPv6) return address.MapToIPv4();
        return address.AddressFamily == AddressFamily.InterNetworkV6 ? new([.. address.GetAddressBytes()[..8], .. new byte[8]]) : address;
    }
}
