namespace Draskel.Lockstep.Tests;

/// <summary>Tests one machine of a raid. The test itself plays the relay. Every tick raises an <c>EventHarvested</c> whose <c>Rows</c> are the sum of all
/// players' inputs, so the events show which inputs a tick ran with.</summary>
public sealed class NetworkedSessionTests : ISessionCallbacks, ISessionConnection
{
    private static readonly TimeSpan Tick = TimeSpan.FromSeconds(1) / 60;

    private readonly MessageWriter _out = new();
    private readonly Queue<byte[]> _arriving = new();
    private readonly List<(int Tick, int Rows)> _harvests = [];
    private readonly List<(int Tick, int Rows)> _trueHarvests = [];
    private readonly List<string> _settled = [];
    private readonly List<(int Tick, int Have, int Missing, int Newest)> _sent = [];
    private PlayerInput[] _confirmed = [PlayerInput.Nobody, PlayerInput.Nobody];
    private NetworkedSession _session = null!;
    private int _resyncs;
    private int _calledOff;
    private bool _isBroken;
    private int _tick;

    public NetworkedSessionTests() => Join(present: 0);

    /// <summary><c>present</c>: the tick up to which the relay's raid has run already.</summary>
    private void Join(int present)
    {
        Start(slots: 2, updateRate: 60, present);
        for (var i = 0; i < present; i++)
        {
            Assert.Null(_session.Game);
            Confirm(mine: 1, others: 2);
            _session.Update(Tick);
        }

        var events = _session.Game!.Context.Events;
        events.Published = raised => _harvests.Add((raised.Tick, ((EventHarvested)raised).Seeding.Rows));
        events.Proven = raised => _trueHarvests.Add((raised.Tick, ((EventHarvested)raised).Seeding.Rows));
        events.Confirmed = (tick, _) => _settled.Add($"{tick} true");
        events.Canceled = (tick, _) => _settled.Add($"{tick} wrong");
    }

    private void Start(int slots, int updateRate, int present = 0)
    {
        var arguments = new SessionArguments
        {
            Definition = new SmallGame(new Harvester()),
            MakeConfig = static (_, _) => new SmallConfig(),
            Assets = new AssetDatabase(),
            Callbacks = this,
            Slots = 2,
        };
        _session = new NetworkedSession(arguments, this);
        new RaidPlan("").Write(_out.Begin(MessageKind.Start).Byte(0).Byte(slots).Byte(updateRate).Tick(0).Tick(present).Long(5));
        Say(_out);
        _session.Update(Tick);
    }

    private Game Game => _session.Game!;

    /// <summary>A harmful relay could say that nobody else plays, and then send any command in the player's name.</summary>
    [Theory]
    [InlineData(1, 60)]
    [InlineData(3, 60)]
    [InlineData(2, 61)]
    public void A_room_with_other_places_or_another_speed_is_left(int slots, int updateRate)
    {
        Start(slots, updateRate);
        Assert.Equal((true, 1), (_session.IsOver, _calledOff));
    }

    [Fact]
    public void Own_inputs_show_at_once_and_stop_a_second_ahead_of_a_silent_relay()
    {
        Assert.Equal(0, Game.Predicted.Number);
        Confirm(mine: 1, others: 2);
        Run(10);
        Assert.Equal((1, 11), (Game.Verified.Number, Game.Predicted.Number));
        Run(200);
        Assert.Equal((1, 1 + NetworkedSession.MostTicksAhead), (Game.Verified.Number, Game.Predicted.Number));
    }

    /// <summary>A session that may predict no further ahead still tells the relay which ticks have arrived. Otherwise, the two would wait for each other once a
    /// connection was silent for more than a second.</summary>
    [Fact]
    public void Who_may_guess_no_further_still_tells_which_ticks_have_come()
    {
        Confirm(mine: 1, others: 2);
        Run(200);
        _sent.Clear();
        _tick++;
        Confirm(mine: 1, others: 2);
        Run(3);
        Assert.All(_sent, told => Assert.Equal((0, 1, 1, 3), told));
        Assert.InRange(_sent.Count, 2, 3);
    }

    /// <summary>For five seconds, inputs travel longer than the session may run ahead, so they come too late whatever its clock does. If the clock ran ever
    /// further ahead because of that, its numbers would overflow half a minute later, and the game would crash. And while it is still ahead, all that the player
    /// does counts late.</summary>
    [Theory]
    [InlineData(2, 180, 65)]
    [InlineData(1, 60, 10)]
    public void After_seconds_of_a_very_slow_connection_all_is_as_before(int ticksPerPicture, int delay, int secondsAfter)
    {
        var travelling = new List<(int Arrives, int Tick)>();
        for (var now = 0; now < (25 + secondsAfter) * 60; now++)
        {
            var arrived = travelling.FindAll(input => input.Arrives <= now);
            travelling.RemoveAll(input => input.Arrives <= now);
            Confirm(mine: 1, others: 2, heard: arrived.Count > 0 ? arrived.Min(static input => input.Tick) : null);
            if (now % ticksPerPicture != 0) continue;

            _sent.Clear();
            _session.Update(Tick * ticksPerPicture);
            var travels = now / 60 is >= 20 and < 25 ? delay : 6;
            travelling.AddRange(_sent.Where(static told => told.Tick > 0).Select(told => (now + travels, told.Tick)));
        }
        Assert.InRange(Game.Predicted.Number - Game.Verified.Number, 1, 12);
    }

    [Fact]
    public void Each_event_is_told_once_and_again_only_when_it_turned_out_different()
    {
        Confirm(mine: 1, others: 2);
        Run(3);
        Assert.Equal([(1, 3), (2, 3), (3, 3), (4, 3)], _harvests);

        Confirm(mine: 1, others: 2);
        Confirm(mine: 1, others: 5);
        Run(1);
        Assert.Equal([(3, 6), (4, 6), (5, 6)], _harvests[4..]);
        Assert.Equal(["1 true", "2 true", "3 wrong"], _settled);
        Assert.Equal([(1, 3), (2, 3), (3, 6)], _trueHarvests);
    }

    /// <summary>A player who comes back gets no events from before his return. Otherwise, he would earn everything twice that he did before his connection
    /// broke.</summary>
    [Fact]
    public void Who_comes_back_sees_and_hears_only_what_is_new()
    {
        Join(present: 200);
        Assert.Equal((200, 1), (Game.Verified.Number, _resyncs));
        for (var i = 0; i < 2; i++) Confirm(mine: 1, others: 2);
        Run(1);
        Assert.Equal([(201, 3), (202, 3)], _trueHarvests);
        Assert.Equal((202, 1), (Game.Verified.Number, _resyncs));
        Assert.All(_harvests, static harvest => Assert.True(harvest.Tick > 200));
    }

    /// <summary>After a wrong prediction, the session says how far off each entity was drawn. The drawing lets this error fade: otherwise, characters would
    /// twitch over a bad connection.</summary>
    [Fact]
    public void A_wrong_guess_says_how_far_the_last_picture_was_off()
    {
        var walker = Game.Verified.Create();
        Game.Verified.Set(walker, default(Transform3D));
        Game.Verified.Set(walker, default(View));
        Confirm(mine: 1, others: 2);
        Run(3);
        Assert.Equal(default, Game.Transforms.Error(walker));

        Confirm(mine: 1, others: 5);
        Run(1);
        Assert.Equal(new FixedVector3(-9, 0, 0), Game.Transforms.Error(walker));
        Run(1);
        Assert.Equal(default, Game.Transforms.Error(walker));
    }

    [Fact]
    public void Steps_that_cant_be_taken_back_wait_for_the_truth()
    {
        var seen = new List<int>();
        Confirm(mine: 1, others: 2);
        Run(3);
        Game.WhenVerified(3, frame => seen.Add(frame.Number));
        Game.WhenVerified(1, frame => seen.Add(frame.Number));
        Assert.Equal([1], seen);

        Confirm(mine: 1, others: 2);
        Run(1);
        Assert.Equal([1], seen);
        Confirm(mine: 1, others: 2);
        Run(1);
        Assert.Equal([1, 3], seen);
    }

    [Fact]
    public void A_tick_waits_for_the_command_that_it_names()
    {
        Confirm(mine: 1, others: 2);
        Confirm(mine: 1, others: 2, commands: 2);
        Confirm(mine: 1, others: 2);
        Run(2);
        Assert.Equal(1, Game.Verified.Number);

        Say(_out.Begin(MessageKind.SlotCommand).Byte(1).Tick(1).Bytes(GameSchema.Commands.Encode(new PlantCommand())));
        Run(1);
        Assert.Equal(3, Game.Verified.Number);
    }

    /// <summary>The relay sends the session back to an earlier frame, and the session forgets ticks that are too far ahead of it now. Otherwise, the farthest
    /// of them would still count as the newest tick, and the session would search all ticks up to it for missing ones, in each picture.</summary>
    [Fact]
    public void Who_is_sent_back_forgets_ticks_that_have_no_room_any_more()
    {
        for (var i = 0; i < 60; i++) Confirm(mine: 1, others: 2);
        Run(1);
        var early = FrameToCompare.Of(Game.Verified);
        for (var i = 0; i < 600; i++) Confirm(mine: 1, others: 2);
        Run(6);

        _tick += NetworkedSession.MostTicksToCatchUp - 100;
        Confirm(mine: 1, others: 2);
        Run(1);
        Assert.Equal((660, 255, _tick), Told);

        GoOnFrom(early);
        _tick -= NetworkedSession.MostTicksToCatchUp + 1;
        Confirm(mine: 1, others: 2);
        Run(7);
        Assert.Equal((660, 1, (660, 0, 660)), (Game.Verified.Number, _resyncs, Told));
    }

    /// <summary>The relay sends the session far back. The session mustn't predict all the way to where it has been.</summary>
    [Fact]
    public void Who_is_sent_far_back_guesses_no_further_ahead_than_others()
    {
        Confirm(mine: 1, others: 2);
        Run(1);
        var early = FrameToCompare.Of(Game.Verified);
        var late = new Frame(Game.Context, verified: true);
        late.CopyFrom(Game.Verified);
        while (late.Number < 100_000) late.BeginTick();
        GoOnFrom(FrameToCompare.Of(late));
        late.Dispose();
        Run(1);
        Assert.Equal(100_000, Game.Verified.Number);

        GoOnFrom(early);
        Run(1);
        Assert.Equal((1, 1 + NetworkedSession.MostTicksAhead), (Game.Verified.Number, Game.Predicted.Number));
    }

    /// <summary>Each of these messages may take the game milliseconds. If it handled many of them before the next picture, it would hang.</summary>
    [Theory]
    [InlineData(MessageKind.SnapshotArrived)]
    [InlineData(MessageKind.Differs)]
    [InlineData(MessageKind.PeerReport)]
    public void What_takes_long_comes_once_a_picture(MessageKind kind)
    {
        for (var i = 0; i < 3; i++) Say(_out.Begin(kind).Tick(30));
        Confirm(mine: 1, others: 2);
        Run(3);
        Assert.Equal((1, 0), (_arriving.Count, Game.Verified.Number));
        Run(1);
        Assert.Equal((0, 1), (_arriving.Count, Game.Verified.Number));
    }

    /// <summary>A relay may be anybody's. Whatever it sends, no picture may take long.</summary>
    [Fact]
    public void Nonsense_from_a_relay_doesnt_hold_up_a_session()
    {
        for (var seed = 0; seed < 8; seed++)
        {
            _tick = 0;
            _confirmed = Baseline.Empty(2).Inputs;
            Join(present: 0);
            for (var i = 0; i < 100; i++) Confirm(mine: 1, others: 2);
            Run(1);
            var random = new Random(seed);
            var early = FrameToCompare.Of(Game.Verified);
            for (var i = 0; i < 100 && !_session.IsOver; i++)
            {
                SayNonsense(random, early);
                Run(1);
                Assert.InRange(Game.Predicted.Number - Game.Verified.Number, 0, NetworkedSession.MostTicksAhead);
                Assert.InRange(Told.Missing, 0, Told.Newest - Told.Have);
            }

            _session.Shutdown();
            _session.ReleaseFrames();
        }
    }

    private void SayNonsense(Random random, FrameToCompare early)
    {
        if (random.Next(8) == 0) GoOnFrom(early);
        if (random.Next(2) == 0) Confirm(mine: 1, others: 2);

        // Sends a random message, which may be valid or not.
        var bytes = new byte[random.Next(20)];
        if (random.Next(2) == 0) random.NextBytes(bytes);
        int[] ticks =
        [
            random.Next(1 << 24),
            Game.Verified.Number + random.Next(-3, 9),
            _tick + NetworkedSession.MostTicksToCatchUp - random.Next(200),
        ];
        _out.Begin((MessageKind)random.Next((int)MessageKind.Ticks, (int)MessageKind.PeerReport + 1)).Tick(ticks[random.Next(3)]);
        Say(_out.Byte(random.Next(256)).Short(random.Next(short.MinValue, short.MaxValue)).Bytes(bytes));
    }

    /// <summary>A longer report would fill the log, and further lines could look like the program's own.</summary>
    [Fact]
    public void What_another_machine_reports_is_one_short_line()
    {
        var told = "";
        Game.Context.Log.Written = (_, line) => told = line;
        Say(_out.Begin(MessageKind.PeerReport).Byte(1).Bytes(System.Text.Encoding.UTF8.GetBytes("Bad\n" + new string('x', 8000))));
        Run(1);
        Assert.Contains("Player 1 had another raid: Bad", told);
        Assert.DoesNotContain('\n', told);
        Assert.InRange(told.Length, 1, 400);
    }

    /// <summary>The game needs a part of a second to load a frame from the relay. A harmful relay could send a useless one with every picture.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Frames_that_never_help_break_the_line(bool isOwn)
    {
        for (var i = 0; i < NetworkedSession.ChecksumInterval; i++) Confirm(mine: 1, others: 2);
        Run(2);
        var copy = FrameToCompare.Of(Game.Verified);
        if (!isOwn) Array.Clear(copy.Buffer);
        for (var i = 0; i < 10; i++) GoOnFrom(copy);
        Run(10);
        Assert.False(_isBroken);
        for (var i = 0; i < 11; i++) GoOnFrom(copy);
        Run(11);
        Assert.True(_isBroken);
    }

    /// <summary>Commands and players' data that no tick names would stay in memory until the raid ends. Another player may send as much as the relay lets
    /// him.</summary>
    [Theory]
    [InlineData(MessageKind.SlotCommand)]
    [InlineData(MessageKind.SlotPlayerData)]
    public void What_no_tick_ever_names_breaks_the_line_before_it_fills_the_memory(MessageKind kind)
    {
        var item = new byte[60];
        for (var number = 1; number <= 6000; number++) Say(_out.Begin(kind).Byte(1).Tick(number).Bytes(item));
        Run(1);
        Assert.False(_isBroken);
        for (var number = 10_000; number < 20_000; number++) Say(_out.Begin(kind).Byte(1).Tick(number).Bytes(item));
        Run(1);
        Assert.True(_isBroken);
    }

    [Fact]
    public void Commands_that_are_long_over_take_no_room()
    {
        var command = GameSchema.Commands.Encode(new PlantCommand());
        for (var number = 1; number <= 15_000; number++)
        {
            Say(_out.Begin(MessageKind.SlotCommand).Byte(1).Tick(number).Bytes(command));
            Confirm(mine: 1, others: 2, commands: 2);
            for (var i = 0; i < 3; i++) Confirm(mine: 1, others: 2);
            if (number % 15 == 0) Run(1);
        }

        Assert.Equal((60_000, false), (Game.Verified.Number, _isBroken));
    }

    void ISessionConnection.Break() => _isBroken = true;
    void ISessionCallbacks.OnResynced(Game game) => _resyncs++;
    void ISessionCallbacks.OnCalledOff(string why) => _calledOff++;
    PlayerInput ISessionCallbacks.PollInput(Game game, int slot) => new(1, Repeatable: true);

    void ISessionConnection.Send(ReadOnlySpan<byte> message, MessageChannel channel)
    {
        if (message[0] == (byte)MessageKind.Input && InputMessage.TryRead(new MessageReader(message), new PlayerInput[3], out var input))
            _sent.Add((input.Tick, input.Have, input.Missing, input.Newest));
    }

    bool ISessionConnection.TryReceive(out ReadOnlySpan<byte> message)
    {
        var has = _arriving.TryDequeue(out var next);
        message = next;
        return has;
    }

    private void Run(int pictures)
    {
        for (var i = 0; i < pictures; i++) _session.Update(Tick);
    }

    private void Say(MessageWriter message) => _arriving.Enqueue(message.Written.ToArray());

    /// <summary>What the session has last told the relay about the ticks that have arrived.</summary>
    private (int Have, int Missing, int Newest) Told => (_sent[^1].Have, _sent[^1].Missing, _sent[^1].Newest);

    private void GoOnFrom(FrameToCompare copy)
    {
        _out.Begin(MessageKind.SnapshotArrived);
        (Baseline.Empty(2) with { Tick = copy.Tick, Checksum = copy.Checksum }).Write(_out);
        Say(_out.Bytes(FrameSnapshot.Pack(copy)));
    }

    /// <summary><c>heard</c>: the tick whose input has reached the relay since the last call. Null: none has.</summary>
    private void Confirm(ulong mine, ulong others, int commands = 0, int? heard = null)
    {
        PlayerInput[] now = [new(mine, Repeatable: true), new(others, Repeatable: true)];
        var record = new byte[TickRecord.MaxBytes];
        var length = TickRecord.Write(record, _confirmed, now, commands, 0);
        _confirmed = now;
        _tick++;
        var early = heard is { } input ? (input - _tick) * 64 : short.MinValue;
        Say(_out.Begin(MessageKind.Ticks).Tick(_tick).Byte((heard ?? 0) & 255).Short(early).Bytes(record.AsSpan(0, length)));
    }

    private sealed class Harvester : TickSystem
    {
        public override void Update(Frame frame)
        {
            frame.Events.Harvested(new Seeding { Rows = (ushort)frame.Global.Season }, false, "");
            foreach (var walker in frame.Each<Transform3D>()) frame.Ref<Transform3D>(walker).Position.X += frame.Global.Season;
            frame.Global.Season = 0;
        }
    }
}
