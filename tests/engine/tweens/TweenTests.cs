using System.Numerics;

namespace Draskel.Engine.Tests;

public class TweenTests : FrameTest
{
    private readonly Node _node = new("gun");

    public TweenTests() => InScene(_node);

    [Fact]
    public void A_recoil_killed_with_completion_starts_its_return_and_spares_it()
    {
        _node.LocalMove(new(0, 0, -1), .1f).OnComplete(() => _node.LocalMove(Vector3.Zero, .5f).Ease(Ease.Linear));
        Frame(2);
        Tweens.Kill(_node, complete: true);
        Assert.Equal(-1, _node.LocalPosition.Z);
        Frame(16);
        Assert.Equal(-.5f, _node.LocalPosition.Z, .001f);
        Frame(16);
        Assert.Equal(Vector3.Zero, _node.LocalPosition);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(30)]
    [InlineData(1000)]
    public void Experience_is_paid_once_whether_or_not_a_tap_skips_its_show(int framesBeforeTap)
    {
        var (bar, paid) = (0f, 0);
        var show = Tweens.Sequence()
            .Append(Tweens.To(null, () => bar, value => bar = value, 1, .5f).OnComplete(() => Story.Add("full")))
            .Callback(() => paid += 50)
            .Append(Tweens.Sequence().Interval(.2f).Callback(() => Story.Add("level up")))
            .OnComplete(() => Story.Add("closed"));
        Frame(framesBeforeTap);
        show.Kill(complete: true);
        Frame(100);
        Assert.Equal((1, 50), (bar, paid));
        Assert.Equal(["full", "level up", "closed"], Told());
    }

    [Fact]
    public void One_long_frame_keeps_the_order_of_a_sequence()
    {
        var (x, seen) = (0f, -1f);
        Tweens.Sequence()
            .Append(Tweens.To(null, () => x, value => x = value, 1, .01f).OnComplete(() => Story.Add("first")))
            .Append(Tweens.To(null, () => seen = x, value => x = value, 5, .01f).OnStart(() => Story.Add("second")))
            .Callback(() => Story.Add("last"));
        Frame(seconds: 1);
        Assert.Equal(["first", "second", "last"], Told());
        Assert.Equal((1, 5), (seen, x));
    }

    [Fact]
    public void Nothing_ends_inside_the_call_that_makes_it()
    {
        _node.Scale(2, 0).From(new Vector3(3)).OnComplete(() => Story.Add("grown"));
        Assert.Equal(new(3), _node.LocalScale);
        Assert.Empty(Told());
        Frame();
        Assert.Equal(new(2), _node.LocalScale);
        Assert.Equal(["grown"], Told());
    }

    [Theory]
    [InlineData(2, LoopKind.Restart, .75f, .5f, 1)]
    [InlineData(2, LoopKind.BackAndForth, .75f, .5f, 0)]
    [InlineData(2, LoopKind.Incremental, .75f, 1.5f, 2)]
    [InlineData(-1, LoopKind.BackAndForth, 1.25f, .5f, .5f)]    // killing an endless one with completion just stops it
    public void Loops(int count, LoopKind kind, float after, float there, float end)
    {
        var x = 0f;
        var tween = Tweens.To(null, () => x, value => x = value, 1, .5f).Ease(Ease.Linear).Loops(count, kind);
        Frame((int)(after * 64));
        Assert.Equal(there, x, .001f);
        tween.Kill(complete: true);
        Assert.Equal(end, x, .001f);
    }

    [Fact]
    public void A_sequence_that_swings_back_ends_where_it_began()
    {
        var (x, calls) = (0f, 0);
        Tweens.Sequence()
            .Append(Tweens.To(null, () => x, value => x = value, 1, .25f))
            .Callback(() => calls++)
            .Append(Tweens.To(null, () => x, value => x = value, 3, .25f))
            .Loops(2, LoopKind.BackAndForth);
        Frame(32);
        Assert.Equal(3, x, .1f);
        Frame(40);
        Assert.Equal((0, 2), (x, calls));
    }

    /// <summary>A node that is shaken again while it still moves ends where it began: a button that refuses presses mustn't drift.</summary>
    [Fact]
    public void Shakes_and_punches_end_exactly_where_they_began()
    {
        _node.LocalPosition = new(.1f, .2f, .3f);
        _node.LocalEuler = new(0, 30, 0);
        var (place, turn) = (_node.LocalPosition, _node.LocalRotation);
        for (var i = 0; i < 3; i++)
        {
            Tweens.Kill(_node, complete: true);
            _node.ShakePosition(.5f, new(10), vibrato: 20);
            _node.PunchRotation(new(0, 0, 20), .3f);
            Frame(3);
            Assert.NotEqual(place, _node.LocalPosition);
        }
        Frame(40);
        Assert.Equal((place, turn), (_node.LocalPosition, _node.LocalRotation));
    }

    [Fact]
    public void A_turn_goes_the_short_way()
    {
        _node.LocalEuler = new(0, 350, 0);
        _node.LocalRotate(new(0, 20, 0), .5f).Ease(Ease.Linear);
        Frame(16);
        Assert.Equal(5, _node.LocalEuler.Y, .01f);
    }

    [Fact]
    public void Killing_without_completion_only_cleans_up()
    {
        _node.Move(new(8, 0, 0), 1).OnComplete(() => Story.Add("done")).OnKill(() => Story.Add("cleaned"));
        Tweens.Sequence().Append(Tweens.Call(1, () => Story.Add("done")).OnKill(() => Story.Add("part cleaned")));
        Frame(4);
        var place = _node.Position;
        Assert.Equal(2, Tweens.KillAll());
        Frame(100);
        Assert.Equal(["cleaned", "part cleaned"], Told());
        Assert.Equal(place, _node.Position);
    }

    /// <summary>Once, an error was logged when the program closed while a popup moved.</summary>
    [Theory]
    [InlineData(false, "")]
    [InlineData(true, "called, done, cleaned")]   // The other node is still there.
    public void A_sequence_ends_in_silence_once_all_that_it_moves_is_gone(bool movesAnother, string told)
    {
        var steps = Tweens.Sequence().Append(_node.Move(new(8, 0, 0), .1f)).Interval(.1f).Callback(() => Story.Add("called"));
        if (movesAnother) steps.Append(InScene(new("Other")).Move(new(8, 0, 0), .1f));
        steps.OnComplete(() => Story.Add("done")).OnKill(() => Story.Add("cleaned"));
        Frame(2);
        _node.Destroy();
        Frame(100);
        Assert.Equal(told, string.Join(", ", Told()));
    }

    [Fact]
    public void Every_ease_begins_and_ends_exactly()
    {
        foreach (var ease in Enum.GetValues<Ease>())
        {
            Assert.Equal((0, 1), (ease.At(0), ease.At(1)));
            Assert.Equal(0, ease.At(.0001f), .02f);
            Assert.Equal(1, ease.At(.9999f), .02f);
            Assert.Equal(ease.At(.49999f), ease.At(.50001f), .01f);
        }
    }
}
