using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using LiteNetLib;

namespace Draskel.Online;

/// Finds out where a relay answers, before anybody opens a line there. Its host's name may have addresses of a kind that this machine can't use.
internal static class RelayPing
{
    /// Who hasn't answered by then isn't there, or too far away.
    public static readonly TimeSpan TimeToAnswer = TimeSpan.FromSeconds(1);

    private static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(100);

    /// None: nobody answers there, or nobody knows such a host.
    public static async Task<(IPEndPoint Address, TimeSpan Time)?> Ring(string host, int port, TimeSpan patience)
    {
        try
        {
            return await Ring(await Dns.GetHostAddressesAsync(host).ConfigureAwait(false), port, patience).ConfigureAwait(false);
        }
        catch (Exception error) when (error is SocketException or ArgumentException)
        {
            return null;
        }
    }

    /// The first that answers, and how soon it did. The next one is greeted when those before it have said nothing for so long.
    public static async Task<(IPEndPoint Address, TimeSpan Time)?> Ring(IPAddress[] addresses, int port, TimeSpan patience)
    {
        foreach (var address in addresses)
        {
            var relay = new IPEndPoint(address, port);
            if (await Ring(relay, patience).ConfigureAwait(false) is { } time) return (relay, time);
        }
        return null;
    }

    private static async Task<TimeSpan?> Ring(IPEndPoint relay, TimeSpan patience)
    {
        var answer = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        var events = new EventBasedNetListener();
        events.NetworkReceiveUnconnectedEvent += (_, _, _) => answer.TrySetResult();
        var net = new NetManager(events) { UnconnectedMessagesEnabled = true, UnsyncedEvents = true };
        net.Start();
        try
        {
            // Whoever greets without a seal is told a number.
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
