namespace Draskel.Simulation;

/// <summary>Worn items that may do something by themselves: again and again over time, or when something happens to their wearer.</summary>
public abstract class EffectItemConfig : ItemConfig
{
    private const int LongAgo = -9999999;

    [Flags]
    public enum EffectTriggerType { None = 0, OverTime = 1, OnDash = 2, OnDeath = 4, OnDamaged = 8, OnDestroyed = 16, OnKill = 32 }

    public enum TargetingStrategy { Self, NearestEnemy }

    public EffectTriggerType TriggerType { get; init; }
    public TargetingStrategy Targeting { get; init; }

    /// <summary>True: a new item can take effect as soon as it is put on. False: its cooldown has to pass first.</summary>
    public bool Prewarm { get; init; }
    public bool IgnoreLineOfSight { get; init; }
    public bool OnlyConsiderHostileTargets { get; init; }
    public bool DestroyOnUse { get; init; }

    /// <summary><c>EffectCooldownDuration</c>: seconds between two effects. <c>EffectDelay</c>: seconds from the trigger, such as a dash, to the
    /// effect.</summary>
    [Allowed(0, 3600)] public Fixed EffectCooldownDuration { get; init; }
    [Allowed(0, 3600)] public Fixed EffectDelay { get; init; }

    /// <summary>Where a target is looked for: how far, and how many degrees to each side.</summary>
    [Allowed(0, 1000)] public Fixed EffectRange { get; init; }
    [Allowed(0, 360)] public Fixed EffectAngle { get; init; }

    /// <summary>Where the effect begins, relative to the character at which it is spawned, and how it is turned, in degrees.</summary>
    public FixedVector3 EffectOffset { get; init; }
    public FixedVector3 EffectRotation { get; init; }
    public LayerMask TargetsLayerMask { get; init; }
    public LayerMask ObstaclesLayerMask { get; init; }

    /// <summary>What the effect spawns, if anything.</summary>
    public AssetRefEntityPrototype SubEntityPrototype { get; init; }

    /// <summary>By how many percent the item makes its wearer faster. Negative: slower.</summary>
    [Allowed(-90, 1000, IsPercent = true)] public Fixed BonusMoveSpeedPercentage { get; init; }

    /// <summary>Whether the effect comes over time. With another trigger beside <c>OverTime</c> it never does.</summary>
    public bool IsOverTime => TriggerType == EffectTriggerType.OverTime;

    public override void Check(CheckReport report)
    {
        base.Check(report);
        if (TriggerType.HasFlag(EffectTriggerType.OverTime) && !IsOverTime)
        {
            report.Problem(
                nameof(TriggerType), "has OverTime beside others, so it never fires over time. Write OverTime alone, or leave it out.");
        }

        var unknown = TriggerType & ~Triggers;
        if (unknown != EffectTriggerType.None)
            report.Problem(nameof(TriggerType), $"has {unknown}, of which it never hears. It can be {Triggers}.");
        if (IsOverTime && EffectCooldownDuration <= 0)
            report.Problem(nameof(EffectCooldownDuration), "is 0: it would work in every tick. Write seconds.");
    }

    /// <summary>The triggers that items of this class know.</summary>
    protected abstract EffectTriggerType Triggers { get; }

    internal bool IsReady(Frame frame, int lastEffect) => frame.SecondsSince(lastEffect) >= EffectCooldownDuration;

    /// <summary>Whether it is time for the next effect. It never is for wearers who are dead or have left the raid.</summary>
    internal bool IsDue(Frame frame, EntityHandle wearer, int lastEffect) =>
        IsOverTime && IsReady(frame, lastEffect) && !frame.IsDead(wearer) && !frame.IsAboard(wearer);

    internal bool IsDelayOver(Frame frame, int trigger) => frame.SecondsSince(trigger) >= EffectDelay;

    /// <summary>The tick at which the cooldown starts for an item that is being put on. The item has to be worn for all of it: otherwise, a backpack
    /// full of such items, worn by turns, would work without any. For items that save their wearer's life the cooldown is long, and also
    /// counts in the backpack.</summary>
    protected int StartOfCooldown(Frame frame, bool isNew, int lastEffect)
    {
        if (isNew && Prewarm) return LongAgo;
        return isNew || TriggerType != EffectTriggerType.OnDeath ? frame.Clock : lastEffect;
    }

    /// <summary>Finds the target that the wearer would hit now.</summary>
    protected EntityHandle FindTarget(Frame frame, EntityHandle wearer)
    {
        if (!frame.TryGet(wearer, out TargetProvider provider) || !frame.TryGet(wearer, out Transform3D transform)) return default;
        return provider.GetTarget(frame, wearer, new()
        {
            Origin = transform.Position, Direction = transform.Forward, Distance = EffectRange, ToleranceAngle = EffectAngle,
            Targets = TargetsLayerMask, VisualObstacles = ObstaclesLayerMask,
            IgnoreLineOfSight = IgnoreLineOfSight, OnlyConsiderHostileTargets = OnlyConsiderHostileTargets,
        });
    }

    /// <summary>Spawns the effect, at its wearer or at the nearest enemy. <c>None</c> if there is nobody to hit.</summary>
    protected EntityHandle SpawnEffect(Frame frame, EntityHandle wearer)
    {
        var target = Targeting == TargetingStrategy.Self ? wearer : FindTarget(frame, wearer);
        if (SubEntityPrototype.Id.IsNone || !frame.TryGet(target, out Transform3D there)) return EntityHandle.None;

        var place = there.Position + EffectOffset;
        var effect = frame.SpawnFor(wearer, SubEntityPrototype.Id, place, FixedQuaternion.Euler(EffectRotation));
        if (target != wearer && frame.Has<Projectile>(effect)) AimProjectile(frame, wearer, target, effect, place, there.Position);
        return effect;
    }

    /// <summary>Sends the projectile to where its target will be when it arrives.</summary>
    private static void AimProjectile(
        Frame frame, EntityHandle wearer, EntityHandle target, EntityHandle effect, FixedVector3 from, FixedVector3 to)
    {
        ref var projectile = ref frame.Ref<Projectile>(effect);
        projectile.Emitter = wearer;
        projectile.InitialPosition = from;
        projectile.Destination = to + (frame.VelocityOf(target) * projectile.SecondsFor(FixedVector3.Distance(from, to)));
    }
}
