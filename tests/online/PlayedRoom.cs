using Draskel.Trials.Sync;

namespace Draskel.Online.Tests;

/// <summary>A raid's room in the relay without any connections: tests say what its members send, and let its time pass.</summary>
public class PlayedRoom
{
    /// <summary>The rules by which the relay steps the room's raid.</summary>
    internal static readonly SessionRules Rules = new(new TrialRaid().Definition, new(), static (plan, seed) => plan.Mode == Unknown ? null : new TrialRaid().CreateConfig(seed));

    /// <summary>A mode that doesn't exist.</summary>
    internal const string Unknown = "unknown";

    /// <summary>The mode for which players ask, as a client sends it. It is an empty text: they ask for no particular mode.</summary>
    internal static readonly byte[] Mode = [0];

    private readonly int _slots;

    public PlayedRoom() : this(slots: 3) { }

    internal PlayedRoom(int slots, Func<Action, Task>? running = null)
    {
        _slots = slots;
        Room = new(slots, seed: 1, Rules, running);
    }

    internal RoomSession Room { get; }
    internal TimeSpan Now { get; private set; }

    internal Player Enter(string user, Pass? pass = null, bool plays = true)
    {
        var player = new Player(this);
        player.Member = Room.Enter(user, player, pass)!;
        if (plays) player.Say(MessageKind.Join, [60, .. PlayedRoom.Mode]);
        return player;
    }

    internal void Run(int ticks, Action? eachTick = null)
    {
        for (var i = 0; i < ticks; i++)
        {
            Room.Advance(Now += TimeSpan.FromSeconds(1) / 60);
            eachTick?.Invoke();
        }
    }

    internal class TestConnection : IMemberConnection
    {
        public bool IsKicked { get; private set; }
        public DisconnectCause? SentHome { get; private set; }
        public virtual void Send(ReadOnlySpan<byte> message, MessageChannel channel) { }
        public void Kick(string? why) => IsKicked = true;
        public void SendHome(DisconnectCause why) => SentHome = why;
    }

    /// <summary>A member of the room who reads the ticks that come.</summary>
    internal sealed class Player(PlayedRoom test) : TestConnection
    {
        private readonly Dictionary<int, (PlayerInput[] Inputs, int Commands, int Players)> _ticks = [];
        private readonly PlayerInput[] _inputs = Baseline.Empty(9).Inputs;

        /// <summary>The member has come late: without a frame it can't follow the raid.</summary>
        public bool IsWithoutFrame { get; private set; }

        public SessionMember Member { get; set; } = null!;

        /// <summary>What the relay has told the member to play.</summary>
        public RaidPlan? Plan { get; private set; }

        public int Newest { get; private set; }

        /// <summary>All ticks that the relay sends are lost.</summary>
        public bool LosesTicks { get; set; }

        /// <summary>How many bytes of commands and player data the relay has passed on.</summary>
        public int BytesOfOthers { get; private set; }

        public int BytesOfReports { get; private set; }

        /// <summary>How many times the relay has said that the member's frame is wrong.</summary>
        public int Differences { get; private set; }

        /// <summary>The ticks of the frames that came.</summary>
        public List<int> Frames { get; } = [];

        public (PlayerInput[] Inputs, int Commands, int Players) Sees(int tick) => _ticks[tick];

        public void Say(MessageKind kind, params ReadOnlySpan<byte> content) => Say([(byte)kind, .. content]);

        public void Say(byte[] message) => test.Room.Receive(Member, message, test.Now);

        public void Press(int tick, params PlayerInput[] newestFirst)
        {
            var writer = new MessageWriter();
            new InputMessage { Tick = tick, Inputs = newestFirst }.Write(writer);
            Say(writer.Written.ToArray());
        }

        /// <summary>Says which ticks have come, as every session does.</summary>
        public void Follow() => Follow(missing: 0);

        /// <summary><c>missing</c>: how many ticks were lost before the newest one that has come.</summary>
        public void Follow(int missing)
        {
            if (IsWithoutFrame) return;
            var writer = new MessageWriter();
            var newest = missing > 0 ? test.Room.Tick : Newest;
            new InputMessage { Have = Newest, Missing = missing, Newest = newest, Inputs = new PlayerInput[InputMessage.Repeated] }.Write(writer);
            Say(writer.Written.ToArray());
        }

        public void Hash(int tick, ulong value) => Say(new MessageWriter().Begin(MessageKind.Checksum).Tick(tick).Long(value).Written.ToArray());

        public override void Send(ReadOnlySpan<byte> bytes, MessageChannel channel)
        {
            var message = new MessageReader(bytes);
            if (message.Kind == MessageKind.Start)
            {
                message.Bytes(3);
                Newest = message.Tick();
                IsWithoutFrame = Newest > 0;
                message.Bytes(3 + 8);
                Plan = RaidPlan.Read(ref message);
            }

            if (message.Kind == MessageKind.Differs) Differences++;
            if (message.Kind == MessageKind.SnapshotArrived)
            {
                IsWithoutFrame = false;
                Frames.Add(Baseline.Read(ref message, test._slots).Tick);
            }

            if (message.Kind is MessageKind.SlotCommand or MessageKind.SlotPlayerData) BytesOfOthers += bytes.Length;
            if (message.Kind == MessageKind.PeerReport) BytesOfReports += bytes.Length;
            if (message.Kind != MessageKind.Ticks || LosesTicks) return;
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
