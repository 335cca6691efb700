namespace Draskel.Simulation;

[Component]
public partial struct Mine
{
    public Bool32 HasExploded;
    public Bool32 HasStartedDeploying;
    public Bool32 HasStartedExploding;
    public Bool32 IsDeployed;
    public AssetRefEntityPrototype DamageArea;
    public EntityHandle Emitter;     // the character that laid it
    public EntityHandle EntityRef;
    public EntityHandle Triggerer;   // the entity that set it off
    [Allowed(0, 60)] public Fixed DeploymentDuration;
    public Fixed DeploymentElapsedTime;
    [Allowed(0, 60)] public Fixed ExplosionBuildUpDuration;
    public Fixed ExplosionBuildUpTimer;
    public Fixed PostExplosionDelay;
    public Fixed PostExplosionElapsedTime;
    [Allowed(0, 1000)] public Fixed SleepRadius;        // it only goes off while a player is this near. 0: always
}

/// <summary>A mine was laid.</summary>
[Event(187)] public partial class EventMineStartedDeploying { public EntityHandle Source; public Mine Mine; }

/// <summary>A mine is armed.</summary>
[Event(188)] public partial class EventMineDeployed { public EntityHandle Source; }

/// <summary>A mine was set off. It is about to explode.</summary>
[Event(189)] public partial class EventMineStartedExploding { public EntityHandle Source; public Mine Mine; }

/// <summary>A mine exploded.</summary>
[Event(190)] public partial class EventMineExploded { public EntityHandle Source; public FixedVector3 Position; }
