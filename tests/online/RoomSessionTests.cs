namespace Draskel.Online.Tests;

public sealed class RoomSessionTests
{
    private readonly RoomSession _room = new(slots: 3);
    private TimeSpan _now;

    [Fact]
    public void The_first_tick_waits_for_the_first_players_data()
    {
        var first = Enter("a");
        var second = Enter("b");
        Run(100);
        Assert.Equal(0, _room.Tick);

        second.Say(MessageKind.PlayerData, 1, 2, 3);
        Run(3);
        Assert.Equal((true, false, true), (first.Sees(1).Inputs[0].Absent, first.Sees(1).Inputs[1].Absent, first.Sees(1).Inputs[2].Absent));
        Assert.Equal(1 << 1, first.Sees(1).Players);
        Assert.Equal(0, first.Sees(2).Players);
    }

    [Fact]
    public void What_a_leaver_has_ordered_still_happens_one_command_a_tick()
    {
        var (stays, leaves) = (Enter("a"), Enter("b"));
        stays.Say(MessageKind.PlayerData);
        leaves.Say(MessageKind.PlayerData);
        for (byte i = 0; i < 5; i++) leaves.Say(MessageKind.Command, i);
        leaves.Say(MessageKind.Leave);
        Run(8);

        Assert.Equal([2, 2, 2, 2, 2, 0], Enumerable.Range(1, 6).Select(tick => stays.Sees(tick).Commands));
        Assert.Equal([false, false, false, false, false, true], Enumerable.Range(1, 6).Select(tick => stays.Sees(tick).Inputs[1].Absent));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_first_player_who_never_came_is_seen_leaving(bool hadSentData)
    {
        // Everybody takes him for the leader, until he is seen to go.
        var (first, second) = (Enter("a"), Enter("b"));
        if (hadSentData) first.Say(MessageKind.PlayerData);
        first.Say(MessageKind.Leave);
        second.Say(MessageKind.PlayerData);
        Run(4);
        Assert.Equal([false, true, true], Enumerable.Range(1, 3).Select(tick => second.Sees(tick).Inputs[0].Absent));
    }

    [Fact]
    public void A_place_stays_with_its_user()
    {
        Enter("a");
        var second = Enter("b");
        second.Say(MessageKind.Leave);
        Enter("c");
        Assert.Null(_room.Enter("d", new Line()));
        Assert.Equal(1, _room.Enter("b", new Line())!.Slot.Index);
    }

    [Fact]
    public void Missing_inputs_repeat_the_last_one_if_it_allows_it()
    {
        var player = Enter("a");
        player.Say(MessageKind.PlayerData);
        Run(1);
        player.Press(4, new PlayerInput(77, Repeatable: true), new PlayerInput(5), default);
        Run(6);
        Assert.Equal([0, 5, 77, 77, 77], Enumerable.Range(2, 5).Select(tick => (int)player.Sees(tick).Inputs[0].Bits));
    }

    [Fact]
    public void Nonsense_from_a_member_hurts_nobody()
    {
        var random = new Random(1);
        var (honest, other) = (Enter("a"), Enter("b"));
        for (var i = 0; i < 20_000; i++)
        {
            if (i == 1000) honest.Say(MessageKind.PlayerData);
            var bytes = new byte[random.Next(60)];
            random.NextBytes(bytes);

            // Leaving is no nonsense.
            if (bytes.Length > 0) bytes[0] = (byte)random.Next((int)MessageKind.Leave);
            other.Say(bytes);
            if (i % 20 == 0) Run(1);
        }

        Assert.False(honest.IsKicked);
        Assert.InRange(honest.Newest, 900, 1000);
        Assert.All(Enumerable.Range(honest.Newest - 100, 100), tick => Assert.False(honest.Sees(tick).Inputs[0].Absent));
    }

    private Player Enter(string user)
    {
        var player = new Player(this);
        player.Member = _room.Enter(user, player)!;
        player.Say(MessageKind.Join, 60, 1, 2, 3);
        return player;
    }

    private void Run(int ticks)
    {
        for (var i = 0; i < ticks; i++) _room.Advance(_now += TimeSpan.FromSeconds(1) / 60);
    }

    private class Line : IMemberLine
    {
        public bool IsKicked { get; private set; }
        public virtual void Send(ReadOnlySpan<byte> message, Lane lane) { }
        public void Kick() => IsKicked = true;
    }

    /// Somebody in the room who reads the ticks that come.
    private sealed class Player(RoomSessionTests test) : Line
    {
        private readonly Dictionary<int, (PlayerInput[] Inputs, int Commands, int Players)> _ticks = [];
        private readonly PlayerInput[] _inputs = [PlayerInput.Nobody, PlayerInput.Nobody, PlayerInput.Nobody];

        public SessionMember Member { get; set; } = null!;
        public int Newest { get; private set; }

        public (PlayerInput[] Inputs, int Commands, int Players) Sees(int tick) => _ticks[tick];

        public void Say(MessageKind kind, params ReadOnlySpan<byte> content) => Say([(byte)kind, .. content]);

        public void Say(byte[] message) => test._room.Receive(Member, message, test._now);

        public void Press(int tick, params PlayerInput[] newestFirst)
        {
            var writer = new MessageWriter();
            new InputMessage { Tick = tick, Inputs = newestFirst }.Write(writer);
            Say(writer.Written.ToArray());
        }

        public override void Send(ReadOnlySpan<byte> bytes, Lane lane)
        {
            var message = new MessageReader(bytes);
            if (message.Kind != MessageKind.Ticks) return;
            var tick = message.Tick();
            message.Bytes(3);
            for (var records = message.Rest(); records.Length > 0; tick++)
            {
                var length = TickRecord.Measure(records);
                if (tick == Newest + 1)
                {
                    TickRecord.Read(records[..length], _inputs, out var commands, out var players);
                    _ticks[Newest = tick] = ([.. _inputs], commands, players);
                }

                records = records[length..];
            }
        }
    }
}
