using System.Runtime.CompilerServices;
using Draskel.Lockstep;

namespace Draskel.Trials.Sync;

/// <summary>A raid without the game's rules, which does many things that could make machines differ. Entities, lists and components come and go, random numbers
/// are drawn, players join, send commands and leave, and some changes happen only in verified ticks.</summary>
public sealed class TrialGame(Func<SystemBase[]> more) : SimulationDefinition
{
    private const int Creatures = 100;

    public override Schema Schema { get; } = new TrialSchema();

    public override CommandRegistry Commands { get; } = new(new Dictionary<int, Func<Command>> { [3] = () => new ScatterCommand() });

    public override SystemBase[] CreateSystems(SessionConfig config) =>
        [new MapEntitySystem(), new PlayerConnectionSystem(), new TrialCharacterSystem(), new ScatterSystem(), new CreatureSpawnSystem(),
            new TrialMovementSystem(), new CreatureDamageSystem(), .. more()];

    public override SessionConfig CreateConfig() => new TrialConfig();

    public override PlayerData CreatePlayerData() => new TrialPlayerData();

    public override void ApplyInput(Frame frame, int slot, PlayerInput input) => frame.Globals<Sticks>()[slot] = input.Bits;

    private static void AddCreature(Frame frame, FixedVector3 place)
    {
        var entity = frame.Create();
        frame.Set(entity, new Transform3D { Position = place, Rotation = FixedQuaternion.Identity });
        frame.Set(entity, new Health { CurrentValue = frame.RNG.Next(1, 100), MaxValue = 100 });
        if (frame.RNG.Next(0, 3) == 0) frame.Set(entity, new Pocket { Coins = frame.Heap.Allocate<int>() });
    }

    /// <summary>Creates and removes the players' characters.</summary>
    private sealed class TrialCharacterSystem : SignalSystem, ISignalOnPlayerDataSet, ISignalOnPlayerDisconnected, IPlayerEndRule
    {
        public bool IsOver(Frame frame, PlayerHandle player) => false;

        /// <summary>What the player would keep if he left now: all that he has brought. Null: he is the last player, and would lose nothing.</summary>
        public PackedData? FateOf(Frame frame, PlayerHandle player, bool isLast) =>
            isLast ? null : frame.GetPlayerData<TrialPlayerData>(player);

        public void OnPlayerDataSet(Frame frame, PlayerHandle player)
        {
            var entity = frame.Create();
            var brought = frame.GetPlayerData<TrialPlayerData>(player)!;
            frame.Set(entity, new Transform3D { Rotation = FixedQuaternion.Identity });
            frame.Set(entity, new Health { CurrentValue = brought.Health, MaxValue = brought.Health });
            frame.Set(entity, new Pocket { Player = player, Coins = frame.Heap.Allocate<int>() });
        }

        public void OnPlayerDisconnected(Frame frame, PlayerHandle player)
        {
            foreach (var entity in frame.Each<Pocket>())
            {
                if (frame.Ref<Pocket>(entity).Player.Equals(player)) frame.Destroy(entity);
            }
        }
    }

    private sealed class ScatterSystem : EntitySystem<Pocket, Transform3D>
    {
        public override void Update(Frame frame, EntityHandle entity, ref Pocket pocket, ref Transform3D transform)
        {
            if (frame.GetPlayerCommand<ScatterCommand>(pocket.Player) is not { } order) return;
            foreach (var coin in order.Coins) frame.Heap.List(pocket.Coins).Add(coin);
            for (var i = 0; i < order.Count; i++) AddCreature(frame, transform.Position + new FixedVector3(i, 0, 0));
        }
    }

    private sealed class CreatureSpawnSystem : TickSystem
    {
        public override void Update(Frame frame)
        {
            // Missing creatures are replaced only in verified ticks, so that predictions are wrong now and then.
            if (!frame.IsVerified || frame.Number % 7 != 0) return;
            for (var missing = Creatures - frame.Count<Transform3D>(); missing > 0; missing--)
                AddCreature(frame, new FixedVector3(frame.RNG.Next((Fixed)(-50), 50), 0, frame.RNG.Next((Fixed)(-50), 50)));
        }
    }

    private sealed class TrialMovementSystem : EntitySystem<Transform3D>
    {
        public override void Update(Frame frame, EntityHandle entity, ref Transform3D transform)
        {
            FixedVector3 step;
            if (frame.TryGet<Pocket>(entity, out var pocket) && !pocket.Player.IsNone)
            {
                var stick = (int)(frame.Globals<Sticks>()[pocket.Player.Slot] >> 36);
                var angle = Fixed.Ratio(stick & 1023, 1024) * Fixed.Pi * 2;
                step = new FixedVector3(FixedMath.Cos(angle), 0, FixedMath.Sin(angle)) * Fixed.Ratio(stick >> 10, 63) * frame.DeltaTime * 4;
            }
            else
            {
                // A creature moves only in one of four ticks, so that some data in the frame stays the same from tick to tick.
                if (frame.RNG.Next(0, 4) != 0) return;
                step = new FixedVector3(frame.RNG.Next((Fixed)(-4), 4), 0, frame.RNG.Next((Fixed)(-4), 4)) * frame.DeltaTime;
            }

            transform.Position += step;
            transform.Rotation = FixedQuaternion.LookRotation(step);
        }
    }

    /// <summary>Creatures near players lose health, and the coins of a dead one go to the player beside it.</summary>
    private sealed class CreatureDamageSystem : EntitySystem<Pocket, Transform3D>
    {
        public override void Update(Frame frame, EntityHandle entity, ref Pocket pocket, ref Transform3D transform)
        {
            if (pocket.Player.IsNone || (frame.Number + pocket.Player.Slot) % 8 != 0) return;
            foreach (var other in frame.Each<Health, Transform3D>())
            {
                if (other == entity || (frame.Ref<Transform3D>(other).Position - transform.Position).SqrLength > 9) continue;
                ref var health = ref frame.Ref<Health>(other);
                health.CurrentValue -= frame.RNG.Next((Fixed)0, 1);
                if (health.CurrentValue > 0 || (frame.TryGet<Pocket>(other, out var its) && !its.Player.IsNone)) continue;

                if (frame.Has<Pocket>(other))
                {
                    ref var lost = ref frame.Ref<Pocket>(other);
                    foreach (var coin in frame.Heap.List(lost.Coins)) frame.Heap.List(pocket.Coins).Add(coin);
                    frame.Heap.Free(ref lost.Coins);
                }

                frame.Heap.List(pocket.Coins).Add(frame.Number);
                if (frame.Heap.List(pocket.Coins).Count > 200) frame.Heap.List(pocket.Coins).Clear();
                frame.Destroy(other);
            }
        }
    }

    private sealed class TrialSchema : Schema
    {
        protected override ComponentType[] GameComponents { get; } = [new ComponentType<Health>(), new ComponentType<Pocket>()];
        public override int GlobalsSize => Unsafe.SizeOf<Sticks>();
        public override void SerializeGlobals(Frame frame, FieldVisitor visitor) { }
    }
}

/// <summary>The newest input of every slot.</summary>
[InlineArray(TickRecord.MaxSlots)]
public struct Sticks
{
    private ulong _bits;
}
