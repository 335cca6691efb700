namespace Draskel.Simulation;

/// <summary>A dog that follows its owner and bites.</summary>
[Component]
public partial struct Dog
{
    public int TeamId;
    public Bool32 CurrentAttackAnticipationHasStarted;
    public Bool32 CurrentAttackHasStarted;
    public Bool32 CurrentAttackRemissionHasStarted;
    public Bool32 HasStartedDeploying;
    public Bool32 IsDeployed;
    public Bool32 IsTryingToUseWeapon;
    public Bool32 IsUsingWeapon;
    public AssetRefDogConfig Config;
    public EntityHandle EntityRef;
    public EntityHandle Owner;
    public Fixed CurrentAttackAnticipationElapsedTime;
    public Fixed CurrentAttackElapsedTime;
    public Fixed CurrentAttackRemissionElapsedTime;
    public Fixed DeploymentDuration;
    public Fixed DeploymentElapsedTime;
    public Fixed ElapsedTimeSinceDeployed;
    [WithoutRule] public Fixed RotationSpeed;   // its state machine says how fast it turns
    public Fixed TimeSinceLastAttack;
    public Fixed TimeSinceLastDestinationUpdate;
    public FixedVector3 CurrentAttackDestination;
    public FixedVector3 CurrentAttackInitialPosition;
}

[AssetReference(typeof(DogConfig))] public partial struct AssetRefDogConfig;

/// <summary>A dog appeared. It isn't ready yet.</summary>
[Event(181)] public partial class EventDogStartedDeploying { public EntityHandle Source; }

/// <summary>A dog is ready.</summary>
[Event(182)] public partial class EventDogDeployed { public EntityHandle Source; }
