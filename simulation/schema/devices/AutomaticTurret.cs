namespace Draskel.Simulation;

/// <summary>A gun that aims and fires by itself.</summary>
[Component]
public partial struct AutomaticTurret
{
    public int TeamId;
    public Bool32 HasStartedDeploying;
    public Bool32 IsDeployed;
    public Bool32 IsTryingToUseWeapon;
    public Bool32 IsUsingWeapon;
    public EntityHandle EntityRef;
    private readonly int _gap;
    public Fixed AimThresholdAngle;   // degrees at which it fires
    public Fixed DeploymentDuration;
    public Fixed DeploymentElapsedTime;
    public Fixed ElapsedTimeSinceDeployed;
    public Fixed RotationAmplitude;   // idle sweep
    public Fixed RotationFrequency;   // idle sweep
    public Fixed RotationSpeed;       // degrees a second
    public FixedVector3 CurrentAimDirection;
}

/// <summary>A turret unfolds.</summary>
[Event(179)] public partial class EventAutomaticTurretStartedDeploying { public EntityHandle Source; }

/// <summary>A turret is ready to fire.</summary>
[Event(180)] public partial class EventAutomaticTurretDeployed { public EntityHandle Source; }
