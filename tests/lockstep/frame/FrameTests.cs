/*
 * Checks the rules of a frame that a repeatable simulation rests on: when entities and storage
 * end, what a pass visits, and that equal frames stay equal. A test usually takes a TestFrame from
 * SmallGame, changes its Frame by hand and calls Step to end the tick, because a place freed in
 * one tick is only handed out again after it. With makes an entity whose MapEntityLink carries a
 * number to recognise it by. Churn supplies random but repeatable work.
 */
namespace Draskel.Lockstep.Tests;

public sealed class FrameTests
{
    [Fact]
    public void A_destroyed_entity_is_gone_at_once_but_its_place_rests_until_the_next_tick()
    {
        using var test = SmallGame.Frame();
        var frame = test.Frame;
        var first = With(frame, 5);
        // Kept on purpose beyond the entity's end: the write of 99 below goes to the old place,
        // which must not belong to the second entity yet.
        ref var late = ref frame.Ref<MapEntityLink>(first);

        frame.Destroy(first);
        late.Index = 99;
        var second = With(frame, 6);

        Assert.False(frame.Exists(first));
        Assert.Equal(default, frame.Create(AssetGuid.None));
        Assert.NotEqual(first.Index, second.Index);
        Assert.Equal(6, frame.Ref<MapEntityLink>(second).Index);

        test.Step();
        var third = frame.Create();
        // The place comes back with a version one higher, so the handle in first still doesn't
        // match the new entity.
        Assert.Equal((first.Index, first.Version + 1), (third.Index, third.Version));
        Assert.False(frame.Has<MapEntityLink>(third));
    }

    [Fact]
    public void A_pass_skips_what_was_made_during_it_and_survives_what_ends()
    {
        using var test = SmallGame.Frame();
        var frame = test.Frame;
        var entities = Enumerable.Range(0, 130).Select(i => With(frame, i)).ToArray();
        frame.Destroy(entities[3]);
        frame.Remove<MapEntityLink>(entities[10]);
        test.Step();

        var visited = new List<int>();
        foreach (var entity in frame.Each<MapEntityLink>())
        {
            visited.Add(frame.Ref<MapEntityLink>(entity).Index);
            if (visited.Count == 1)
            {
                With(frame, 1000); // takes place 3, which is still ahead
                frame.Destroy(entities[5]);
                frame.Set(entities[10], new MapEntityLink { Index = 10 });
            }

            foreach (var inner in frame.Each<MapEntityLink>()) Assert.True(frame.Exists(inner));
        }

        // 3 is missing because the entity now in its place was made during the pass, and 5 because
        // it ended before its turn. 10 is there: its component was added during the pass, but the
        // entity is older. That leaves 128 numbers in order of place.
        Assert.Equal(Enumerable.Range(0, 130).Except([3, 5]), visited);
    }

    [Fact]
    public void Lists_keep_their_order_grow_and_recognise_old_handles()
    {
        using var test = SmallGame.Frame();
        var heap = test.Frame.Heap;
        var handle = heap.Allocate<int>(2);
        var list = heap.List(handle);
        for (var i = 0; i < 100; i++) list.Add(i);
        list.RemoveAt(0);
        list.Insert(1, 500);
        Assert.Equal([1, 500, 2, 3], list.Span[..4].ToArray());
        Assert.Equal(100, heap.List(handle).Count);

        // Free clears the handle it is given, so a copy is needed to try out a stale one. It reads
        // as an empty list, and adding through it must not reach the list allocated next.
        var old = handle;
        heap.Free(ref handle);
        Assert.True(handle.IsNone);
        Assert.Equal(0, heap.List(old).Count);

        var other = heap.Allocate<int>();
        heap.List(old).Add(1);
        Assert.Equal(0, heap.List(other).Count);
    }

    [Fact]
    public void Storage_is_used_again_from_the_next_tick_on()
    {
        using var test = SmallGame.Frame();
        var frame = test.Frame;
        for (var round = 0; round < 50; round++)
        {
            var handle = frame.Heap.Allocate<long>(4);
            for (var i = 0; i < 300; i++) frame.Heap.List(handle).Add(i);
            frame.Heap.Free(ref handle);
            test.Step();
            // The first rounds may still grow the frame; after round 5 its size must have settled.
            // 300 longs take 2400 bytes, so 44 more rounds without reuse would add over 100,000.
            if (round == 5) _settled = frame.UsedBytes;
        }

        Assert.Equal(_settled, frame.UsedBytes);
    }

    private int _settled;

    [Fact]
    public void Two_copies_stepped_alike_stay_equal_to_the_last_byte()
    {
        using var one = SmallGame.Frame(new Churn());
        using var two = SmallGame.Frame(new Churn());
        one.Step(100);
        two.Step(20);
        // The two have run for different times until now, so the copy has to bring everything the
        // next ticks depend on, the random generator included.
        two.Frame.CopyFrom(one.Frame);
        for (var tick = 0; tick < 300; tick++)
        {
            one.Step();
            two.Step();
            Assert.Equal(one.Frame.Checksum(), two.Frame.Checksum());
        }

        // Goes back to an earlier, shorter frame, and runs the same ticks again.
        var saved = one.Frame.Bytes.ToArray();
        one.Step(60);
        var expected = one.Frame.Checksum();
        one.Frame.CopyFrom(saved);
        one.Step(60);
        Assert.Equal(expected, one.Frame.Checksum());
    }

    [Fact]
    public void A_failing_system_is_told_once_and_the_tick_goes_on()
    {
        var lines = new List<string>();
        var after = new Churn();
        using var test =
            new TestFrame(new SmallGame(), new SmallConfig(), systems: [new Failing(), after], log: (_, line) => lines.Add(line));
        test.Step(30);
        // Failing throws in each of the 30 ticks but is logged once. Churn comes after it in the
        // list, so its entities show that the rest of the tick still runs.
        Assert.Single(lines, line => line.Contains("Failing") && line.Contains("on purpose"));
        Assert.Equal(30, test.Frame.Number);
        Assert.True(test.Frame.Count<MapEntityLink>() > 0);
    }

    [Fact]
    public void A_frame_of_an_ended_session_reads_as_empty()
    {
        var test = SmallGame.Frame();
        var entity = With(test.Frame, 1);
        test.Dispose();
        Assert.False(test.Frame.Exists(entity));
        Assert.Empty(Visit(test.Frame));
    }

    private static List<EntityHandle> Visit(Frame frame)
    {
        var all = new List<EntityHandle>();
        foreach (var entity in frame.Each<MapEntityLink>()) all.Add(entity);
        return all;
    }

    private static EntityHandle With(Frame frame, int index)
    {
        var entity = frame.Create();
        frame.Set(entity, new MapEntityLink { Index = index });
        return entity;
    }

    private sealed class Failing : TickSystem
    {
        public override void Update(Frame frame) => throw new InvalidOperationException("on purpose");
    }

    /// <summary>Creates and ends entities and lists at random.</summary>
    private sealed class Churn : TickSystem
    {
        public override void Update(Frame frame)
        {
            for (var i = 0; i < 5; i++) With(frame, frame.RNG.Next(0, 1000));
            foreach (var entity in frame.Each<MapEntityLink>())
            {
                if (frame.RNG.Next(0, 20) == 0) frame.Destroy(entity);
            }

            var list = frame.Heap.Allocate<int>();
            for (var i = frame.RNG.Next(0, 40); i > 0; i--) frame.Heap.List(list).Add(i);
            // Lists that aren't freed lose their handle but stay in the heap, so later ones find
            // it partly filled.
            if (frame.RNG.Next(0, 3) > 0) frame.Heap.Free(ref list);
        }
    }
}
