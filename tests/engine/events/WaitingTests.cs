namespace Draskel.Engine.Tests;

/// <summary>Routines, delayed calls and tasks.</summary>
public class WaitingTests : FrameTest
{
    private readonly Witness _witness = new([]);
    private readonly Node _node;

    public WaitingTests() => _node = InScene(new Node("waiter") { _witness });

    [Fact]
    public void A_routine_runs_at_once_up_to_its_first_wait()
    {
        var isOpen = true;
        var routine = _witness.Run(Steps());
        Assert.Equal(["begins"], Told());
        Frame();
        Assert.Equal(["open"], Told());
        Frame();
        Assert.Equal(["no time"], Told());
        Frame(32);
        Assert.Equal(["half a second"], Told());
        Assert.True(routine.Done);

        IEnumerator<Wait> Steps()
        {
            Story.Add("begins");
            yield return Wait.Until(() => isOpen);
            Story.Add("open");
            yield return Wait.Seconds(0);
            Story.Add("no time");
            yield return Wait.Seconds(.5f);
            Story.Add("half a second");
        }
    }

    /// <summary>At the end of a frame, a routine shows a screen and starts another routine, which fills it. The player must see both in the same
    /// picture.</summary>
    [Fact]
    public void The_end_of_a_frame_goes_round_until_nobody_waits()
    {
        _witness.Run(Show());
        Frame();
        Assert.Equal(["screen", "tiles"], Told());
        Frame();
        Assert.Equal(["screen again"], Told());

        IEnumerator<Wait> Show()
        {
            yield return Wait.EndOfFrame;
            Story.Add("screen");
            _witness.Run(Repaint());
            yield return Wait.EndOfFrame;
            Story.Add("screen again");
        }

        IEnumerator<Wait> Repaint()
        {
            yield return Wait.EndOfFrame;
            Story.Add("tiles");
        }
    }

    [Fact]
    public void Who_waits_for_another_goes_on_in_the_frame_in_which_that_one_ends()
    {
        _witness.Run(Outer());
        Frame();
        Assert.Equal(["inner", "outer"], Told());

        IEnumerator<Wait> Outer()
        {
            yield return Wait.For(_witness.Run(Inner()));
            Story.Add("outer");
        }

        IEnumerator<Wait> Inner()
        {
            yield return Wait.Frame;
            Story.Add("inner");
        }
    }

    [Theory]
    [InlineData("nothing", "call, repeated call, routine, task, tween, tween call")]
    [InlineData("component disabled", "call, repeated call, routine, task, tween, tween call")]
    [InlineData("node deactivated", "call, repeated call, task, tween, tween call")]
    [InlineData("node destroyed", "task, tween call")]
    [InlineData("all tweens killed", "call, repeated call, routine, task")]
    public void What_goes_on_after(string what, string goesOn)
    {
        _witness.Run(Steps());
        _witness.Invoke(() => Story.Add("call"), .25f);
        _witness.Invoke(() => Story.Add("repeated call"), .25f, every: 10);
        Tweens.To(_node, () => 0f, _ => { }, 1, .25f).OnComplete(() => Story.Add("tween"));
        Tweens.Call(.25f, () => Story.Add("tween call"));
        MainThread.Post(() => MainThread.Forget(Task(), "waiting"));
        Frame();

        if (what == "component disabled") _witness.Enabled = false;
        if (what == "node deactivated") _node.Active = false;
        if (what == "node destroyed") _node.Destroy();
        if (what == "all tweens killed") Assert.Equal(2, Tweens.KillAll());
        Frame(20);
        Assert.Equal(goesOn, string.Join(", ", Told().Order()));

        IEnumerator<Wait> Steps()
        {
            yield return Wait.Seconds(.25f);
            Story.Add("routine");
        }

        async Task Task()
        {
            await MainThread.NextFrame();
            await MainThread.NextFrame();
            Story.Add("task");
        }
    }

    [Fact]
    public void Cancelling_a_call_ends_all_that_are_pending()
    {
        _witness.Invoke(Ring, .1f);
        _witness.Invoke(Ring, .2f);
        _witness.CancelInvoke(Ring);
        _witness.Invoke(Ring, .25f, every: .125f);
        Frame(32);
        Assert.Equal(["ring", "ring", "ring"], Told());

        void Ring() => Story.Add("ring");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]    // by hands that play in the player's place
    public void A_task_comes_back_from_other_threads_into_a_frame_and_its_failure_is_logged(bool byHands)
    {
        var frames = Environment.CurrentManagedThreadId;
        var work = new TaskCompletionSource();
        if (!byHands) MainThread.Post(Begin);
        Engine.Frame(Input, 1f / 64, byHands ? _ => Begin() : null);
        new Thread(work.SetResult).Start();
        while (Story.Count == 0) Frame();
        Frame();
        Assert.Equal([$"thread {frames}"], Told());
        Assert.Contains("Loading the map: No such map.", Assert.Single(Faults()));

        void Begin() => MainThread.Forget(Load(), "Loading the map");

        async Task Load()
        {
            await work.Task;
            Story.Add($"thread {Environment.CurrentManagedThreadId}");
            throw new FileNotFoundException("No such map.");
        }
    }
}
