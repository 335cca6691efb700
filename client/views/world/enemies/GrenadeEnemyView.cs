namespace Draskel.Client;

/// <summary>An enemy that fires grenades. A mark shows where the grenade will land, from the moment in which the enemy takes aim.</summary>
public sealed class GrenadeEnemyView(EnemyBody body) : EnemyView(body)
{
    ImpactZoneDisplayer? _grenadeImpactDisplayerInstance;
    Node _inHandGrenadeModel = null!;
    Tween? aiming;

    ProjectileWeaponConfig Weapon => (ProjectileWeaponConfig)_weaponView!.ItemConfig!;
    float _projectileTravelTime =>
        GameAssets.All.Find<EntityPrototype>(Weapon.ProjectilePrefab.Id)!.Find<Projectile_Prototype>()!.MaxLifeTime.ToFloat();

    protected override void OnStarted()
    {
        base.OnStarted();
        _inHandGrenadeModel = _weaponView!.Muzzle.Model("grenade").Node;
        _inHandGrenadeModel.Active = false;
        Hear<EventWeaponProjectileFired>(static e => e.Source, _ => OnWeaponProjectileFired());
    }

    protected override void OnWeaponAnticipation(EventWeaponAnticipation anticipation)
    {
        base.OnWeaponAnticipation(anticipation);
        if (ViewPieces.TargetOf(Q.FP, Entity) is not { } target) return;
        CancelAttack();

        var victim = target.Get<EntityView>()!.Entity;
        var lead = Weapon.PreShotFactor.ToFloat() * _projectileTravelTime;
        var marker = _grenadeImpactDisplayerInstance = ImpactZoneDisplayer.At(target.Position);
        aiming = marker.Node.Scale(ImpactZoneDisplayer.UsualDiameter, Weapon.Anticipation.ToFloat()).Ease(Ease.InSine).OnUpdate(() =>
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

    static Vector3 VelocityOf(EntityHandle entity) =>
        Q.FP.TryGet(entity, out CharacterController3D controller) ? controller.Velocity.ToVector().SetY(0)
        : Q.FP.TryGet(entity, out NavMeshSteeringAgent agent) ? agent.Velocity.ToVector().XOY() : Vector3.Zero;

    void OnWeaponProjectileFired()
    {
        _inHandGrenadeModel.Active = false;
        aiming?.Kill(complete: true);
        _grenadeImpactDisplayerInstance?.Play(_projectileTravelTime, Ease.Linear, destroyOnComplete: true);
        _grenadeImpactDisplayerInstance = null;
        Sounds.Play("enemy.grenade", Node.Position);
    }
}
