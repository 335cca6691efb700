using System.Net;
using System.Net.Sockets;

namespace Draskel.Online;

/// Where somebody comes from, for limits that count by it.
public static class Subnet
{
    /// To say who one is. Nobody has to go for the next one before that, or whoever opens lines fast enough would keep out all others behind his address.
    public static readonly TimeSpan TimeToSpeak = TimeSpan.FromSeconds(2);

    /// Who has one address of IPv6 has all that begin with the same 64 bits.
    public static IPAddress Of(IPAddress address) => Of(address, bytes: 8);

    /// For lines, which cost nothing: whoever has a house or a rented machine may have all that begin with the same 48 bits.
    public static IPAddress BlockOf(IPAddress address) => Of(address, bytes: 6);

    private static IPAddress Of(IPAddress address, int bytes)
    {
        if (address.IsIPv4MappedToIPv6) return address.MapToIPv4();
        return address.AddressFamily == AddressFamily.InterNetworkV6 ? new([.. address.GetAddressBytes()[..bytes], .. new byte[16 - bytes]]) : address;
    }
}
