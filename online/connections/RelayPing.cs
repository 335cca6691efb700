using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using LiteNetLib;

namespace Draskel.Online;

/// <summary>Finds the address at which a relay answers, before a connection is opened there. Its host's name may also have addresses that this machine can't use.</summary>
internal static class RelayPing
{
    /// <summary>How long a relay has to answer. One that takes longer isn't there, or is too far away.</summary>
    public static readonly TimeSpan TimeToAnswer = TimeSpan.FromSeconds(1);

    private static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(100);

    /// <summary>Finds the address at which a relay on this host answers, and how long its answer took. Null: no relay answers there, or the host's name is
    /// unknown.</summary>
    public static async Task<(IPEndPoint Address, TimeSpan Time)?> Ping(string host, int port, TimeSpan patience)
    {
        try
        {
            return await Ping(await Dns.GetHostAddressesAsync(host).ConfigureAwait(false), port, patience).ConfigureAwait(false);
        }
        catch (Exception error) when (error is SocketException or ArgumentException)
        {
            return null;
        }
    }

    /// <summary>Returns the first address that answers, and how long the answer took. The addresses are tried one after the other, each for as long as
    /// <c>patience</c>.</summary>
    public static async Task<(IPEndPoint Address, TimeSpan Time)?> Ping(IPAddress[] addresses, int port, TimeSpan patience)
    {
        foreach (var address in addresses)
        {
            var relay = new IPEndPoint(address, port);
            if (await Ping(relay, patience).ConfigureAwait(false) is { } time) return (relay, time);
        }
        return null;
    }

    private static async Task<TimeSpan?> Ping(IPEndPoint relay, TimeSpan patience)
    {
        var answer = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        var events = new EventBasedNetListener();
        events.NetworkReceiveUnconnectedEvent += (_, _, _) => answer.TrySetResult();
        var net = new NetManager(events) { UnconnectedMessagesEnabled = true, UnsyncedEvents = true };
        net.Start();
        try
        {
            // This greeting has no valid seal. The relay answers it with a number, which is enough to see that it is there.
            byte[] greeting = [.. new Hello("?", default, "", default).ToBytes(), .. new byte[PacketSeal.Size]];
            for (var clock = Stopwatch.StartNew(); clock.Elapsed < patience;)
            {
                net.SendUnconnectedMessage(greeting, relay);
                if (await Task.WhenAny(answer.Task, Task.Delay(Pause)).ConfigureAwait(false) == answer.Task) return clock.Elapsed;
            }
            return null;
        }
        finally
        {
            net.Stop();
        }
    }
}
