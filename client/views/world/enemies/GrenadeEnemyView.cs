namespace Draskel.Client;

/// <summary>An enemy that fires grenades. A mark shows where the grenade will land, from the moment in which the enemy takes aim.</summary>
public sealed class GrenadeEnemyView(EnemyBody body) : EnemyView(body)
{
    private ImpactZoneDisplayer? _grenadeImpactDisplayerInstance;
    private Node _inHandGrenadeModel = null!;
    private Tween? _aiming;

    private ProjectileWeaponConfig Weapon => (ProjectileWeaponConfig)WeaponView!.ItemConfig!;
    private float ProjectileTravelTime =>
        GameAssets.All.Find<EntityPrototype>(Weapon.ProjectilePrefab.Id)!.Find<ProjectilePrototype>()!.MaxLifeTime.ToFloat();

    protected override void OnStarted()
    {
        base.OnStarted();
        _inHandGrenadeModel = WeaponView!.Muzzle.Model("grenade").Node;
        _inHandGrenadeModel.Active = false;
        Hear<EventWeaponProjectileFired>(static e => e.Source, _ => OnWeaponProjectileFired());
    }

    protected override void OnWeaponAnticipation(EventWeaponAnticipation anticipation)
    {
        base.OnWeaponAnticipation(anticipation);
        if (ViewPieces.TargetOf(Q.FP, Entity) is not { } target) return;
        CancelAttack();

        var victim = target.Get<EntityView>()!.Entity;
        var lead = Weapon.PreShotFactor.ToFloat() * ProjectileTravelTime;
        var marker = _grenadeImpactDisplayerInstance = ImpactZoneDisplayer.At(target.Position);
        _aiming = marker.Node.Scale(ImpactZoneDisplayer.UsualDiameter, Weapon.Anticipation.ToFloat()).Ease(Ease.InSine).OnUpdate(() =>
        {
            if (target.Alive()) marker.Node.Position = target.Position + VelocityOf(victim) * lead;
        });
        _inHandGrenadeModel.Active = true;
    }

    /// <summary>Removes the mark of a grenade that wasn't fired yet. A grenade in the air will still land, so its mark stays.</summary>
    protected override void CancelAttack()
    {
        _grenadeImpactDisplayerInstance?.Stop();
        _grenadeImpactDisplayerInstance = null;
        _inHandGrenadeModel.Active = false;
    }

    private static Vector3 VelocityOf(EntityHandle entity) =>
        Q.FP.TryGet(entity, out CharacterController3D controller) ? controller.Velocity.ToVector().SetY(0)
        : Q.FP.TryGet(entity, out NavMeshSteeringAgent agent) ? agent.Velocity.ToVector().XOY() : Vector3.Zero;

    private void OnWeaponProjectileFired()
    {
        _inHandGrenadeModel.Active = false;
        _aiming?.Kill(complete: true);
        _grenadeImpactDisplayerInstance?.Play(ProjectileTravelTime, Ease.Linear, destroyOnComplete: true);
        _grenadeImpactDisplayerInstance = null;
        Sounds.Play("enemy.grenade", Node.Position);
    }
}
