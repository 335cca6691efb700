namespace Draskel.Simulation;

/// <summary>Lets beaten barrels go off after a moment.</summary>
public sealed class ExplosiveBarrelSystem : EntitySystem<ExplosiveBarrel, Health, Transform3D>, ISignalOnKilled
{
    public override void Update(Frame frame, EntityHandle entity, ref ExplosiveBarrel barrel, ref Health health, ref Transform3D transform)
    {
        if (barrel.HasStartedExploding) barrel.ExplosionBuildUpTimer += frame.DeltaTime;
        if (!barrel.HasExploded && barrel.ExplosionBuildUpTimer >= barrel.ExplosionBuildUpDuration)
        {
            barrel.Explode(frame, entity, transform.Position);
            frame.Events.BarrelExploded(entity, transform.Position);
        }

        if (health.CurrentValue > 0 || barrel.HasStartedExploding) return;
        barrel.StartExploding();
        frame.Events.BarrelStartedExploding(entity);
    }

    public void OnKilled(Frame frame, EntityHandle character, EntityHandle killer)
    {
        if (frame.Has<ExplosiveBarrel>(character)) frame.Ref<ExplosiveBarrel>(character).Killer = killer;
    }
}

public partial struct ExplosiveBarrel
{
    public void StartExploding() => HasStartedExploding = true;

    /// <summary>Lets the barrel explode. Its wreck stays in the raid: through it, the blast's victims are credited to the character that shot the
    /// barrel.</summary>
    public void Explode(Frame frame, EntityHandle entity, FixedVector3 position)
    {
        HasExploded = true;
        TimeBeforeDestroy = 1 - frame.DeltaTime;
        if (!DamageArea.Id.IsNone) frame.SpawnFor(entity, DamageArea.Id, position, FixedQuaternion.Identity);
        if (frame.Has<PhysicsCollider3D>(entity)) frame.Ref<PhysicsCollider3D>(entity).Enabled = false;
    }
}
