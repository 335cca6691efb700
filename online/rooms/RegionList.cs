using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using LiteNetLib;

namespace Draskel.Online;

/// All regions with a relay.
public sealed class RegionList(IReadOnlyList<Region> regions)
{
    private static readonly List<(Task Pings, Action Done)> Waiting = [];

    public IReadOnlyList<Region> All { get; } = regions;

    /// Who hasn't answered by then is too far away.
    internal TimeSpan Patience { get; set; } = TimeSpan.FromSeconds(1);

    /// The nearest one, as far as is known.
    public Region Best => All.MinBy(region => region.Ping ?? int.MaxValue)!;

    /// Measures how far away each region is, then calls `done` from `Service`. A single region isn't measured: nothing could be chosen.
    public void PingAll(Action<RegionList> done)
    {
        if (All.Count == 1) done(this);
        else Waiting.Add((Task.WhenAll(All.Select(Ping)), () => done(this)));
    }

    /// Tells what has been measured. Called each drawn frame, since whoever asked may be gone.
    public static void Service()
    {
        if (Waiting.Count == 0) return;
        foreach (var waiting in Waiting.FindAll(waiting => waiting.Pings.IsCompleted))
        {
            Waiting.Remove(waiting);
            waiting.Done();
        }
    }

    private async Task Ping(Region region)
    {
        var answer = new TaskCompletionSource();
        var events = new EventBasedNetListener();
        events.NetworkReceiveUnconnectedEvent += (_, _, _) => answer.TrySetResult();
        var net = new NetManager(events) { UnconnectedMessagesEnabled = true, UnsyncedEvents = true };
        try
        {
            net.Start();
            var address = await Dns.GetHostAddressesAsync(region.Address).ConfigureAwait(false);
            var clock = Stopwatch.StartNew();

            // Whoever greets without a seal is told a number.
            net.SendUnconnectedMessage([.. new Hello("?", default, "", default).ToBytes(), .. new byte[Seal.Size]], new IPEndPoint(address[0], region.Port));
            await answer.Task.WaitAsync(Patience).ConfigureAwait(false);
            region.Ping = (int)clock.ElapsedMilliseconds;
        }
        catch (Exception error) when (error is SocketException or TimeoutException)
        {
            region.Ping = null;
        }
        finally
        {
            net.Stop();
        }
    }
}
