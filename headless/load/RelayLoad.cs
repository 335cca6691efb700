using System.Diagnostics;
using System.Net;
using System.Net.Sockets;

namespace Draskel.Headless.Load;

/// What a relay with many rooms does to its packets. Delays are in milliseconds. `Missing`: ticks for which no packet of their own came. On a busy
/// machine those aren't lost: whoever hasn't been heard for a sixth of a second is sent fewer packets, each with more ticks.
internal sealed record RelayLoad(double Packets, double Delay50, double Delay99, double Missing, double CoreShare)
{
    private static readonly int Drivers = Environment.ProcessorCount;

    /// In ticks. Until then the runtime compiles the relay, on the same core.
    private const int WarmUp = 900;
    public static RelayLoad Measure(int rooms, TimeSpan time, int strangers)
    {
        using var relay = new RelayProcess();
        var clock = Stopwatch.StartNew();
        var players = new LoadPlayer[rooms * 9];
        using var isOver = new CancellationTokenSource();
        var drivers = Enumerable.Range(0, Drivers).Select(driver => new Thread(() => Drive(driver))).ToList();
        if (strangers > 0) drivers.Add(new Thread(() => SendNonsense(relay.Port, strangers, isOver.Token)));
        foreach (var driver in drivers) driver.Start();

        TellWhoJoins(players);
        foreach (var player in players) player.IsMeasured = true;
        var (from, used) = (clock.Elapsed, relay.ProcessorTime);
        Thread.Sleep(time);

        // Where a slow machine has brought somebody nothing yet, there is nothing to measure.
        while (players.Any(player => player.Arrivals.Count == 0)) Thread.Sleep(100);
        var seconds = (clock.Elapsed - from).TotalSeconds;
        var share = (relay.ProcessorTime - used).TotalSeconds / seconds;
        isOver.Cancel();
        foreach (var driver in drivers) driver.Join();

        var delays = players.SelectMany(Delays).Order().ToArray();
        var expected = players.Sum(player => player.Arrivals[^1].Tick - player.Arrivals[0].Tick + 1);
        return new(delays.Length / seconds, delays[delays.Length / 2], delays[delays.Length * 99 / 100],
            1 - ((double)delays.Length / expected), share);

        void Drive(int driver)
        {
            var mine = Enumerable.Range(0, players.Length).Where(i => i % Drivers == driver).ToArray();
            foreach (var i in mine) players[i] = new LoadPlayer(relay.Port, $"room {i / 9}", i);
            while (!isOver.IsCancellationRequested)
            {
                foreach (var i in mine) players[i].Service(clock.Elapsed);
                Thread.Sleep(1);
            }

            foreach (var i in mine) players[i].Leave();
        }
    }

    /// Until everybody is there and has played a while.
    private static void TellWhoJoins(LoadPlayer?[] players)
    {
        var rooms = players.Length / 9;
        var told = Stopwatch.StartNew();
        while (!players.All(static player => player?.Tick >= WarmUp))
        {
            Thread.Sleep(100);
            if (told.Elapsed < TimeSpan.FromSeconds(3)) continue;
            var full = players.Chunk(9).Count(static room => room.All(static player => player?.Tick > 0));
            var within = players.Count(static player => player?.Tick > 0);
            Console.Error.WriteLine(full < rooms ? $"{full} of {rooms} rooms are full, with {within} of {players.Length} players" : "All rooms are full. The relay warms up");
            told.Restart();
        }
    }

    /// How much later than the most punctual one each of a player's ticks came.
    private static IEnumerable<double> Delays(LoadPlayer player)
    {
        var first = player.Arrivals.Min(arrival => arrival.Time - (arrival.Tick * LoadPlayer.TickLength));
        return player.Arrivals.Select(arrival => (arrival.Time - (arrival.Tick * LoadPlayer.TickLength) - first).TotalMilliseconds);
    }

    private static void SendNonsense(int port, int perSecond, CancellationToken isOver)
    {
        using var stranger = new UdpClient(AddressFamily.InterNetwork);
        var random = new Random(1);
        var clock = Stopwatch.StartNew();
        for (var sent = 0; !isOver.IsCancellationRequested; sent++)
        {
            while (sent > clock.Elapsed.TotalSeconds * perSecond) Thread.Sleep(1);
            var bytes = new byte[random.Next(1, 1400)];
            random.NextBytes(bytes);
            stranger.Send(bytes, new IPEndPoint(IPAddress.Loopback, port));
        }
    }
}
