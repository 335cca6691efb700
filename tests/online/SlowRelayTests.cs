namespace Draskel.Online.Tests;

/// <summary>The relay can't step a raid in time, because its machine is busy or one tick takes long.</summary>
public sealed class SlowRelayTests() : PlayedRoom(slots: 3, Later)
{
    private static readonly Queue<(Action Work, TaskCompletionSource Done)> Waiting = [];

    [Fact]
    public void Ticks_go_on_until_the_raid_is_ten_seconds_behind_and_then_at_its_speed()
    {
        var player = Enter("a");
        player.Say(MessageKind.PlayerData);
        Run(300, player.Follow);
        Assert.InRange(Room.Tick, 298, 302);
        Run(900, player.Follow);
        Assert.InRange(Room.Tick, 598, 602);

        // The relay steps the first tick alone. After that, it steps up to a second of ticks at a time.
        for (var turn = 0; turn < 6; turn++)
        {
            StepWaiting();
            Run(1, player.Follow);
        }

        Run(300, player.Follow);
        Assert.InRange(Room.Tick, 898, 906);
        Assert.False(player.IsKicked);
    }

    private static Task Later(Action work)
    {
        var done = new TaskCompletionSource();
        Waiting.Enqueue((work, done));
        return done.Task;
    }

    private static void StepWaiting()
    {
        var (work, done) = Waiting.Dequeue();
        work();
        done.SetResult();
    }
}
