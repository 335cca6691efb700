using System.Net;
using System.Net.Sockets;

namespace Draskel.Online;

/// <summary>A relay, and the part of the world where it stands. <c>IsBeside</c>: it runs on the machine of the server that has named it.</summary>
public sealed record Region(string Code, string Address, int Port, bool IsBeside = false)
{
    /// <summary>Milliseconds there and back. Null: not measured yet, or there was no answer.</summary>
    public int? Ping { get; internal set; }

    /// <summary>A warning for the person who runs the relay. Players may know a name that this machine doesn't, so it is no reason to stop. Null: the address is fine.</summary>
    public async Task<string?> FindFault()
    {
        try
        {
            if (Address != "") await Dns.GetHostAddressesAsync(Address);
            return null;
        }
        catch (Exception error) when (error is SocketException or ArgumentException)
        {
            return $"This machine doesn't know the address \"{Address}\" of region \"{Code}\". If players don't know it either, they get into no raid: check how it is written.";
        }
    }
}
