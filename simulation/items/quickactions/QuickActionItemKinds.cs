namespace Draskel.Simulation;

/// <summary>An item that does its work once.</summary>
public class QuickActionItemUsableConfig : QuickActionItemConfig;

/// <summary>An item that is switched on and off.</summary>
public class QuickActionItemActivatableConfig : QuickActionItemConfig;

/// <summary>Heals portion by portion for some time after it was taken.</summary>
[AssetFolder("quick-actions/pills")]
public sealed class QuickActionItemHealingPillsConfig : QuickActionItemUsableConfig
{
    [Allowed(0, 600)] public Fixed HealingDuration { get; init; }
    [Allowed(Above = "0", To = "100")] public Fixed HealthPercentRegenPerTick { get; init; }

    /// <summary>How much of their user's full health the pills bring in all, in percent. The first portion comes at once.</summary>
    public Fixed HealthPercentInAll => (1 + HealingOverTime.PortionsWithin(HealingDuration, TickRate)) * HealthPercentRegenPerTick;

    public override void QuickAction(Frame frame, EntityHandle owner, ref QuickActionItem item, FixedVector3 position, int slotIndex)
    {
        HealOverTime(frame, owner, new HealingOverTime
        {
            Duration = HealingDuration, TickRate = TickRate, Prewarm = true,
            ValuePerTick = HealthOf(frame, owner, HealthPercentRegenPerTick),
        });
        base.QuickAction(frame, owner, ref item, position, slotIndex);
    }
}

/// <summary>Heals portion by portion while it is on.</summary>
[AssetFolder("quick-actions/healing-kits")]
public sealed class QuickActionItemHealingKitConfig : QuickActionItemActivatableConfig
{
    [Allowed(Above = "0", To = "100")] public Fixed HealthPercentRegenPerTick { get; init; }

    public override void QuickActionOverTime(
        Frame frame, EntityHandle owner, ref QuickActionItem item, FixedVector3 position, int slotIndex)
    {
        // The charge is spent before the healing, since that may fill the health up and so end the use.
        base.QuickActionOverTime(frame, owner, ref item, position, slotIndex);
        var portion = HealthOf(frame, owner, HealthPercentRegenPerTick);
        frame.Signals.OnHeal(new HealingInfo { Value = portion, Source = owner, Target = owner });
    }
}

/// <summary>Heals once, at the end of a time in which nothing may disturb its user.</summary>
[AssetFolder("quick-actions/bandages")]
public sealed class QuickActionItemHealingBandageConfig : QuickActionItemActivatableConfig
{
    /// <summary>A bandage also has a <c>HealingOverTime</c>, from which the health bar and bots see that it will heal. It would heal this many seconds after
    /// the bandage, which removes it before that.</summary>
    private static readonly Fixed Behind = Fixed.Ratio(1, 10);

    [Allowed(Above = "0", To = "100", IsPercent = true)] public Fixed HealthPercentRegenValue { get; init; }

    /// <summary>False while the owner's pills still heal him: the bandage would end that, and the rest of their healing would be lost.</summary>
    public override bool CanBeUsed(Frame frame, in QuickActionItem item)
    {
        if (!base.CanBeUsed(frame, item)) return false;
        if (!frame.TryGet(item.Owner, out HealingOverTime healing) || !healing.IsPlaying || !IsOfPills(healing)) return true;
        frame.Events.QuickActionFailed(item.Owner, "Still healing");
        return false;
    }

    public override void Activate(Frame frame, EntityHandle owner, ref QuickActionItem item, int slotIndex)
    {
        HealOverTime(frame, owner, new HealingOverTime
        {
            Duration = TickRate == 0 ? 0 : 1 / TickRate, TickRate = TickRate, ElapsedTimeSinceLastTick = -Behind,
            ValuePerTick = HealthOf(frame, owner, HealthPercentRegenValue),
        });
        base.Activate(frame, owner, ref item, slotIndex);
    }

    public override void Deactivate(Frame frame, EntityHandle owner, ref QuickActionItem item, int slotIndex, bool consumeCooldown)
    {
        base.Deactivate(frame, owner, ref item, slotIndex, consumeCooldown);
        frame.Remove<HealingOverTime>(owner);
    }

    /// <summary>Spends the charge and heals in the same tick. With a tick between the two, a player could break off there and heal for nothing.</summary>
    public override void QuickActionOverTime(
        Frame frame, EntityHandle owner, ref QuickActionItem item, FixedVector3 position, int slotIndex)
    {
        base.QuickActionOverTime(frame, owner, ref item, position, slotIndex);
        var portion = HealthOf(frame, owner, HealthPercentRegenValue);
        frame.Signals.OnHeal(new HealingInfo { Value = portion, Source = owner, Target = owner });
    }

    /// <summary>Whether this healing comes from pills. Pills give their first portion at once (<c>Prewarm</c>), and bandages heal only at the end.</summary>
    private static bool IsOfPills(in HealingOverTime healing) => healing.Prewarm;
}

/// <summary>Sets off all barrels around its user.</summary>
[AssetFolder("quick-actions/detonators")]
public sealed class QuickActionItemDetonatorConfig : QuickActionItemUsableConfig
{
    public override bool CanBeUsed(Frame frame, in QuickActionItem item)
    {
        foreach (var barrel in frame.Each<ExplosiveBarrel, Transform3D>())
        {
            if (CanSetOff(frame, item.Owner, barrel)) return base.CanBeUsed(frame, item);
        }

        frame.Events.QuickActionFailed(item.Owner, "No barrel nearby");
        return false;
    }

    public override void QuickAction(Frame frame, EntityHandle owner, ref QuickActionItem item, FixedVector3 position, int slotIndex)
    {
        foreach (var entity in frame.Each<ExplosiveBarrel, Transform3D>())
        {
            if (!CanSetOff(frame, owner, entity)) continue;
            ref var barrel = ref frame.Ref<ExplosiveBarrel>(entity);
            barrel.Killer = owner;
            barrel.StartExploding();
            frame.Events.BarrelStartedExploding(entity);
        }

        base.QuickAction(frame, owner, ref item, position, slotIndex);
    }

    /// <summary>Whether the barrel is near enough and whole. Wrecks stay in the raid, where nobody sees them.</summary>
    private bool CanSetOff(Frame frame, EntityHandle owner, EntityHandle barrel) =>
        !frame.Ref<ExplosiveBarrel>(barrel).HasStartedExploding && frame.TryGet(owner, out Transform3D here)
        && FixedVector3.SqrDistance(frame.Ref<Transform3D>(barrel).Position, here.Position) < Radius * Radius;
}

/// <summary>Calls missiles down around its user, one after the other.</summary>
[AssetFolder("quick-actions/aerial-support")]
public sealed class QuickActionItemAerialSupportConfig : QuickActionItemUsableConfig
{
    private const int DeepestGround = 1000;

    public AssetRefEntityPrototype MissilePrefab { get; init; }
    [Allowed(0, 600)] public Fixed Duration { get; init; }

    public override void QuickAction(Frame frame, EntityHandle owner, ref QuickActionItem item, FixedVector3 position, int slotIndex)
    {
        base.QuickAction(frame, owner, ref item, position, slotIndex);
        if (!frame.TryGet(owner, out Transform3D transform)) return;

        var downward = FixedQuaternion.Euler(90, 0, 0);
        var count = (Duration * TickRate).RoundToInt();
        for (var i = 0; i < count; i++)
        {
            var x = frame.RNG.Next(-Radius, Radius);
            var z = frame.RNG.Next(-Radius, Radius);
            var start = transform.Position + new FixedVector3(x, UpwardFactor, z);
            var missile = frame.SpawnAt(MissilePrefab.Id, start, downward);
            if (frame.Has<Projectile>(missile))
            {
                ref var projectile = ref frame.Ref<Projectile>(missile);
                projectile.InitialPosition = start;
                projectile.Emitter = owner;
                projectile.TravelStartDelay = i / TickRate;
                var end = start - new FixedVector3(0, DeepestGround, 0);
                var hasGround = frame.Physics.LineCast(start, end, LayerMask.All, QueryOptions.Solid, out var ground);
                projectile.Destination = hasGround ? ground.Point : start.XOZ;
            }

            frame.Events.QuickActionItemSubEntitySpawned(owner, Id, item, slotIndex, missile);
        }
    }
}

/// <summary>Hides its user while it is on.</summary>
[AssetFolder("quick-actions/cloaks")]
public sealed class QuickActionItemActiveCloakConfig : QuickActionItemActivatableConfig
{
    private static readonly QString64 Reason = "QuickActionItemActiveCloak";

    public override void Activate(Frame frame, EntityHandle owner, ref QuickActionItem item, int slotIndex)
    {
        base.Activate(frame, owner, ref item, slotIndex);
        if (frame.Has<Target>(owner)) frame.Ref<Target>(owner).AddInvisibilityStack(frame, owner, owner, Reason, InvisibilityType.Partial);
    }

    public override void Deactivate(Frame frame, EntityHandle owner, ref QuickActionItem item, int slotIndex, bool consumeCooldown)
    {
        base.Deactivate(frame, owner, ref item, slotIndex, consumeCooldown);
        if (frame.Has<Target>(owner)) frame.Ref<Target>(owner).RemoveInvisibilityStack(frame, Reason, owner);
    }
}
