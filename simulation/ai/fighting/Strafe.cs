/*
 * Makes a fighting agent step sideways, now to one side and now to the other. Strafe.Run sends it
 * to a new place about every quarter second, and turns it round when the leg's time is up or an
 * obstacle is near. SwitchStrafeSide turns it round on demand. Both work on StrafeState, whose
 * refs point into the agent's Enemy or PlayerCharacter component, so side and timers last from one
 * run to the next.
 */
namespace Draskel.Simulation;

/// <summary>Steps to one side while the agent fights. It changes sides at walls and after a while.</summary>
public sealed class Strafe : LeafAction
{
    private static readonly Fixed LookAgain = Fixed.Ratio(1, 4);
    /// <summary>
    /// Keeps the divisor in Ease above zero when Delay is 0.
    /// </summary>
    private static readonly Fixed ShortestLeg = Fixed.FromRaw(655);

    public Param<Bool32> HasStrafeAbility;

    /// <summary>Seconds from one change of side to the next.</summary>
    [Allowed(0, 1000, IsRange = true)] public FixedVector2 StrafeDirectionSwitchDelayBounds;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!HasStrafeAbility.Resolve(context) || !frame.TryGet(entity, out Transform3D here)) return;
        if (!frame.Has<TargetProvider>(entity) || !StrafeState.TryGet(frame, entity, out var strafe)) return;

        // With a DeltaTime of 0.1, the timer reads 0.1 after a step, then 0.2, then 0.3, so every
        // third run takes a step.
        if (strafe.SinceLastDestination >= LookAgain)
        {
            if (frame.Has<PlayerCharacter>(entity)) Ease(frame, entity, strafe);

            var side = strafe.Side;
            if (strafe.SinceSwitch >= strafe.Delay || IsBlocked(frame, entity, here, side))
            {
                strafe.Delay = frame.RNG.Next(StrafeDirectionSwitchDelayBounds.X, StrafeDirectionSwitchDelayBounds.Y);
                strafe.Switch();
            }

            // This step still goes to the old side. A change of side counts from the next step on.
            frame.SendTo(entity, here.Position + (here.Right * side));
            strafe.SinceLastDestination = 0;
        }

        strafe.SinceLastDestination += frame.DeltaTime;
        strafe.SinceSwitch += frame.DeltaTime;
    }

    /// <summary>Bots slow down toward each change of side, and run fastest halfway between two.</summary>
    private static void Ease(Frame frame, EntityHandle entity, in StrafeState strafe)
    {
        if (!frame.Has<NavMeshSteeringAgent>(entity) || !frame.TryGet(entity, out NavMeshPathfinder path) || frame.IsDashing(entity)) return;
        if (frame.FindAsset<NavAgentConfig>(path.Config) is not { } walk) return;
        // t is the share of the leg that is over. The curve below gives 0 at t = 0, 0.75 at a
        // quarter, 1 at half and 0 again at t = 1.
        var t = strafe.SinceSwitch / Fixed.Max(strafe.Delay, ShortestLeg);
        frame.Ref<NavMeshSteeringAgent>(entity).MaxSpeed = Fixed.Lerp(0, walk.Speed, (4 * t) - (4 * t * t));
    }

    /// <summary>
    /// Casts a line half as long as the sideways step, from the agent's position plus OriginOffset,
    /// so an obstacle lower than that line goes unnoticed. With side 0 the line has no length.
    /// </summary>
    private static bool IsBlocked(Frame frame, EntityHandle entity, in Transform3D here, int side)
    {
        ref var provider = ref frame.Ref<TargetProvider>(entity);
        var eyes = here.Position + provider.OriginOffset;
        return frame.Physics.LineCast(eyes, eyes + (here.Right * side / 2), provider.VisualObstaclesLayerMask, QueryOptions.All, out _);
    }
}

/// <summary>
/// Keeps the last Delay for the new leg. It sends the agent nowhere: the next step of Strafe does.
/// </summary>
public sealed class SwitchStrafeSide : LeafAction
{
    /// <summary>Never read.</summary>
    [Allowed(0, 1000, IsRange = true)] public FixedVector2 StrafeDirectionSwitchDelayBounds;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (StrafeState.TryGet(frame, entity, out var strafe)) strafe.Switch();
    }
}

/// <summary>To which side an enemy or a bot steps, and for how long already.</summary>
internal readonly ref struct StrafeState(ref int side, ref Fixed delay, ref Fixed sinceSwitch, ref Fixed sinceLastDestination)
{
    public readonly ref int Side = ref side;
    public readonly ref Fixed Delay = ref delay;
    public readonly ref Fixed SinceSwitch = ref sinceSwitch;
    public readonly ref Fixed SinceLastDestination = ref sinceLastDestination;

    /// <summary>
    /// Looks for Enemy first, so an entity with both components uses that one. On false the refs in
    /// strafe point nowhere, and reading one throws.
    /// </summary>
    public static bool TryGet(Frame frame, EntityHandle entity, out StrafeState strafe)
    {
        strafe = default;
        if (frame.Has<Enemy>(entity))
        {
            ref var enemy = ref frame.Ref<Enemy>(entity);
            strafe = new StrafeState(
                ref enemy.StrafeSide, ref enemy.StrafeDirectionSwitchDelay,
                ref enemy.TimeSinceLastStrafeDirectionSwitch, ref enemy.TimeSinceLastDestinationUpdate);
            return true;
        }

        if (!frame.Has<PlayerCharacter>(entity)) return false;
        ref var bot = ref frame.Ref<PlayerCharacter>(entity);
        strafe = new StrafeState(
            ref bot.StrafeSide, ref bot.StrafeDirectionSwitchDelay,
            ref bot.TimeSinceLastStrafeDirectionSwitch, ref bot.TimeSinceLastDestinationUpdate);
        return true;
    }

    public void Switch()
    {
        // 1 becomes -1, while -1 and a side not yet set, 0, become 1.
        Side = Side <= 0 ? 1 : -1;
        SinceSwitch = 0;
    }
}
