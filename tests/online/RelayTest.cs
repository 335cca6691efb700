using System.Diagnostics;
using Draskel.Lockstep;

namespace Draskel.Online.Tests;

/// <summary>Connects players to a relay over real sockets, within this machine.</summary>
public abstract class RelayTest : IDisposable
{
    private protected static readonly RoomOptions Room = new("match", 3) { Properties = new Dictionary<string, string> { ["VERSION"] = "1.0" } };

    /// <summary>How long a test waits before it gives up. No test that passes comes near it.</summary>
    private protected static readonly TimeSpan LongEnough = TimeSpan.FromMinutes(10);

    private protected readonly Relay Relay = Relay.Start(Task.FromResult(PlayedRoom.Rules), port: 0, isPublic: false);
    private protected readonly List<Visitor> Visitors = [];

    public void Dispose()
    {
        foreach (var visitor in Visitors) visitor.Client.Disconnect();
        Relay.Dispose();
    }

    private protected static Relay Guarded(JoinAuthorizer mayEnter)
    {
        var relay = Relay.Start(Task.FromResult(PlayedRoom.Rules), 0, isPublic: false, mayEnter);
        relay.Secret = "";
        return relay;
    }

    private protected Visitor Connect(string user, string version = "1.0", Guid? key = null) => Connect(user, Relay, version, key);

    private protected Visitor Connect(string user, Relay relay, string version = "1.0", Guid? key = null)
    {
        var visitor = new Visitor(user);
        if (key is { } known) visitor.Client.Key = known;
        Visitors.Add(visitor);
        Assert.True(visitor.Client.Connect(new RelaySettings { Port = relay.Port, AppVersion = version }, user));
        Until(() => visitor.Client.IsConnected);
        return visitor;
    }

    private protected static void SetOut(HandClock time, Relay relay, Visitor visitor, RoomOptions room, params Visitor[] all)
    {
        if (all.Length == 0) all = [visitor];
        Assert.True(visitor.Client.Connect(new RelaySettings { Port = relay.Port }, visitor.Client.UserId));
        Pass(1, time, relay, all);
        Assert.True(visitor.Client.JoinOrCreate(room));
        Pass(1, time, relay, all);
    }

    /// <summary>Lets time pass for the relay and these visitors. It stands still otherwise.</summary>
    private protected static void Pass(int seconds, HandClock time, Relay relay, params Visitor[] visitors)
    {
        var step = TimeSpan.FromMilliseconds(10);
        for (var end = time.Now + TimeSpan.FromSeconds(seconds); time.Now < end;)
        {
            time.Now += step;
            relay.Service();
            foreach (var visitor in visitors)
            {
                visitor.Client.Service();
                if (!visitor.IsLoading) visitor.Raid?.Update(step);
            }
        }
    }

    /// <summary>Serves all clients until something has happened.</summary>
    private protected void Until(Func<bool> happened)
    {
        var clock = Stopwatch.StartNew();
        do
        {
            foreach (var visitor in Visitors) visitor.Client.Service();
            RegionList.Service();
            Assert.True(clock.Elapsed < LongEnough, "It never happened.");
            Thread.Sleep(1);
        }
        while (!happened());
    }
}
