/*
 * Runs a bullet pattern on a clock of its own, kept in `CurrentAttackElapsedTime`. Each tick
 * advances the clock, fires at most one wave that is due, and checks whether the animation and
 * then the rest have ended. The step index and flags in `Enemy` carry the progress from tick to
 * tick. `Fire` turns one wave into projectiles.
 */
namespace Draskel.Simulation;

/// <summary>Plays a pattern: its waves, then the boss's rest. At the end it raises <c>Over</c> for the state machine.</summary>
public sealed class SpawnBulletHellPattern : LeafAction
{
    private const string Over = "StopPattern";

    [Allowed(0, 10000)] public Param<int> Damage;
    [Names(typeof(EntityPrototype))] public Param<AssetGuid> Projectile;
    [Names(typeof(BulletHellPatternConfig))] public Param<AssetGuid> PatternConfig;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<Enemy>(entity)) return;
        if (frame.FindAsset<BulletHellPatternConfig>(PatternConfig.Resolve(context)) is not { } pattern)
        {
            // Without a pattern there is nothing to wait for, so the state machine is told at once
            // that it is over.
            Behaviour.Raise(frame, entity, Over);
            return;
        }

        ref var enemy = ref frame.Ref<Enemy>(entity);
        // At a playback speed of 1.5, two seconds of play add 3 to the clock.
        enemy.CurrentAttackElapsedTime += frame.DeltaTime * pattern.PlayBackSpeed;
        // The clock isn't set to 0 here, so it must already stand there when a pattern begins. The
        // end of `Run` and `ResetAttackTimer` both see to that.
        if (!enemy.CurrentAttackHasStarted)
        {
            enemy.CurrentAttackHasStarted = true;
            enemy.CurrentAttackStepIndex = 0;
            frame.Events.EnemyStartedAttack(entity, pattern.AttackType);
        }

        var clock = enemy.CurrentAttackElapsedTime;
        var length = pattern.GetAnimationClipLength();
        if (!enemy.CurrentAttackRemissionHasStarted)
        {
            var step = enemy.CurrentAttackStepIndex;
            // The length test guards the array access. Waves due together go out in successive
            // ticks: delays of 0.5, 0 and 1 make them due at 0.5, 0.5 and 1.5, and the second
            // follows one tick after the first.
            if (step < pattern.PatternSteps.Length && clock >= pattern.GetPatternTimeAtIndex(step))
            {
                enemy.CurrentAttackStepIndex++;
                Fire(frame, entity, pattern.PatternSteps[step].SpawnData, Projectile.Resolve(context), Damage.Resolve(context));
            }

            // Checked after firing, so a wave that falls due in the very tick in which the
            // animation ends still goes out.
            if (clock >= length) enemy.CurrentAttackRemissionHasStarted = true;
        }

        // With a length of 2 and a `Y` of 1, the pattern is over when the clock reaches 3.
        if (!enemy.CurrentAttackRemissionHasStarted || clock < length + pattern.RemissionDelayBounds.Y) return;
        enemy.CurrentAttackElapsedTime = 0;
        enemy.CurrentAttackHasStarted = enemy.CurrentAttackRemissionHasStarted = false;
        Behaviour.Raise(frame, entity, Over);
    }

    private static void Fire(Frame frame, EntityHandle entity, BulletHellPatternConfig.SpawnData wave, AssetGuid prototype, int damage)
    {
        if (!frame.TryGet(entity, out Transform3D here)) return;
        var ahead = Turned(here.Forward, wave.Direction.Y);
        var offset = wave.PositionOffset;
        // The offset is laid out along the wave's direction, not the boss's: `Z` ahead, `X` to the
        // right of that, `Y` straight up.
        var middle = here.Position + (ahead * offset.Z) + (FixedVector3.Up * offset.Y) + (Turned(ahead, 90) * offset.X);
        for (var i = 0; i < wave.Count; i++)
        {
            // Spreads the shots evenly about the middle: 4 shots over 90 degrees fly at -45, -15,
            // 15 and 45. A single shot flies straight ahead, which also avoids dividing by zero.
            var direction = Turned(ahead, wave.Count == 1 ? 0 : (wave.Spread * i / (wave.Count - 1)) - (wave.Spread / 2));
            var shot = frame.SpawnAt(prototype, middle + (direction * wave.Radius), FixedQuaternion.LookRotation(direction));
            // An entity without `Projectile` stays in play but gets no emitter, speed or damage.
            if (!frame.Has<Projectile>(shot)) continue;
            ref var projectile = ref frame.Ref<Projectile>(shot);
            projectile.Emitter = entity;
            projectile.TravelSpeed = wave.Speed;
            projectile.Damage = damage;
        }
    }

    private static FixedVector3 Turned(FixedVector3 direction, Fixed degrees) => FixedQuaternion.Euler(0, degrees, 0) * direction;
}
