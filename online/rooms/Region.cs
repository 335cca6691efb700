using System.Net;
using System.Net.Sockets;

namespace Draskel.Online;

/// A relay, and the part of the world where it stands. `IsBeside`: it runs on the machine of the server that has named it.
public sealed record Region(string Code, string Address, int Port, bool IsBeside = false)
{
    /// Milliseconds there and back. Null: not measured yet, or there was no answer.
    public int? Ping { get; internal set; }

    /// A warning for the person who runs the relay. Players may know a name that this machine doesn't, so it is no reason to stop. Null: the address is fine.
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
