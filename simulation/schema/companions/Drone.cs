namespace Draskel.Simulation;

/// <summary>A drone that follows its owner. Also the state of a drone that lies in a slot or a backpack.</summary>
[Component]
public partial struct Drone
{
    public int TeamId;
    public Bool32 HasStartedDeploying;
    public Bool32 IsDeployed;
    public Bool32 IsTryingToUseWeapon;
    public Bool32 IsUsingWeapon;
    private readonly int _gap;
    public AssetRefDroneConfig Config;
    public EntityHandle EntityRef;
    public EntityHandle Owner;
    public Fixed AimThresholdAngle;   // degrees at which it fires
    public Fixed DeploymentDuration;
    public Fixed DeploymentElapsedTime;
    public Fixed ElapsedTimeSinceDeployed;
    public Fixed RotationSpeed;       // degrees a second
    public Fixed TimeSinceLastDestinationUpdate;
    public FixedVector3 CurrentAimDirection;
}

[AssetReference(typeof(DroneConfig))] public partial struct AssetRefDroneConfig;

/// <summary>A drone takes off.</summary>
[Event(183)] public partial class EventDroneStartedDeploying { public EntityHandle Source; }

/// <summary>A drone is ready.</summary>
[Event(184)] public partial class EventDroneDeployed { public EntityHandle Source; }

/// <summary>A drone saw a coin and fetches it.</summary>
[Event(185)] public partial class EventDroneStartedMovingTowardCoin { public EntityHandle Source; }

/// <summary>A drone stopped fetching a coin.</summary>
[Event(186)] public partial class EventDroneStoppedMovingTowardCoin { public EntityHandle Source; }
