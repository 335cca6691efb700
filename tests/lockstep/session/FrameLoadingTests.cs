using System.IO.Compression;
using System.Runtime.InteropServices;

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

    /// <summary>A damaged frame that is accepted must still be safe to play on: a write outside the frame's memory would end the whole program.</summary>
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
                // Most of a frame is zeros. So some of the damage is moved to a place with another value.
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

    /// <summary>The first place for lists is never used. A frame in which it is filled could bring a list that reaches far out of the frame.</summary>
    [Fact]
    public unsafe void The_first_place_for_lists_stays_empty()
    {
        using var source = SmallGame.Frame(new Harvest());
        source.Step(20);
        const int firstHandle = 1 << 20;
        var slot = (FrameHeap.Slot*)source.Frame.At(source.Frame.Head.HeapChunks[0]);
        *slot = new FrameHeap.Slot { Offset = -1 << 20, Count = 1000, ElementSize = 4, Generation = 1, SizeClass = 5 };
        Assert.False(source.Frame.Heap.List(new HeapList<int>(firstHandle)).Exists);

        using var target = SmallGame.Frame();
        Assert.False(target.Frame.TryLoad(source.Frame.Bytes));
    }

    /// <summary>Each of the refused values would end a program, or hold it up in every tick.</summary>
    [Theory]
    [InlineData("a deep well", true)]
    [InlineData("a deeper well", false)]
    [InlineData("a text that is longer than its room", false)]
    [InlineData("a long list", true)]
    [InlineData("a longer list", false)]
    [InlineData("a list with two owners", false)]
    public void Values_that_no_rule_writes_are_refused(string value, bool isHonest)
    {
        using var source = SmallGame.Frame();
        var frame = source.Frame;
        var entity = frame.Create();
        frame.Set(entity, new Well { Depth = value == "a deeper well" ? -50_001 : 50_000 });
        frame.Set(entity, new Field { Visitors = frame.Heap.Allocate<EntityHandle>() });
        ref var field = ref frame.Ref<Field>(entity);
        if (value.Contains("text")) MemoryMarshal.AsBytes(new Span<QString64>(ref field.Name))[0] = 64;
        for (var left = value switch { "a long list" => 4096, "a longer list" => 4097, _ => 1 }; left > 0; left--)
            frame.Heap.List(field.Visitors).Add(entity);
        if (value.Contains("owners")) frame.Set(frame.Create(), field);

        using var target = SmallGame.Frame();
        Assert.Equal(isHonest, target.Frame.TryLoad(frame.Bytes));
    }

    /// <summary>Games have to unpack what a relay sends. A harmful relay could keep them busy with a few bytes that unpack to very many.</summary>
    [Fact]
    public void What_unpacks_to_more_than_any_raid_is_none()
    {
        var packed = new byte[1000];
        Assert.True(BrotliEncoder.TryCompress(new byte[9 << 20], packed, out var length));

        using var target = SmallGame.Frame();
        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Null(FrameSnapshot.Unpack(target.Frame.Context, packed.AsSpan(0, length), Baseline.Empty(2)));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 9 << 20);
    }

    /// <summary>No part of a snapshot may take effect before all of it was read.</summary>
    [Fact]
    public void A_damaged_snapshot_changes_nothing_and_throws_nothing()
    {
        using var source = new TestFrame(new Town(), new SmallConfig());
        source.With(0, new Citizen { Name = "Ann" }).Step();
        source.Frame.Handlers<Archive>()[0].Text = "all that was ever said";
        var copy = FrameToCompare.Of(source.Frame);
        var packed = FrameSnapshot.Pack(copy);
        var asked = Baseline.Empty(2) with { Tick = 1, Checksum = copy.Checksum };

        using var target = new TestFrame(new Town(), new SmallConfig());
        var context = target.Frame.Context;
        Assert.Null(FrameSnapshot.Unpack(context, packed, asked with { Tick = 2 }));
        Assert.Null(FrameSnapshot.Unpack(context, packed, asked with { Checksum = 1 }));
        var random = new Random(5);
        for (var i = 0; i < 300; i++)
        {
            var damaged = (byte[])packed.Clone();
            damaged[random.Next(damaged.Length)] ^= (byte)random.Next(1, 256);
            Assert.Null(FrameSnapshot.Unpack(context, damaged, asked));

            // A recording has no hash to compare with. Its damage may go unnoticed, but reading it must not throw.
            FrameSnapshot.Unpack(context, Repack(packed, random))?.Frame.Dispose();
        }

        Assert.Equal((null, ""), (context.Players[0], target.Frame.Handlers<Archive>()[0].Text));
        var snapshot = FrameSnapshot.Unpack(context, packed, asked)!;
        Assert.Null(context.Players[0]);
        snapshot.TakeOver(target.Frame);
        snapshot.Frame.Dispose();
        Assert.Equal(("Ann", "all that was ever said"), (((Citizen)context.Players[0]!).Name, target.Frame.Handlers<Archive>()[0].Text));
    }

    /// <summary>Unpacks a snapshot, damages the data that comes with its frame, and packs it again.</summary>
    private static byte[] Repack(byte[] packed, Random random)
    {
        var whole = new byte[1 << 22];
        Assert.True(BrotliDecoder.TryDecompress(packed, whole, out var length));
        whole[random.Next(4 + BitConverter.ToInt32(whole))] ^= (byte)random.Next(1, 256);
        var again = new byte[BrotliEncoder.GetMaxCompressedLength(length)];
        Assert.True(BrotliEncoder.TryCompress(whole.AsSpan(0, length), again, out length, quality: 1, window: 22));
        return again[..length];
    }

    private sealed class Town : SimulationDefinition
    {
        public override Schema Schema => GameSchema.Instance;
        public override CommandRegistry Commands => GameSchema.Commands;
        public override SystemBase[] CreateSystems(SessionConfig config) => [new Archive()];
        public override SessionConfig CreateConfig() => new SmallConfig();
        public override PlayerData CreatePlayerData() => new Citizen();
        public override void ApplyInput(Frame frame, int slot, PlayerInput input) { }
    }

    private sealed class Citizen : PlayerData
    {
        public string? Name;

        public override void Serialize(BitStream stream) => stream.Serialize(ref Name);
    }

    /// <summary>A system with a text that isn't part of any frame.</summary>
    private sealed class Archive : TickSystem, IStateOutsideFrame
    {
        public string Text { get; set; } = "";

        public override void Update(Frame frame) { }

        public void Write(BitStream stream)
        {
            string? text = Text;
            stream.Serialize(ref text);
        }

        public Action? Read(SessionContext context, BitStream stream)
        {
            string? text = null;
            stream.Serialize(ref text);
            return text == null ? null : () => Text = text;
        }
    }

    /// <summary>Creates and removes entities with fields and lists that grow.</summary>
    private sealed class Harvest : TickSystem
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
