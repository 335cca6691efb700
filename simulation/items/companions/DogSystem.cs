/*
 * Takes a dog from its arrival to its removal. OnAdded starts the deployment, Update counts its
 * time and calls Deploy when DeploymentDuration is reached, and from then on it counts the time
 * since. A hit is passed to Aiming, which gets the dog's attacker from it.
 */
namespace Draskel.Simulation;

/// <summary>Lets dogs arrive. After that, their state machines decide what they do.</summary>
public sealed class DogSystem : EntitySystem<Dog, Transform3D, TargetProvider>, IAdded<Dog>, ISignalOnDamage
{
    public void OnAdded(Frame frame, EntityHandle entity, ref Dog dog) => dog.StartDeploying(frame, entity);

    public void OnDamage(Frame frame, DamageInfo damageInfo) => Aiming.TurnOnAttacker<Dog>(frame, damageInfo);

    public override void Update(Frame frame, EntityHandle entity, ref Dog dog, ref Transform3D transform, ref TargetProvider provider)
    {
        // Comes first, so that a lost dog is neither deployed nor counted on in the update that
        // destroys it.
        if (LostCompanions.IsLost(frame, entity, dog.Owner))
        {
            frame.Destroy(entity);
            return;
        }

        if (dog.HasStartedDeploying) dog.DeploymentElapsedTime += frame.DeltaTime;
        if (!dog.IsDeployed && dog.DeploymentElapsedTime >= dog.DeploymentDuration) dog.Deploy(frame, entity);
        // Deploy may have just set IsDeployed, so the update that deploys the dog already counts.
        dog.ElapsedTimeSinceDeployed = dog.IsDeployed ? dog.ElapsedTimeSinceDeployed + frame.DeltaTime : 0;
    }
}

public partial struct Dog
{
    public void StartDeploying(Frame frame, EntityHandle entity)
    {
        HasStartedDeploying = true;
        frame.Events.DogStartedDeploying(entity);
    }

    public void Deploy(Frame frame, EntityHandle entity)
    {
        HasStartedDeploying = false;
        IsDeployed = true;
        frame.Events.DogDeployed(entity);
    }
}
