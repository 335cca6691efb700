using System.Net;
using System.Net.Sockets;

namespace Draskel.Online;

/// A relay that stands somewhere in the world. `IsBeside`: on the machine of the server that tells of it.
public sealed record Region(string Code, string Address, int Port, bool IsBeside = false)
{
    /// Milliseconds there and back. None as long as nobody has tried, or when there was no answer.
    public int? Ping { get; internal set; }

    /// For whoever runs it. Players may know a name that this machine doesn't, so it is no reason to stop.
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
