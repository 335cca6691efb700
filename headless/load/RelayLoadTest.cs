using System.Diagnostics;
using System.Net;
using System.Net.Sockets;

namespace Draskel.Headless.Load;

/// <summary>How well a relay serves many raids at once. <c>CoreShare</c>: how much of one core it used. <c>Memory</c>: how many bytes for each raid.</summary>
internal sealed record RelayLoadTest(RelayLoadResults Figures, double CoreShare, double Memory)
{
    /// <summary>How long each raid lasts. They end one after the other, as they do on a server.</summary>
    private static readonly TimeSpan RaidLength = TimeSpan.FromMinutes(5);

    /// <summary>Rooms fill one after the other: each room's players connect this much later than those of the room before.</summary>
    private static readonly TimeSpan Pause = TimeSpan.FromSeconds(0.1);

    private static readonly int Drivers = Environment.ProcessorCount;

    public static RelayLoadTest Measure(int rooms, int players, int cores, TimeSpan time, int strangers)
    {
        using var relay = new RelayProcess(cores);
        var clock = Stopwatch.StartNew();
        var empty = relay.Memory;
        var all = new LoadTestPlayer[rooms * players];
        var figures = Enumerable.Range(0, Drivers).Select(static _ => new RelayLoadResults()).ToArray();
        var isMeasured = false;
        using var isOver = new CancellationTokenSource();
        var drivers = Enumerable.Range(0, Drivers).Select(driver => new Thread(() => Drive(driver))).ToList();
        if (strangers > 0) drivers.Add(new Thread(() => SendNonsense(relay.Port, strangers, isOver.Token)));
        foreach (var driver in drivers) driver.Start();

        AwaitPlayers(all, players);
        Volatile.Write(ref isMeasured, true);
        var from = clock.Elapsed;
        var used = relay.ProcessorTime;
        Thread.Sleep(time);
        var share = (relay.ProcessorTime - used) / (clock.Elapsed - from);
        var memory = (double)(relay.Memory - empty) / rooms;
        isOver.Cancel();
        foreach (var driver in drivers) driver.Join();

        var sum = new RelayLoadResults();
        foreach (var some in figures) sum.Add(some);
        return new(sum, share, memory);

        void Drive(int driver)
        {
            var mine = Enumerable.Range(0, all.Length).Where(i => i % Drivers == driver).ToArray();
            foreach (var i in mine)
            {
                var room = i / players;
                all[i] = new LoadTestPlayer(relay.Port, i, connectsAt: room * Pause, now => RoomAt(room, now), checksRelay: i % players == 0, figures[driver]);
            }

            for (var isNew = true; !isOver.IsCancellationRequested;)
            {
                if (isNew && Volatile.Read(ref isMeasured))
                {
                    isNew = false;
                    figures[driver].Clear();
                }

                foreach (var i in mine) all[i].Service(clock.Elapsed);
                Thread.Sleep(1);
            }

            foreach (var i in mine) all[i].Leave();
        }

        string RoomAt(int room, TimeSpan now) => $"{room}, raid {(int)((now / RaidLength) + ((double)room / rooms))}";
    }

    /// <summary>Waits until each player has been in a running raid or was refused, and prints how many have joined so far.</summary>
    private static void AwaitPlayers(LoadTestPlayer?[] all, int players)
    {
        var sinceReport = Stopwatch.StartNew();
        while (!all.All(static player => player is { IsWarm: true }))
        {
            Thread.Sleep(100);
            if (sinceReport.Elapsed < TimeSpan.FromSeconds(3)) continue;
            var full = all.Chunk(players).Count(static room => room.All(static player => player?.Tick > 0));
            var within = all.Count(static player => player?.Tick > 0);
            Console.Error.WriteLine($"{full} of {all.Length / players} rooms are full, with {within} of {all.Length} players");
            sinceReport.Restart();
        }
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
