using System.Runtime.CompilerServices;

namespace Draskel.Lockstep.Tests;

public sealed class RecordTests
{
    private static readonly Seeding Seeding = new() { Depth = -2, Rows = 3, Crop = Crop.Corn, Distance = Fixed.Ratio(-3, 2) };

    /// <summary><c>EventQueue</c> recognises by this hash an event that is raised again when its tick is run again, so equal values must give equal
    /// hashes.</summary>
    [Fact]
    public void Hashes_follow_the_order_of_names_with_lists_under_their_handles_name()
    {
        Assert.Equal(421338983, Seeding.GetHashCode());
        Assert.Equal(296478, new Basket { ItemsOld = 7, Items = new HeapList<int>(1234) }.GetHashCode());
        Assert.Equal(1145327879, new AssetRefFieldConfig(new AssetGuid(0x1122334455667788)).GetHashCode());
        Assert.Equal(2038002, new QString64("Bo").GetHashCode());
        Assert.Equal(2034158, new QString128("Bo").GetHashCode());
        Assert.Equal(571, default(Barn).GetHashCode());
        Assert.Equal(1181011581, new EventHarvested { Seeding = Seeding, IsDry = true, Song = "Hey" }.GetHashCode());
    }

    [Theory]
    [InlineData(6, 61)]
    [InlineData(200, 1301)]
    public void An_event_without_values_hashes_to_the_prime_of_its_number(int id, int hash) =>
        Assert.Equal(hash, Activator.CreateInstance(GameSchema.GetEventType(id))!.GetHashCode());

    [Theory]
    [InlineData(-1)]
    [InlineData(201)]
    public void An_unknown_event_number_is_refused(int id) =>
        Assert.Throws<ArgumentOutOfRangeException>("eventID", () => GameSchema.GetEventType(id));

    [Fact]
    public void A_record_comes_back_from_a_stream_with_all_that_its_lists_hold()
    {
        using var test = SmallGame.Frame();
        var frame = test.Frame;
        var sent = new Field
        {
            Furrows = -7, Crop = Crop.Wheat, IsFenced = true, Farmer = PlayerHandle.OfSlot(0), Scarecrow = new EntityHandle(5, 2),
            Config = AssetGuid.Of("north"), Area = Fixed.Ratio(5, 4), Gate = new(1, -2, 3), Slope = FixedQuaternion.Euler(0, 90, 0),
            Latest = Seeding, Name = "Löss", Seedings = frame.Heap.Allocate<Seeding>(),
            Harvests = frame.Heap.AllocateDictionary<EntityHandle, Fixed>(),
        };
        sent.Owners[1] = "Bo";
        frame.Heap.List(sent.Seedings).Add(Seeding);
        frame.Heap.Dictionary(sent.Harvests).TryAdd(new EntityHandle(9, 1), 12);

        var stream = BitStream.Write();
        Field.Serialize(ref sent, new RecordStream(frame, stream));
        var bytes = stream.ToArray();

        Field read = default;
        var input = BitStream.Read(bytes);
        Field.Serialize(ref read, new RecordStream(frame, input));
        Assert.False(input.IsCorrupt);
        Assert.Equal([Seeding], frame.Heap.List(read.Seedings).Span.ToArray());
        Assert.True(frame.Heap.Dictionary(read.Harvests).TryGetValue(new EntityHandle(9, 1), out var harvest) && harvest == 12);
        Assert.True(read.Visitors.IsNone);

        // Apart from its new lists, the copy equals what was sent.
        read.Seedings = sent.Seedings;
        read.Harvests = sent.Harvests;
        Assert.Equal(sent.GetHashCode(), read.GetHashCode());

        // A cut stream is noticed and does no harm, wherever it is cut.
        for (var length = 0; length < bytes.Length; length++)
        {
            input = BitStream.Read(bytes.AsSpan(0, length));
            Field.Serialize(ref read, new RecordStream(frame, input));
            Assert.True(input.IsCorrupt);
        }
    }

    [Fact]
    public void Fixed_texts_hold_what_fits_and_refuse_more()
    {
        var longest = new string('x', 31);
        Assert.Equal(longest, new QString64(longest));
        Assert.Equal(62, new QString64(longest).ByteCount);
        Assert.Equal(default, new QString64(null));
        Assert.StartsWith("String is too long", Assert.Throws<ArgumentException>("str", () => new QString64(longest + "x")).Message);
        Assert.Throws<ArgumentException>("str", () => new QString128(new string('x', 64)));
        Assert.Equal((64, 128), (Unsafe.SizeOf<QString64>(), Unsafe.SizeOf<QString128>()));

        var entity = new EntityHandle(4095, 70000);
        Assert.Equal(entity.ToString(), QString64.Of(entity));
    }
}
