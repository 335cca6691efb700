namespace Draskel.Simulation;

/// A gun that aims and fires by itself.
[Component]
public partial struct AutomaticTurret
{
    public int TeamID;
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

/// A turret unfolds.
[Event(179)] public partial class EventAutomaticTurretStartedDeploying { public EntityHandle Source; }

/// A turret is ready to fire.
[Event(180)] public partial class EventAutomaticTurretDeployed { public EntityHandle Source; }
