namespace Draskel.Lockstep.Tests;

public sealed class FrameLoadingTests
{
    [Fact]
    public void A_frame_from_another_machine_goes_on_like_its_own()
    {
        using var one = SmallGame.Frame(new Harvest());
        using var two = SmallGame.Frame(new Harvest());
        one.Step(200);
        Assert.True(two.Frame.TryLoad(one.Frame.Bytes));
        one.Step(100);
        two.Step(100);
        Assert.Equal(one.Frame.Checksum(), two.Frame.Checksum());
    }

    /// Whatever is taken in has to be safe to play on with: a write outside the frame would end this very process.
    [Fact]
    public void A_damaged_frame_is_refused_or_harmless()
    {
        using var source = SmallGame.Frame(new Harvest());
        source.Step(200);
        var random = new Random(3);
        var refused = 0;
        for (var i = 0; i < 3000; i++)
        {
            var bytes = source.Frame.Bytes.ToArray();
            for (var damages = random.Next(1, 4); damages > 0; damages--)
            {
                // Most of a frame is zeros: half of the damage hits something that is there.
                var at = random.Next(bytes.Length / 4) * 4;
                while (damages % 2 == 0 && BitConverter.ToInt32(bytes, at) == 0) at = random.Next(bytes.Length / 4) * 4;
                BitConverter.TryWriteBytes(bytes.AsSpan(at),
                    random.Next(3) == 0 ? random.Next() : BitConverter.ToInt32(bytes, at) ^ (1 << random.Next(32)));
            }

            using var target = SmallGame.Frame(new Harvest());
            if (target.Frame.TryLoad(bytes)) target.Step(3);
            else refused++;
        }

        Assert.InRange(refused, 300, 2900);
        using var empty = SmallGame.Frame();
        Assert.False(empty.Frame.TryLoad(source.Frame.Bytes[..^64]));
        Assert.False(empty.Frame.TryLoad([]));
        Assert.Equal(0, empty.Frame.Number);
    }

    /// Fields and lists that come, grow and go.
    private sealed class Harvest : FreeSystem
    {
        public override void Update(Frame frame)
        {
            var entity = frame.Create();
            frame.Set(entity, new Field
            {
                Visitors = frame.Heap.Allocate<EntityHandle>(2), Harvests = frame.Heap.AllocateDictionary<EntityHandle, Fixed>(1),
            });
            foreach (var field in frame.Each<Field>())
            {
                ref var visited = ref frame.Ref<Field>(field);
                frame.Heap.List(visited.Visitors).Add(entity);
                frame.Heap.Dictionary(visited.Harvests).TryAdd(entity, frame.Number);
                if (frame.RNG.Next(0, 20) != 0) continue;
                frame.Heap.Free(ref visited.Visitors);
                frame.Heap.Free(ref visited.Harvests);
                frame.Destroy(field);
            }
        }
    }
}
