/*
 * Brings a drone into service and then aims for it. OnAdded starts the deployment, and Update
 * calls Deploy when its time is up. From then on, each update turns CurrentAimDirection towards
 * the wished direction and sets IsTryingToUseWeapon from the result.
 */
namespace Draskel.Simulation;

/// <summary>Lets drones take off, turns their guns and pulls their triggers. Their state machines decide where they fly.</summary>
public sealed class DroneSystem : EntitySystem<Drone, Transform3D, TargetProvider>, IAdded<Drone>, ISignalOnDamage
{
    public void OnAdded(Frame frame, EntityHandle entity, ref Drone drone) => drone.StartDeploying(frame, entity);

    public void OnDamage(Frame frame, DamageInfo damageInfo) => Aiming.TurnOnAttacker<Drone>(frame, damageInfo);

    public override void Update(Frame frame, EntityHandle entity, ref Drone drone, ref Transform3D transform, ref TargetProvider provider)
    {
        if (LostCompanions.IsLost(frame, entity, drone.Owner))
        {
            frame.Destroy(entity);
            return;
        }

        if (drone.HasStartedDeploying) drone.DeploymentElapsedTime += frame.DeltaTime;
        if (!drone.IsDeployed && drone.DeploymentElapsedTime >= drone.DeploymentDuration) drone.Deploy(frame, entity, transform);

        // Until it is deployed, a drone neither turns nor fires, since CurrentAimDirection gets
        // its first value in Deploy.
        if (!drone.IsDeployed)
        {
            drone.ElapsedTimeSinceDeployed = 0;
            return;
        }

        var wish = Aiming.Wish(frame, transform, provider, drone.CurrentAimDirection);
        Aiming.Turn(frame, ref drone.CurrentAimDirection, wish, drone.RotationSpeed);
        // Has to follow Turn: the shot is judged by the direction that the gun has reached in this
        // update, not by the one it wishes for.
        drone.IsTryingToUseWeapon = Aiming.ShouldFire(frame, transform, ref provider, drone.CurrentAimDirection, drone.AimThresholdAngle);
        drone.ElapsedTimeSinceDeployed += frame.DeltaTime;
    }
}

public partial struct Drone
{
    public void StartDeploying(Frame frame, EntityHandle entity)
    {
        HasStartedDeploying = true;
        frame.Events.DroneStartedDeploying(entity);
    }

    public void Deploy(Frame frame, EntityHandle entity, in Transform3D transform)
    {
        HasStartedDeploying = false;
        IsDeployed = true;
        // Aiming starts from where the drone faces, so the first Turn has a direction to turn
        // from.
        CurrentAimDirection = transform.Forward;
        frame.Events.DroneDeployed(entity);
    }
}
