/*
 * Checks that a pause leaves no trace in the simulation. `PlayedRaid` plays a raid and reports
 * each tick to `PausedTwin`, which feeds the same inputs, commands and players to a second frame,
 * but first slips in ticks in which no time passes. After each shared tick the two frames are
 * compared byte by byte, and then `Mischief` changes both in the same way. `Underway` measures how
 * much the pauses covered: the twin notes which of its entries held when a pause began, and the
 * test allows few to be missed.
 */
using System.Runtime.CompilerServices;
using Draskel.Accounts;
using Draskel.Generation;
using Draskel.Trials.Raids;

namespace Draskel.Simulation.Tests;

/// <summary>Bots play a raid, and its twin plays the same one with pauses.</summary>
public sealed class PauseTests
{
    private const int Seconds = 150;

    /// <summary>What may be under way in a raid when it is paused. Each entry has a function that says whether this is so in a frame.</summary>
    private static readonly Dictionary<string, Func<Frame, bool>> Underway = new()
    {
        ["a projectile"] = frame => frame.Count<Projectile>() > 0,
        ["a burst of damage"] = frame => frame.Count<DamageArea>() > 0,
        ["a healing place"] = frame => frame.Count<HealingArea>() > 0,
        ["smoke"] = frame => frame.Count<InvisibilityArea>() > 0,
        ["somebody slowed"] = frame => Any<SpeedModifier>(frame, slow => frame.Heap.List(slow.Modifiers).Count > 0),
        ["a fire"] = frame => Any<DamageOverTime>(frame, effects => effects.FireDot.Element != Element.Neutral),
        ["poison"] = frame => Any<DamageOverTime>(frame, effects => frame.Heap.List(effects.PoisonDots).Count > 0),
        ["a bandage"] = frame => frame.Count<HealingOverTime>() > 0,
        ["a stun"] = frame => Any<Stun>(frame, stun => stun.IsActive),
        ["a fall"] = frame => Any<KnockDown>(frame, fall => fall.IsActive),
        ["a push"] = frame => Any<KnockBack>(frame, push => push.IsActive),
        ["a leap"] = frame => Any<Dash>(frame, dash => dash.IsDashing),
        ["a reload"] = frame => Any<WeaponSlot>(frame, slot => slot.WeaponInventoryItem.Data.Weapon.ReloadTimer > 0),
        ["a gadget"] = frame => Any<QuickActionItemSlot1>(frame, slot => slot.QuickActionInventoryItem.Data.QuickActionItem.IsInUse),
        ["a worn item that rests"] = frame => Any<PassiveItemSlot1>(
            frame, slot => slot.PassiveInventoryItem.Data.PassiveItem.EffectLastOccurrenceFrameNumber > 0),
        ["somebody on the ground"] = frame => Any<LastStand>(frame, stand => stand.IsActive),
        ["somebody helped up"] = frame => Any<LastStand>(frame, stand => stand.IsRecovering),
        ["a helicopter called"] = frame => Any<Extraction>(frame, zone => zone.State == ExtractionState.Triggered),
        ["a helicopter that waits"] = frame => Any<Extraction>(frame, zone => zone.State == ExtractionState.Ready),
        ["a box being opened"] = frame => Any<Container>(frame, box => box.TriggeredOpening && box.OpeningTimer > 0),
        ["coins"] = frame => frame.Count<Pickable>() > 0,
        ["a dog"] = frame => frame.Count<Dog>() > 0,
        ["a drone"] = frame => frame.Count<Drone>() > 0,
        ["a turret"] = frame => frame.Count<AutomaticTurret>() > 0,
        ["a mine"] = frame => frame.Count<Mine>() > 0,
        ["a barrel about to burst"] = frame => Any<ExplosiveBarrel>(frame, barrel => barrel.HasStartedExploding),
        ["an execution"] = frame => Any<Executable>(frame, victim => victim.IsBeingExecuted),
        ["an enemy about to strike"] = frame => Any<Enemy>(frame, enemy => enemy.CurrentAttackAnticipationElapsedTime > 0),
        ["a dead enemy"] = frame => frame.Heap.List(frame.Global.ListEnemyDestroy).Count > 0,
    };

    [Fact]
    public void A_raid_goes_on_after_a_pause_as_if_there_had_been_none()
    {
        var content = SteadyContent.Read();
        var mode = content.Find<PlayData>("mode_apo")!;
        // The twin's configuration needs the same mode, seed and number of bots as the raid below,
        // or the frames would differ from the start.
        using var twin = new PausedTwin(content, HeadlessRaidClient.Configure(mode, content, seed: 2, bots: 7));
        var raid = PlayedRaid.Start(content, mode, seed: 2, bots: 7, recorder: twin);
        // 150 seconds at 60 ticks each make 9000 ticks.
        raid.Step(Seconds * 60);
        raid.Shutdown();
        raid.ReleaseFrames();
        // Stays null only if no compared tick differed and no pause raised an event.
        Assert.Null(twin.Difference);

        // With other balancing, a few entries of `Underway` may not happen.
        string[] missed = [.. Underway.Keys.Except(twin.Paused)];
        Assert.True(missed.Length <= 3, $"No pause ever came upon {string.Join(", ", missed)}.");
    }

    /// <summary>
    /// Stops at the first entity for which the condition holds. The function gets a copy of the
    /// component, so assigning to its fields wouldn't change the frame.
    /// </summary>
    private static bool Any<T>(Frame frame, Func<T, bool> holds) where T : unmanaged, IComponent<T>
    {
        foreach (var entity in frame.Each<T>())
        {
            if (holds(frame.Ref<T>(entity))) return true;
        }

        return false;
    }

    /// <summary>Adds what seldom or never happens in a raid of bots alone. It creates designers' entities beside the bots, puts items on them, poisons them,
    /// lets one execute another, and calls the helicopters of all teams.</summary>
    private sealed class Mischief(AssetDatabase content)
    {
        /// <summary>
        /// With 25 ticks between turns, clock 75 is turn 3, and clock 76 does nothing.
        /// </summary>
        private const int TicksBetween = 25;

        /// <summary>
        /// The lists are sorted by name, so a turn's number picks the same asset whatever order the
        /// database has.
        /// </summary>
        private readonly EntityPrototype[] _things = [.. All<EntityPrototype>(content).Where(IsThing)];
        private readonly PassiveItemConfig[] _worn = [.. All<PassiveItemConfig>(content)];
        private readonly ExecutionConfig _execution = All<ExecutionConfig>(content).First();

        public void Make(Frame frame)
        {
            // Both frames must reach the same turn at the same point of the raid. So the turn
            // comes from `Clock` and not from `Number`, which the twin's pause ticks push ahead.
            if (!frame.Global.Playing || frame.Clock % TicksBetween != 0) return;
            var turn = frame.Clock / TicksBetween;
            var bots = new List<EntityHandle>();
            foreach (var entity in frame.Each<PlayerCharacter, Health>())
            {
                // The dead are left out, so the index below can pick only a bot that can still be
                // affected.
                if (!frame.IsDead(entity)) bots.Add(entity);
            }

            if (bots.Count == 0) return;
            // The turn goes round the living bots, and round the things and worn items below. With
            // 7 bots alive, turn 9 picks index 2.
            var bot = bots[turn % bots.Count];
            var thing = frame.SpawnAt(_things[turn % _things.Length].Id, frame.Ref<Transform3D>(bot).Position + FixedVector3.Forward, 0);
            // A thing that is merely created would stay idle, so it gets the state that sets it
            // going: a lit barrel, an owner, a box that is being opened.
            if (frame.Has<ExplosiveBarrel>(thing)) frame.Ref<ExplosiveBarrel>(thing).HasStartedExploding = true;
            if (frame.Has<Dog>(thing)) frame.Ref<Dog>(thing).Owner = bot;
            if (frame.Has<Drone>(thing)) frame.Ref<Drone>(thing).Owner = bot;
            if (frame.Has<Container>(thing)) frame.Ref<Container>(thing).TriggeredOpening = true;

            var item = InventoryItem.FromConfig(_worn[turn % _worn.Length].Id, ItemType.Passive, frame.NextItemId(), 1);
            frame.Ref<PassiveItemSlot1>(bot).Set(frame, ref item, sendEvent: true);
            frame.Signals.OnDamageOverTime(
                new() { Element = Element.Poison, StartFrame = frame.Clock, ValuePerSecond = 1, Duration = 2, Target = bot });
            // Comes round every 50 turns, which is 1250 ticks. At turn 50 with 7 bots alive, the
            // bot at index 1 executes the last one, at index 6.
            if (turn % 50 == 0) frame.Signals.OnExecutionStarted(bot, bots[^1], _execution);
            foreach (var zone in frame.Each<Extraction>())
            {
                // Relies on the order of the enum's values: a zone that is already at `Triggered`
                // or beyond it isn't set back.
                if (frame.Global.TimeSpentInRaid > 60 && frame.Ref<Extraction>(zone).State < ExtractionState.Triggered)
                    frame.Ref<Extraction>(zone).State = ExtractionState.Triggered;
            }
        }

        /// <summary>
        /// Compares names by ordinal value, so the order doesn't depend on the machine's culture.
        /// </summary>
        private static IEnumerable<T> All<T>(AssetDatabase content) where T : Asset =>
            content.All.OfType<T>().OrderBy(asset => asset.Name, StringComparer.Ordinal);

        /// <summary>
        /// Accepts entities that have both a view and a place in the world. Player characters and
        /// extraction zones are left out, since another of either would change who plays or where
        /// the raid ends.
        /// </summary>
        private static bool IsThing(EntityPrototype entity) =>
            entity.Find<ViewPrototype>() != null && entity.Find<Transform3DPrototype>() != null
            && entity.Find<PlayerCharacterPrototype>() == null && entity.Find<ExtractionPrototype>() == null;
    }

    /// <summary>Runs each tick of the raid on a second frame, with pauses in between.</summary>
    private sealed class PausedTwin(AssetDatabase content, RuntimeConfig config) : ITickRecorder, IDisposable
    {
        private readonly TestFrame _twin = new(new DraskelGame(), config, content, slots: 1);
        private readonly Mischief _mischief = new(content);

        /// <summary>The names in <c>Underway</c> of what was under way in a pause.</summary>
        public HashSet<string> Paused { get; } = [];

        /// <summary>
        /// Null as long as the frames agree. Once it is set, later ticks return at once, so the
        /// text tells of the place where they parted and not of what followed from it.
        /// </summary>
        public string? Difference { get; private set; }

        public void Started(Frame frame) { }

        public void Stepped(Frame frame, TickData data)
        {
            if (Difference != null) return;
            // Pauses before every tick whose number divides by 11, for a varying time: tick 66
            // waits 66 ticks, tick 77 waits 7.
            if (frame.Number % 11 == 0) Pause(frame.Number % 70);
            // The data is copied after the pause, because the pause steps the twin too and would
            // otherwise use up what belongs to this tick.
            data.Inputs.CopyTo(_twin.Next.Inputs, 0);
            data.Commands.CopyTo(_twin.Next.Commands, 0);
            data.Players.CopyTo(_twin.Next.Players, 0);
            _twin.Step();
            // The bytes are compared first, and the dump that names the fields is made only when
            // they differ. It is cut to 20 lines.
            if (!IsLike(frame)) Difference = string.Join('\n', FrameDump.Differences(frame, _twin.Frame).Where(IsOfTheRaid).Take(20));
            // Comes after the comparison and changes both frames, so the next tick starts from the
            // same state in each. Changing only one would show up as a difference.
            _mischief.Make(frame);
            _mischief.Make(_twin.Frame);
        }

        public void Dispose() => _twin.Dispose();

        private void Pause(int ticks)
        {
            // Looks at the twin before its time stops, and skips names that an earlier pause has
            // already met.
            foreach (var (name, isUnderway) in Underway)
            {
                if (!Paused.Contains(name) && isUnderway(_twin.Frame)) Paused.Add(name);
            }

            // A step of zero length is what makes the pause. The old length is put back below, or
            // the twin would stand still in the shared tick that follows.
            var length = _twin.Frame.DeltaTime;
            _twin.Frame.DeltaTime = 0;
            for (var i = 0; i < ticks; i++)
            {
                // Nothing may be raised while time stands still, so a single event counts as a
                // difference even if the frames' bytes still agree.
                if (_twin.Step().Events.Count > 0) Difference = $"tick {_twin.Frame.Number}   {_twin.Events[0]} in a pause";
            }

            _twin.Frame.DeltaTime = length;
        }

        /// <summary>
        /// Drops the same two things from the dump that `IsLike` skips in the bytes: the tick's
        /// number and the inputs.
        /// </summary>
        private static bool IsOfTheRaid(string line) => !line.Contains("   Number   ") && !line.Contains("   input");

        /// <summary>Compares all bytes but the tick's number and the players' inputs, which go on in a pause.</summary>
        private bool IsLike(Frame frame)
        {
            // The tick's number is skipped as the first `sizeof(int)` bytes, so it has to stay at
            // the start of the frame.
            var first = frame.Bytes;
            var second = _twin.Frame.Bytes;
            // Measures how far the inputs lie from the frame's first byte. This works because
            // `Global` lies in the same block of memory, and it follows along if fields before the
            // inputs are added.
            var inputs = (int)Unsafe.ByteOffset(in first[0], in Unsafe.As<PlayerInputs, byte>(ref frame.Global.Input));
            var rest = inputs + Unsafe.SizeOf<PlayerInputs>();
            // Compares the stretch between the number and the inputs, then everything after the
            // inputs. Frames of different lengths count as different.
            return first[sizeof(int)..inputs].SequenceEqual(second[sizeof(int)..inputs]) && first[rest..].SequenceEqual(second[rest..]);
        }
    }
}
