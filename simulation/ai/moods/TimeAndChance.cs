using System.Runtime.CompilerServices;

namespace Draskel.Simulation;

// The conditions in this file whose names say "greater" are true as soon as the time equals its threshold.

public sealed class TimeSinceLastDestinationUpdateIsGreaterThanThreshold : Condition
{
    [Allowed(0, 1000)] public Param<Fixed> DestinationUpdateThreshold;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        ref var clock = ref AgentNavigation.ClockOf(frame, entity, AgentKinds.Bot | AgentKinds.Enemy);
        return !Unsafe.IsNullRef(ref clock) && clock >= DestinationUpdateThreshold.Resolve(context);
    }
}

/// <summary>Whether the raid has lasted longer than a random time, which is drawn again at each check.</summary>
public sealed class TimeSinceGameStartedIsGreaterThanThreshold : Condition
{
    [WithoutConfig, Allowed(0, 100000, IsRange = true)] public Param<FixedVector2> ThresholdBounds;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        var bounds = ThresholdBounds.Resolve(null);
        return frame.SecondsSince(frame.Global.GameStartFrame) >= frame.RNG.Next(bounds.X, bounds.Y);
    }
}

/// <summary>Whether the enemy was spawned longer ago than a random time, which is drawn again at each check. False for other agents.</summary>
public sealed class TimeSinceSpawnedIsGreaterThanThreshold : Condition
{
    [WithoutConfig, Allowed(0, 100000, IsRange = true)] public Param<FixedVector2> ThresholdBounds;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        var bounds = ThresholdBounds.Resolve(null);
        return frame.Has<Enemy>(entity) && frame.SecondsSince(frame.Ref<Enemy>(entity).SpawnFrame) >= frame.RNG.Next(bounds.X, bounds.Y);
    }
}

public sealed class TimeSinceLastDamageIsGreaterThanThreshold : Condition
{
    [WithoutConfig, Allowed(0, 1000)] public Param<Fixed> Threshold;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.Has<Health>(entity) && frame.SecondsSince(frame.Ref<Health>(entity).LastDamageTakenFrame) >= Threshold.Resolve(null);
}

public sealed class DiceRoll : Condition
{
    /// <summary>The chance at each check. State machines may check in every tick, so less than 1 percent is of use, too.</summary>
    [WithoutConfig, Allowed(Above = "0", To = "100")] public Param<Fixed> ChancePercentage;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.RNG.Next(0, (Fixed)100) <= ChancePercentage.Resolve(null);
}

public sealed class RandomIntEquals : Condition
{
    /// <summary><c>Max</c> is exclusive.</summary>
    [WithoutConfig, Allowed(0, 1000)] public Param<int> IntToTest, Min, Max;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.RNG.Next(Min.Resolve(null), Max.Resolve(null)) == IntToTest.Resolve(null);
}
