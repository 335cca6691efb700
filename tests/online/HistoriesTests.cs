namespace Draskel.Online.Tests;

/// Raids with whatever may happen to lines and whatever changed clients may do, by chance. Whoever comes back goes on from what his own machine
/// has seen.
public sealed class HistoriesTests
{
    private static readonly byte[] OtherRaid = PlayedRoom.Pack(200);
    private static readonly ulong Other = SnapshotHash.OfPacked(OtherRaid)!.Value;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Nobody_loses_by_what_happens_while_he_is_away_nor_gains_by_being_away(bool haveLiars)
    {
        for (var seed = 0; seed < 12; seed++) new History(seed, haveLiars).Play(seconds: 420);
    }

    private sealed class History
    {
        /// In ticks. Frames are kept for 25 seconds, and one may take ten to arrive.
        private const int Remembered = NetworkedSession.MostTicksToCatchUp - (40 * 60);

        private readonly Random _chance;
        private readonly PlayedRoom _room;
        private readonly List<Actor> _actors = [];
        private readonly string _name;
        private readonly int _lieFrom;

        public History(int seed, bool haveLiars)
        {
            _chance = new Random(seed);
            var squads = _chance.Next(1, 4);
            _lieFrom = haveLiars ? _chance.Next(62, 350) * 60 : int.MaxValue;
            for (var squad = 0; squad < squads; squad++)
            {
                for (var mates = squads == 1 ? _chance.Next(2, 4) : Math.Max(1, _chance.Next(-2, 4)); mates > 0; mates--)
                    _actors.Add(new($"{_actors.Count}", $"{squad}"));
            }

            _room = new PlayedRoom(_actors.Count);
            foreach (var actor in _actors)
            {
                actor.Pass = new Pass(actor.Squad, squads == 1, Leader: _actors.First(other => other.Squad == actor.Squad).Name);
                actor.IsLiar = haveLiars && _chance.Next(2) == 0;
                actor.DiesAt = _chance.Next(3) == 0 ? _chance.Next(62, 400) * 60 : int.MaxValue;
                actor.HasBadLine = _chance.Next(3) == 0;
                Enter(actor);
                actor.Player.Say(MessageKind.PlayerData);
            }

            if (_actors.TrueForAll(static actor => actor.IsLiar)) _actors[^1].IsLiar = false;
            if (!haveLiars) _actors[_chance.Next(_actors.Count)].IsMute = _actors.Count > 2;
            _name = $"history {seed}: {string.Join(' ', _actors)}, lies from {_lieFrom}";
        }

        private int Tick => _room.Room.Tick;

        public void Play(int seconds) => _room.Run(seconds * 60, () =>
        {
            foreach (var actor in _actors) Play(actor);
        });

        private void Play(Actor actor)
        {
            if (actor.IsHome) return;
            if (Tick >= actor.NextChange) Change(actor);
            if (!actor.IsThere) return;

            var player = actor.Player;
            if (Tick % 6 == 0) player.Follow();
            if (player.Hashes.Count > actor.Frames) TakeFrame(actor);
            if (Tick < actor.CaughtUpAt) return;
            var isLie = actor.IsLiar ? Tick > _lieFrom : actor.Believes == Other;
            if (player.Wanted > actor.Given && !actor.IsMute) player.Give(actor.Given = player.Wanted, isLie && player.Wanted > _lieFrom ? OtherRaid : PlayedRoom.Raid);
            if (Tick % 30 == 0 && !actor.IsMute && !player.IsWithoutFrame) Speak(actor, isLie);
            Check(actor);
        }

        private void Speak(Actor actor, bool isLie)
        {
            var over = _actors.Select((other, i) => Tick >= other.DiesAt ? 1 << i : 0).Sum();
            actor.Player.Hash(Tick, isLie ? Other : PlayedRoom.Right, over);
            actor.SpokeAt = Tick;
        }

        private void TakeFrame(Actor actor)
        {
            actor.Frames = actor.Player.Hashes.Count;
            actor.Believes = actor.Player.Hashes[^1]!.Value;
            actor.Player.Say(MessageKind.SnapshotTaken, 0, 0, 0);
            actor.CaughtUpAt = Tick + _chance.Next(10, 300);
            Check(actor);
        }

        /// Lines break, and changed clients fall silent or speak again.
        private void Change(Actor actor)
        {
            if (actor.IsLiar)
            {
                actor.IsMute = Tick < _lieFrom && !actor.IsMute && _chance.Next(2) == 0;
                actor.NextChange = Math.Min(Tick + (_chance.Next(5, 200) * 60), Tick < _lieFrom ? _lieFrom : int.MaxValue);
            }
            else if (actor.IsThere)
            {
                // It takes the relay up to ten seconds to notice.
                actor.IsThere = false;
                actor.LostAt = Tick + _chance.Next(600);
                actor.NextChange = actor.LostAt;
            }
            else if (Tick == actor.LostAt)
            {
                _room.Room.Lose(actor.Player.Member);
                actor.NextChange = Tick + (_chance.Next(actor.HasBadLine ? 40 : 2, 59) * 60);
            }
            else Enter(actor);
        }

        private void Enter(Actor actor)
        {
            if (actor.Player != null!) actor.IsProtected |= actor.Player.Differences > 0;
            actor.Player = _room.Enter(actor.Name, actor.Pass);
            (actor.IsThere, actor.Frames, actor.Given, actor.Believes) = (true, 0, 0, PlayedRoom.Right);
            var isBack = Tick > 0;
            if (isBack) actor.CaughtUpAt = Tick + 120;

            // A bad line breaks again before his machine has said anything.
            actor.NextChange = Tick + (isBack && actor.HasBadLine && _chance.Next(10) > 0 ? _chance.Next(30, 300) : _chance.Next(30, 250) * 60);
            Check(actor);
        }

        private void Check(Actor actor)
        {
            var player = actor.Player;
            actor.IsHome = player.IsCalledOff || player.IsKicked || player.IsTurnedAway;
            actor.IsProtected |= player.Differences > 0 || player.IsCalledOff;
            if (actor.IsLiar || actor.IsMute) return;
            if (actor.IsHome && (_lieFrom == int.MaxValue || !player.IsCalledOff)) Fail(actor, "is sent home");
            if (actor.IsProtected || actor.Believes != Other) return;
            if (Tick - actor.SpokeAt < Remembered) Fail(actor, "has got a raid that others have made up");
            actor.IsProtected = true;
        }

        private void Fail(Actor actor, string what) => Assert.Fail($"{_name}: at {Tick} {actor.Name} {what}, heard last at {actor.SpokeAt}.");
    }

    private sealed class Actor(string name, string squad)
    {
        public string Name => name;
        public string Squad => squad;
        public Pass Pass { get; set; } = null!;
        public PlayedRoom.Player Player { get; set; } = null!;

        public bool IsLiar { get; set; }
        public bool IsMute { get; set; }
        public bool HasBadLine { get; set; }
        public bool IsThere { get; set; }
        public bool IsHome { get; set; }

        /// What he had brought is safe, whatever becomes of him, or he was away for too long.
        public bool IsProtected { get; set; }

        public ulong Believes { get; set; }
        public int DiesAt { get; set; }
        public int SpokeAt { get; set; }
        public int LostAt { get; set; }
        public int CaughtUpAt { get; set; }
        public int NextChange { get; set; }
        public int Frames { get; set; }
        public int Given { get; set; }

        public override string ToString() => $"{name} of {squad}{(IsLiar ? " lies" : IsMute ? " is mute" : "")}{(DiesAt < int.MaxValue ? $" dies at {DiesAt}" : "")}";
    }
}
