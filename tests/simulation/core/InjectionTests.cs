/*
 * Sends maps and navigation meshes into a raid as a player would and checks whether the asset
 * CustomMap comes into being or which error is recorded. A drawing goes through Pack, which
 * compresses it, and Pieces, which cuts it into numbered commands, and Send then hands over one
 * piece per tick. Two tests use the handler for state outside the frame instead, which brings a
 * latecomer what the others already have. Damaged, oversized and endless input must end in a
 * refusal and leave no asset behind.
 */
using System.IO.Compression;
using System.Text;

namespace Draskel.Simulation.Tests;

public sealed class InjectionTests
{
    /// <summary>
    /// The sound drawing that other tests spoil. They replace exact bits of this text, such as the
    /// biome and the start of the blocks, so a change of spelling or spacing here would turn their
    /// replacements into nothing.
    /// </summary>
    private const string Drawing = """
        { "size": [40, 40], "biome": "desert", "blocks": [[10, 0, 4, 2, 90]], "spawns": [[-10, 10]], "exits": [[0, 10]] }
        """;

    /// <summary>The packed map. It is so long that it has to be sent in three pieces.</summary>
    private static readonly byte[] Packed = Pack(Encoding.UTF8.GetBytes(Drawing + new string(' ', 9000)), CompressionLevel.NoCompression);

    [Fact]
    public void A_map_that_a_player_sends_in_pieces_is_there_for_the_raid()
    {
        using var raid = new Arena(slots: 1).Join("ann").Step();
        // Two of three pieces don't make a map yet.
        Send(raid, Pieces(Packed)[..2]);
        Assert.Null(MapOf(raid));

        // The player sends the map again, from its first piece on.
        Send(raid, Pieces(Packed));
        raid.Send(0, new SpawnMapCommand { Map = AssetGuid.Of("CustomMap") }).Step();
        // The size is the one from the drawing, which shows that the raid runs on the map that was
        // sent.
        Assert.Equal(new FixedVector2(40, 40), raid.Frame.Ref<GameMap>(Assert.Single(raid.All<GameMap>())).MapSize);
        Assert.NotNull(raid.Frame.FindAsset<NavMesh>(raid.Global.CurrentNavMeshRef));
        Assert.Empty(raid.Errors);

        // The name is taken by now, so the same pieces end in one error.
        Send(raid, Pieces(Packed));
        Assert.Contains("already exists", Assert.Single(raid.Errors));
    }

    [Theory]
    [InlineData(2)]   // the last piece comes after he has joined
    [InlineData(3)]
    public void Whoever_joins_late_gets_what_was_sent_beside_the_frame(int missed)
    {
        using var raid = new Arena(slots: 1).Join("ann").Step();
        Send(raid, Pieces(Packed)[..missed]);

        using var latecomer = new Arena(slots: 1);
        var stream = BitStream.Write();
        raid.Frame.Handlers<IStateOutsideFrame>()[0].Write(stream);
        // Read only checks the stream and returns an action; the latecomer's state changes when
        // that is called. A null would mean that the stream was refused.
        latecomer.Frame.Handlers<IStateOutsideFrame>()[0].Read(latecomer.Frame.Context, BitStream.Read(stream.ToArray()))!();
        // With two pieces passed on, the third completes the map here. With three, the range is
        // empty and the map must already be there.
        Send(latecomer, Pieces(Packed)[missed..]);
        Assert.NotNull(latecomer.Frame.FindAsset<NavMesh>(MapOf(latecomer)!.NavMeshes[0].Id));
    }

    /// <summary>A frame from another machine brings along the maps that were added to its raid, and these may be damaged. Neither half a surrogate pair nor
    /// broken UTF-8 may end the program.</summary>
    [Theory]
    [InlineData("\"biome\": \"\\ud800\"", 1, false)]
    [InlineData("\"\\ud800\": 1", 1, false)]
    [InlineData("\"biome\": \"\u00ff\"", 1, false)]
    [InlineData("\"biome\": \"desert\"", 1, true)]
    [InlineData("\"biome\": \"desert\"", 2, false)]   // With other players in the raid, none may bring a map.
    public void Beside_a_frame_only_a_sound_map_is_taken_and_only_by_who_plays_alone(string biome, int slots, bool isTaken)
    {
        using var latecomer = new Arena(slots: slots);
        var drawing = Drawing.Replace("\"biome\": \"desert\"", biome);
        var stream = BitStream.Write();
        // Builds by hand a stream with one added map: the count, then its name, then its packed
        // bytes.
        stream.SerializeCount(1);
        // Latin-1 writes ÿ as the single byte FF, which never occurs in UTF-8. The surrogate cases
        // stay plain ASCII here and break only when the JSON escape is decoded.
        foreach (var bytes in (byte[][])[[.. "CustomMap"u8], Pack(Encoding.Latin1.GetBytes(drawing), CompressionLevel.Optimal)])
        {
            // A foreach variable can't be passed by reference, hence the copy.
            byte[]? part = bytes;
            stream.Serialize(ref part);
        }

        var taken = latecomer.Frame.Handlers<IStateOutsideFrame>()[0].Read(latecomer.Frame.Context, BitStream.Read(stream.ToArray()));
        Assert.Equal(isTaken, taken != null);
    }

    [Fact]
    public void A_ground_that_a_player_has_baked_arrives_as_it_was()
    {
        using var raid = Arena.WithDesignersData(slots: 1).Join("ann").Step();
        var own = raid.Frame.FindAsset<MapAsset>("desert")!.NavMeshes[0];
        // The mesh is sent bare, without a map around it, and is then found under the name of the
        // command.
        Send(raid, Pieces(Pack(NavMeshStream.Write(own), CompressionLevel.Optimal)));
        var sent = raid.Frame.FindAsset<NavMesh>("CustomMap")!;
        Assert.Empty(raid.Errors);
        // Compares the triangles in their order; a different count would fail too, since the
        // sequences would differ in length.
        Assert.Equal(
            Enumerable.Range(0, own.TriangleCount).Select(own.Triangle),
            Enumerable.Range(0, sent.TriangleCount).Select(sent.Triangle));
    }

    /// <summary>A client may send a damaged navigation mesh. It could lead agents in circles, or keep the raid from going on.</summary>
    [Theory]
    [InlineData("cut short")]
    [InlineData("one triangle twice")]
    [InlineData("far away")]
    [InlineData("too large")]
    public void What_is_no_ground_is_refused(string fault)
    {
        using var raid = new Arena(slots: 1).Join("ann").Step();
        int[] corners = fault == "far away" ? [0, 0, 300 << 16, 0, 0, 1] : [0, 0, 1 << 16, 0, 0, 1 << 16];
        var count = fault switch { "one triangle twice" => 2, "too large" => 5000, _ => 1 };
        // Writes the stream by hand: one leading byte, the count, then seven numbers of four bytes
        // for each triangle. One triangle thus takes 1 + 4 + 28 = 33 bytes, and cutting the last
        // one off leaves its final number incomplete.
        var bytes = new List<byte> { 1 };
        bytes.AddRange(BitConverter.GetBytes(count));
        for (var i = 0; i < count; i++)
            foreach (var number in (int[])[.. corners, 0]) bytes.AddRange(BitConverter.GetBytes(number));
        if (fault == "cut short") bytes.RemoveAt(bytes.Count - 1);

        Send(raid, Pieces(Pack([.. bytes], CompressionLevel.Optimal)));
        Assert.Contains("is no navigation mesh", Assert.Single(raid.Errors));
        Assert.Null(raid.Frame.FindAsset<NavMesh>("CustomMap"));
    }

    [Theory]
    [InlineData("a short piece", "instead of 4096")]
    [InlineData("not packed", "can't be unpacked")]
    [InlineData("too large", "can't be unpacked")]
    [InlineData("something else", "is no map")]
    [InlineData("no name", "has no name")]   // it couldn't be found
    public void What_is_no_map_is_refused(string fault, string error)
    {
        using var raid = new Arena(slots: 1).Join("ann").Step();
        // A short piece and a missing name start from the sound map and are spoilt below. The 65
        // MiB of zeros shrink to a few pieces, so their size shows only while they are being
        // unpacked.
        var pieces = Pieces(fault switch
        {
            "not packed" => Encoding.UTF8.GetBytes(Drawing),
            "too large" => Pack(new byte[65 << 20], CompressionLevel.Optimal),
            "something else" => Pack("{ \"size\": "u8.ToArray(), CompressionLevel.Optimal),
            _ => Packed,
        });
        // The middle piece is cut, because only the last one may be shorter than 4096 bytes.
        if (fault == "a short piece") pieces[1].Data = pieces[1].Data[..100];
        foreach (var piece in pieces) piece.Path = fault == "no name" ? "" : piece.Path;
        Send(raid, pieces);

        // Looks at the first error alone, as the pieces that follow may cause more.
        Assert.Contains(error, raid.Errors[0]);
        Assert.Null(MapOf(raid));
    }

    /// <summary>A map is built within one tick. If that took too long, the raid would stand still.</summary>
    [Theory]
    [InlineData("[0, 5, 140737488355327, 1]", 1, "reaches 256 units")]
    [InlineData("[10, 5, 1, 1]", 20_000, "has 20001 entries")]
    [InlineData("[10, 5, 100, 1]", 200, "cross too often")]
    public void A_map_that_would_take_for_ever_is_refused(string block, int times, string error)
    {
        using var raid = new Arena(slots: 1).Join("ann").Step();
        // The copies are put before the block that is already there, so 20,000 of them make 20,001
        // entries. Compression keeps such repetitive text small enough to send.
        var map = Drawing.Replace("\"blocks\": [", "\"blocks\": [" + string.Concat(Enumerable.Repeat(block + ", ", times)));
        Send(raid, Pieces(Pack(Encoding.UTF8.GetBytes(map), CompressionLevel.Optimal)));
        Assert.Contains(error, Assert.Single(raid.Errors));
        Assert.Null(MapOf(raid));
    }

    [Fact]
    public void Pieces_that_never_end_are_left_out()
    {
        using var raid = new Arena(slots: 1).Join("ann").Step();
        // The second of three pieces comes 300 times, so the set is never complete. It must be
        // given up with a single error and not with one for each piece.
        var piece = new InjectAssetCommand { Path = "CustomMap", Data = new byte[4096], PartNumber = 2, Parts = 3 };
        Send(raid, [.. Enumerable.Repeat(piece, 300)]);
        Assert.Contains("never ends", Assert.Single(raid.Errors));
    }

    [Fact]
    public void A_guessed_tick_takes_nothing_in()
    {
        // The arena's ticks are unverified here. All three sound pieces arrive, and still no map
        // may appear.
        using var raid = new Arena(verified: false).Join("ann").Step();
        Send(raid, Pieces(Packed));
        Assert.Null(MapOf(raid));
    }

    private static MapAsset? MapOf(Arena raid) => raid.Frame.FindAsset<MapAsset>("CustomMap");

    private static void Send(Arena raid, InjectAssetCommand[] pieces)
    {
        foreach (var piece in pieces) raid.Send(0, piece).Step();
    }

    private static byte[] Pack(byte[] bytes, CompressionLevel level)
    {
        using var packed = new MemoryStream();
        // The inner stream has to be closed before ToArray, because GZipStream writes its last
        // bytes on disposal. Without that the result would be cut short.
        using (var packing = new GZipStream(packed, level, leaveOpen: true)) packing.Write(bytes);
        return packed.ToArray();
    }

    private static InjectAssetCommand[] Pieces(byte[] bytes)
    {
        var pieces = bytes.Chunk(4096).ToArray();
        // Part numbers start at 1. Number and total are single bytes, so the input may have at
        // most 255 pieces, or 1,044,480 bytes.
        return [.. pieces.Select((data, place) => new InjectAssetCommand
        {
            Path = "CustomMap", Data = data, PartNumber = (byte)(place + 1), Parts = (byte)pieces.Length,
        })];
    }
}
