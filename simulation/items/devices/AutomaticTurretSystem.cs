namespace Draskel.Simulation;

/// <summary>Unfolds turrets, turns their guns and pulls their triggers.</summary>
public sealed class AutomaticTurretSystem : EntitySystem<AutomaticTurret, Transform3D, TargetProvider>,
    IAdded<AutomaticTurret>, ISignalOnDamage, ISignalOnClaimed
{
    public void OnAdded(Frame frame, EntityHandle entity, ref AutomaticTurret turret) => turret.StartDeploying(frame, entity);

    public void OnDamage(Frame frame, DamageInfo damageInfo) => Aiming.TurnOnAttacker<AutomaticTurret>(frame, damageInfo);

    public void OnClaimed(Frame frame, EntityHandle thing, EntityHandle owner)
    {
        if (frame.Has<AutomaticTurret>(thing) && frame.TryGet(owner, out PlayerLink link))
            frame.Ref<AutomaticTurret>(thing).TeamId = link.TeamId;
    }

    public override void Update(
        Frame frame, EntityHandle entity, ref AutomaticTurret turret, ref Transform3D transform, ref TargetProvider provider)
    {
        // A wreck mustn't unfold again: players would be shown its range, as if it could still shoot.
        if (frame.IsDead(entity)) return;

        // A turret is folded while a player takes it over. If he has stopped or is gone, it unfolds again.
        if (!turret.IsDeployed && !turret.HasStartedDeploying
            && !(frame.TryGet(entity, out Interactable use) && use.IsInteractionOccurring))
        {
            turret.StartDeploying(frame, entity);
        }

        if (turret.HasStartedDeploying) turret.DeploymentElapsedTime += frame.DeltaTime;
        if (!turret.IsDeployed && turret.DeploymentElapsedTime >= turret.DeploymentDuration) turret.Deploy(frame, entity, transform);

        if (!turret.IsDeployed)
        {
            turret.ElapsedTimeSinceDeployed = 0;
            return;
        }

        turret.UpdateRotation(frame, transform, provider);
        turret.IsTryingToUseWeapon =
            Aiming.ShouldFire(frame, transform, ref provider, turret.CurrentAimDirection, turret.AimThresholdAngle);
        turret.ElapsedTimeSinceDeployed += frame.DeltaTime;
    }
}

public partial struct AutomaticTurret
{
    public void StartDeploying(Frame frame, EntityHandle entity)
    {
        HasStartedDeploying = true;
        frame.Events.AutomaticTurretStartedDeploying(entity);
    }

    public void Deploy(Frame frame, EntityHandle entity, in Transform3D transform)
    {
        HasStartedDeploying = false;
        IsDeployed = true;
        CurrentAimDirection = transform.Forward;
        frame.Events.AutomaticTurretDeployed(entity);
    }

    /// <summary>Turns the gun toward its target. Without a target, the gun sweeps to and fro.</summary>
    public void UpdateRotation(Frame frame, in Transform3D transform, in TargetProvider provider)
    {
        var sweep = RotationAmplitude * FixedMath.Sin(RotationFrequency * ElapsedTimeSinceDeployed);
        var idle = FixedQuaternion.AngleAxis(sweep, FixedVector3.Up) * transform.Forward;
        Aiming.Turn(frame, ref CurrentAimDirection, Aiming.Wish(frame, transform, provider, idle), RotationSpeed);
    }
}
