using System.Net;
using System.Net.Sockets;

namespace Draskel.Online;

/// <summary>The part of an address that limits count by.</summary>
public static class Subnet
{
    /// <summary>How long a new connection has to say whose it is. Before that, it is never ended to make room for the next one. Otherwise, an attacker who opens
    /// connections fast enough would keep out all others behind his address.</summary>
    public static readonly TimeSpan TimeToSpeak = TimeSpan.FromSeconds(2);

    /// <summary>IPv6 addresses count by their first 64 bits: the owner of one has all that begin with the same.</summary>
    public static IPAddress Of(IPAddress address) => Of(address, bytes: 8);

    /// <summary>For limits on connections, which cost nothing. IPv6 addresses count by their first 48
    /// bits here: a house or a rented machine may have all that begin with the same.</summary>
    public static IPAddress BlockOf(IPAddress address) => Of(address, bytes: 6);

    private static IPAddress Of(IPAddress address, int bytes)
    {
        if (address.IsIPv4MappedToIPv6) return address.MapToIPv4();
        return address.AddressFamily == AddressFamily.InterNetworkV6 ? new([.. address.GetAddressBytes()[..bytes], .. new byte[16 - bytes]]) : address;
    }
}
