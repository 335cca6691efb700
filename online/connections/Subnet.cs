using System.Net;
using System.Net.Sockets;

namespace Draskel.Online;

/// <summary>Reduces an address to its network, by which limits count.</summary>
public static class Subnet
{
    /// <summary>How long a new connection has to show which player it belongs to. During this time, it isn't ended to make room for another one from the same
    /// network. Otherwise, an attacker who opens connections fast enough would keep out all other players of his network.</summary>
    public static readonly TimeSpan TimeToSpeak = TimeSpan.FromSeconds(2);

    /// <summary>IPv6 addresses count by their first 64 bits: the owner of one has all that begin with the same.</summary>
    public static IPAddress Of(IPAddress address) => Of(address, bytes: 8);

    /// <summary>The network by which connections are limited. IPv6 addresses count by their first 48 bits here: one house or rented machine may own all
    /// addresses that begin with the same bits, and connections cost an attacker nothing.</summary>
    public static IPAddress BlockOf(IPAddress address) => Of(address, bytes: 6);

    private static IPAddress Of(IPAddress address, int bytes)
    {
        if (address.IsIPv4MappedToIPv6) return address.MapToIPv4();
        return address.AddressFamily == AddressFamily.InterNetworkV6 ? new([.. address.GetAddressBytes()[..bytes], .. new byte[16 - bytes]]) : address;
    }
}
