namespace Draskel.Simulation;

[Component]
public partial struct ExplosiveBarrel
{
    public Bool32 HasExploded;
    public Bool32 HasStartedExploding;
    public AssetRefEntityPrototype DamageArea;
    public EntityHandle Killer;   // the entity that set it off
    [Allowed(0, 60)] public Fixed ExplosionBuildUpDuration;
    public Fixed ExplosionBuildUpTimer;
    [WithoutRule] public Fixed TimeBeforeDestroy;   // the wreck stays
}

/// <summary>A barrel was set off. It is about to explode.</summary>
[Event(173)] public partial class EventBarrelStartedExploding { public EntityHandle Source; }

/// <summary>A barrel or a mine exploded.</summary>
[Event(174)] public partial class EventBarrelExploded { public EntityHandle Source; public FixedVector3 Position; }
