/*
 * Records a short local session into memory and plays it again with ReplayResult, which runs the
 * game anew and lists where it departs from the recording. Record makes the file and Play reads it
 * back; Unpack and Pack let a test change the bytes beneath the compression. The Wells system
 * gives the session random but repeatable changes, and can be told to err at one tick. Other tests
 * cut the file short, damage it or let it begin late.
 */
using System.IO.Compression;
using System.Text;

namespace Draskel.Lockstep.Tests;

public sealed class ReplayResultTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_recording_comes_out_the_same_again(bool withFrames)
    {
        var replay = Play(Record(withFrames), new Wells());
        Assert.Equal((200, 0), (replay.Ticks, replay.Differences.Count));
    }

    [Fact]
    public void The_first_difference_is_named_by_tick_entity_and_field()
    {
        // One well becomes a step too deep at tick 70. With frames in the recording the replay can
        // name the field; without them it has only checksums to compare. The same system serves
        // both plays, as it keeps no state between them.
        var faulty = new Wells { FaultAt = 70 };
        var line = Assert.Single(Play(Record(withFrames: true), faulty).Differences);
        Assert.Matches(@"^tick 70   Well #\d+   Depth   \d+ \| \d+$", line);
        Assert.Matches("^tick 70   checksum   [0-9a-f]{16} . [0-9a-f]{16}$",
            Assert.Single(Play(Record(withFrames: false), faulty).Differences));
    }

    [Theory]
    [InlineData(1, 200, 200)]
    [InlineData(2, 1, 199)]    // the program that wrote it was killed
    public void A_recording_is_played_as_far_as_it_goes_and_tells_whether_that_is_its_end(int parts, int least, int most)
    {
        var whole = Record(withFrames: true);
        // With two parts, only the first half of the packed bytes is read. How many ticks that
        // holds depends on the packing, hence the wide range.
        using var recording = new RecordingReader(new MemoryStream(whole[..(whole.Length / parts)]));
        var replay = ReplayResult.Run(recording, new SmallGame(new Wells()), new AssetDatabase());
        Assert.InRange(replay.Ticks, least, most);
        Assert.Empty(replay.Differences);
        Assert.Equal(parts == 1, recording.IsWhole);
    }

    [Fact]
    public void A_damaged_recording_is_played_up_to_the_damage()
    {
        var file = Record(withFrames: true);
        // Flipping all eight bits changes the byte whatever it was.
        file[file.Length / 2] ^= 255;
        using var recording = new RecordingReader(new MemoryStream(file));
        var replay = ReplayResult.Run(recording, new SmallGame(new Wells()), new AssetDatabase());
        Assert.InRange(replay.Ticks, 1, 199);
        Assert.True(recording.IsDamaged);
    }

    /// <summary>The recording's start is missing or can't be read, so none of its ticks can be played.</summary>
    [Theory]
    [InlineData(0, "")]
    [InlineData(5, "")]
    [InlineData(5, "start that nobody can read")]
    public void A_recording_whose_start_is_lost_is_damaged(int ticks, string start)
    {
        // The start takes up one leading byte, one byte for the length of an empty text, and a
        // ulong: 10 bytes in all. A single byte ends the recording.
        const int startBytes = 1 + 1 + sizeof(ulong), endBytes = 1;
        // A recording of no ticks is just head, start and end, so taking away the last two gives
        // the place where the start begins.
        var head = Unpack(Record(withFrames: false, ticks: 0)).Length - startBytes - endBytes;
        var whole = Unpack(Record(withFrames: false, ticks: ticks));
        // Either nothing takes the start's place, or a start with the same leading byte but
        // another text. That text is 26 plain characters, so its length fits in one byte and
        // equals its count of UTF-8 bytes.
        byte[] instead = start == "" ? [] : [whole[head], (byte)start.Length, .. Encoding.UTF8.GetBytes(start), .. new byte[sizeof(ulong)]];
        using var recording = new RecordingReader(new MemoryStream(Pack([.. whole[..head], .. instead, .. whole[(head + startBytes)..]])));
        var replay = ReplayResult.Run(recording, new SmallGame(new Wells()), new AssetDatabase());
        Assert.Equal((0, true, false), (replay.Ticks, recording.IsDamaged, recording.IsWhole));
    }

    /// <summary>The recording is unpacked, damaged and packed again. Otherwise, most damage would already be noticed while the file is unpacked.</summary>
    [Fact]
    public void Whatever_stands_in_a_recording_is_refused_or_played()
    {
        var whole = Unpack(Record(withFrames: true, ticks: 70));
        var random = new Random(5);
        for (var i = 0; i < 400; i++)
        {
            var damaged = whole.ToArray();
            // Half of the rounds strike within the first 200 bytes, which a place drawn from the
            // whole file would seldom hit.
            var place = random.Next(random.Next(2) == 0 ? 200 : damaged.Length);
            // Overwrites one to five bytes in a row and stops at the end of the file.
            for (var bytes = random.Next(1, 6); bytes > 0 && place < damaged.Length; bytes--) damaged[place++] = (byte)random.Next(256);
            try
            {
                // The result isn't looked at, since damaged values may well lead to differences.
                // Any exception but InvalidDataException fails the test.
                Play(Pack(damaged), new Wells());
            }
            catch (InvalidDataException)
            {
                // The damaged recording was refused, which is fine.
            }
        }
    }

    [Fact]
    public void A_recording_may_begin_in_the_middle_of_a_session()
    {
        // Ticks is the number of the tick reached, not a count of those played: the recording
        // starts at 120 and only 80 ticks follow, yet 200 is expected.
        var replay = Play(Record(withFrames: true, from: 120), new Wells());
        Assert.Equal((200, 0), (replay.Ticks, replay.Differences.Count));
    }

    private static byte[] Record(bool withFrames, int from = 0, int ticks = 200)
    {
        var file = new MemoryStream();
        // The recorder must be disposed before the bytes are taken, so that the recording is
        // complete. ToArray still works on a MemoryStream that has been closed.
        using (var recorder = new Latecomer(new TickRecorder(file, withFrames), from))
        {
            var session = new LocalSession(new SessionArguments
            {
                Definition = new SmallGame(new Wells()), Config = new SmallConfig { Seed = 3 },
                Assets = new AssetDatabase(), Callbacks = new Hands(), Recorder = recorder,
            });
            for (var tick = 0; tick < ticks; tick++)
            {
                // Commands go out at ticks 10, 60, 110 and 160, each with the tick as its depth,
                // so they can be told apart.
                if (tick % 50 == 10) session.Game!.Send(new PlantCommand { Seeding = new Seeding { Depth = (short)tick } });
                session.Step();
            }
        }

        return file.ToArray();
    }

    private static byte[] Unpack(byte[] file)
    {
        var whole = new MemoryStream();
        new GZipStream(new MemoryStream(file), CompressionMode.Decompress).CopyTo(whole);
        return whole.ToArray();
    }

    private static byte[] Pack(byte[] bytes)
    {
        var file = new MemoryStream();
        // GZipStream writes its last bytes when it is disposed, so the array is taken only after
        // this block.
        using (var packer = new GZipStream(file, CompressionLevel.Fastest)) packer.Write(bytes);
        return file.ToArray();
    }

    private static ReplayResult Play(byte[] file, Wells wells)
    {
        using var recording = new RecordingReader(new MemoryStream(file));
        return ReplayResult.Run(recording, new SmallGame(wells), new AssetDatabase());
    }

    /// <summary>
    /// Holds everything back from the recorder until the frame with the number "from", which it
    /// passes on as the start. The ticks after it go through unchanged.
    /// </summary>
    private sealed class Latecomer(TickRecorder recorder, int from) : ITickRecorder, IDisposable
    {
        public void Started(Frame frame)
        {
            if (frame.Number == from) recorder.Started(frame);
        }

        public void Stepped(Frame frame, TickData data)
        {
            // With from = 120, tick 120 arrives here and becomes the start, and 121 is the first
            // tick recorded. With from = 0 the session's own Started call is the start.
            if (frame.Number > from) recorder.Stepped(frame, data);
            else Started(frame);
        }

        public void Dispose() => recorder.Dispose();
    }

    private sealed class Hands : ISessionCallbacks
    {
        /// <summary>
        /// The input follows from the tick alone and changes every eighth tick: 0 for ticks 0 to 7,
        /// then 1 for 8 to 15.
        /// </summary>
        public PlayerInput PollInput(Game game, int slot) => new((ulong)game.Verified.Number / 8);
    }

    /// <summary>Creates and removes wells at random. The player's commands make them deeper.</summary>
    private sealed class Wells : TickSystem
    {
        public int FaultAt { get; init; }

        public override void Update(Frame frame)
        {
            // Random numbers come from the frame's own generator, so a replay that begins with the
            // same frame draws the same ones.
            if (frame.RNG.Next(0, 4) == 0) frame.Set(frame.Create(), new Well { Depth = frame.RNG.Next(1, 9) });
            var planted = frame.GetPlayerCommand<PlantCommand>(PlayerHandle.OfSlot(0))?.Seeding.Depth ?? 0;
            foreach (var entity in frame.Each<Well>())
            {
                ref var well = ref frame.Ref<Well>(entity);
                well.Depth += planted + frame.Globals<FarmGlobals>().Season;
                // The draw is made for every well before the fault is considered. A faulty run
                // therefore draws the same numbers as a good one, and only Depth departs.
                if (frame.RNG.Next(0, 60) == 0) frame.Destroy(entity);
                else if (frame.Number == FaultAt && entity.Index == 2) well.Depth++;
            }
        }
    }
}
