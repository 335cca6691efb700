/*
 * Turns yes-or-no settings into conditions. Each Test only resolves its own Param with the context
 * and looks at neither frame nor entity, so the state of the fight matters only as far as the
 * context reflects it.
 */
namespace Draskel.Simulation;

// Each condition answers with a value from the agent's configuration, so that one state machine serves agents with different abilities.

public sealed class CanStrafe : Condition
{
    public Param<Bool32> HasStrafeAbility;

    /// <summary>
    /// Strafe resolves a HasStrafeAbility of its own, so true here isn't enough to make that action
    /// step.
    /// </summary>
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => HasStrafeAbility.Resolve(context);
}

public sealed class CanMoveWhileAiming : Condition
{
    public Param<Bool32> HasMoveWhileAimingAbility;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => HasMoveWhileAimingAbility.Resolve(context);
}

public sealed class CanMoveWhileAttacking : Condition
{
    public Param<Bool32> HasMoveWhileAttackingAbility;

    /// <summary>
    /// Independent of CanMoveWhileAiming: one can be true and the other false.
    /// </summary>
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => HasMoveWhileAttackingAbility.Resolve(context);
}

public sealed class CanMoveWhileReloading : Condition
{
    public Param<Bool32> HasMoveWhileReloadingAbility;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => HasMoveWhileReloadingAbility.Resolve(context);
}

public sealed class CanGoToExtractionByHimself : Condition
{
    public Param<Bool32> HasGoToExtractionAbility;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => HasGoToExtractionAbility.Resolve(context);
}
