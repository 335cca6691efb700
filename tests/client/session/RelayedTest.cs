using System.Diagnostics;
using Draskel.Online;

namespace Draskel.Client.Tests;

/// The whole client and a true relay at this machine. Others may play too.
public abstract class RelayedTest : PlayedTest
{
    internal const string Room = "room";

    readonly Relay relay = Relay.Start(0, isPublic: false);

    protected RelayedTest() => MeetAt(Port);

    protected static bool HasBegun => Q.IsRunning && Q.FV.Global.Playing && Q.FV.Exists(Q.Me);

    protected int Port => relay.Port;
    protected Stranger? Stranger { get; set; }

    protected static void Join(int players) =>
        MultiplayerManager.Instance!.ConnectToSessionGame(Room, "", players, MultiplayerManager.SessionMode.Networked);

    /// The server sends everybody there.
    protected void MeetAt(int port) => Backend.Relay = new("local", "127.0.0.1", port);

    protected void EndRelay() => relay.Dispose();

    /// A relay goes by the true clock. The limit is only there so that a failure ends.
    protected void UntilTheRelay(Func<bool> happened)
    {
        for (var clock = Stopwatch.StartNew(); !happened(); Thread.Yield())
        {
            if (clock.Elapsed > TimeSpan.FromMinutes(2)) Assert.Fail($"It never happened. {string.Join('\n', Faults())}");
            Stranger?.Play();
            Frame();
        }
    }

    public override void Dispose()
    {
        Stranger?.Leave();
        relay.Dispose();
        base.Dispose();
    }
}
