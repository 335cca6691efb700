using System.Net;
using System.Net.Sockets;

namespace Draskel.Online;

/// <summary>A relay, and the part of the world where it stands. <c>IsBeside</c>: the relay runs on the same machine as the backend server that lists
/// it.</summary>
public sealed record Region(string Code, string Address, int Port, bool IsBeside = false)
{
    /// <summary>How many milliseconds a message takes to the relay and back. Null: not measured yet, or there was no answer.</summary>
    public int? Ping { get; internal set; }

    /// <summary>Returns a warning for the person who runs the relay, if this machine can't look up the address. The relay starts all the same, since players'
    /// machines may know the name. Null: the address is fine.</summary>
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
