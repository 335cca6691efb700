using Draskel.Simulation;
using Draskel.Trials.Sync.Raids;

namespace Draskel.Online.Tests;

/// <summary>The server says who a player is, and not the player himself.</summary>
public sealed class IdentityTests
{
    private static readonly RaidForSeveral Raid = new("desert", players: 3, bots: 0, hasNonsense: false);

    private readonly RoomSession _room = new(slots: 3, seed: 1, new(Raid.Definition, Raid.Assets, static (_, seed) => Raid.CreateConfig(seed)));
    private TimeSpan _now;

    [Theory]
    [InlineData(true, "anna mal ben", "anna mal ben", "0 1 0")]
    [InlineData(false, "anna ben Player_2", "anna ben ben", "0 0 1")]    // no server vouches for them
    public void A_stranger_who_calls_himself_like_a_mate_takes_neither_his_place_nor_his_name(bool isChecked, string ids, string names, string teams)
    {
        Machine[] machines = [Enter("anna", "anna", "ben"), Enter("mal", "ben", "anna"), Enter("ben", "ben", "whoever")];
        for (var tick = 0; tick < 60; tick++)
        {
            _room.Advance(_now += TimeSpan.FromSeconds(1) / 60);
            foreach (var machine in machines) machine.Session.Update(TimeSpan.FromSeconds(1) / 60);
        }

        foreach (var frame in machines.Select(machine => machine.Session.Game!.Verified))
        {
            var links = new List<PlayerLink>();
            foreach (var player in frame.Each<PlayerLink>()) links.Add(frame.Ref<PlayerLink>(player));
            Assert.Equal(ids, string.Join(' ', links.Select(link => link.UserId)));
            Assert.Equal(names.Split(' ').Select(NameOf), links.Select(link => link.Username.ToString()));
            Assert.Equal(teams, string.Join(' ', links.Select(link => link.TeamId)));
        }

        Machine Enter(string user, string said, string mate)
        {
            var machine = new Machine(this, said, mate);
            machine.Member = _room.Enter(user, machine, isChecked ? new Pass(user == "mal" ? "alone" : "friends", Name: NameOf(user)) : null)!;
            machine.Begin();
            return machine;
        }
    }

    private static string NameOf(string user) => $"{user} Berg";

    private sealed class Machine(IdentityTests test, string said, string mate) : ISessionCallbacks, ISessionConnection, IMemberConnection
    {
        private readonly Queue<byte[]> _arriving = new();

        public SessionMember Member { get; set; } = null!;
        public NetworkedSession Session { get; private set; } = null!;

        public void Begin()
        {
            var arguments = new SessionArguments
            {
                Definition = Raid.Definition, Assets = Raid.Assets, Callbacks = this, Slots = 3, MakeConfig = static (_, seed) => Raid.CreateConfig(seed),
            };
            Session = new(arguments, this);
        }

        public void OnGameStarted(Game game) => game.SetPlayerData(game.LocalSlots[0], new RuntimePlayer
        {
            CharacterPrototype = AssetGuid.Of("player"), UserId = said, Username = NameOf(said), Teammates = [mate],
        });

        public PlayerInput PollInput(Game game, int slot) => default;

        void ISessionConnection.Send(ReadOnlySpan<byte> message, MessageChannel channel) => test._room.Receive(Member, message, test._now);
        void IMemberConnection.Send(ReadOnlySpan<byte> message, MessageChannel channel) => _arriving.Enqueue(message.ToArray());
        void IMemberConnection.Kick(string? why) { }

        bool ISessionConnection.TryReceive(out ReadOnlySpan<byte> message)
        {
            var has = _arriving.TryDequeue(out var next);
            message = next;
            return has;
        }
    }
}
