namespace Draskel.Client;

/// <summary>A weapon whose shots are entities with views of their own. It tells those views which team has fired.</summary>
public class ProjectileWeaponView : WeaponView
{
    protected override void OnStarted()
    {
        base.OnStarted();
        SimulationEvents.Subscribe<EventWeaponProjectileFired>(this, e => { if (e.Source == Owner) OnProjectileWeaponFired(e); });
    }

    protected virtual void OnProjectileWeaponFired(EventWeaponProjectileFired e) =>
        EntityViews.Find(e.ProjectileEntity)?.Node.Get<ProjectileView>()?.SetVersion(IsAlly);
}

/// <summary>A turret's gun, whose two barrels fire in turn.</summary>
public sealed class AutomaticTurretCannonView : ProjectileWeaponView
{
    private const float BarrelAside = .09f;

    protected override void OnWeaponAction(EventWeaponAction e)
    {
        RelevantEffectsVersion.MuzzleFlashEffect!.Node.LocalPosition = new(e.Weapon.LeftRightToggle ? -BarrelAside : BarrelAside, 0, 0);
        base.OnWeaponAction(e);
    }
}

/// <summary>An enemy's gun, whose muzzle glows before it fires.</summary>
public class EnemyChargedWeaponView : ProjectileWeaponView
{
    protected ParticleEffect ChargeEffect { get; private set; } = null!;

    protected override void BuildParts()
    {
        base.BuildParts();

        // The glow also ends by itself: if an enemy is stunned while it winds up, the shot isn't fired.
        AnticipationEffect = ChargeEffect = Muzzle.AddEffect(ShotLooks.Charge(Config.Anticipation.ToFloat()));
    }

    protected override void OnWeaponAction(EventWeaponAction e)
    {
        base.OnWeaponAction(e);
        ChargeEffect.Stop();
    }
}

public sealed class EnemyBurstRifleWeaponView : EnemyChargedWeaponView;
public sealed class EnemyShotgunWeaponView : EnemyChargedWeaponView;

/// <summary>An enemy's pistol, which also points at its victim with a laser.</summary>
public sealed class EnemyPistolWeaponView : EnemyChargedWeaponView
{
    private static readonly Color Red = new(255, 0, 0);

    public void SetLaserActive(bool value) => Laser!.Node.Active = ChargeEffect.Node.Active = value;

    protected override void BuildParts()
    {
        base.BuildParts();
        Laser = AddLaser(AimingLineLength, Red, Red with { A = 0 });
    }

    protected override void OnWeaponAnticipation(EventWeaponAnticipation e)
    {
        base.OnWeaponAnticipation(e);
        Laser!.Start = Red;
        Laser.Enabled = true;
    }

    protected override void OnWeaponAction(EventWeaponAction e)
    {
        base.OnWeaponAction(e);
        Laser!.Enabled = false;
    }

    protected override void OnWeaponReloadingEnded(EventWeaponReloadingEnded e)
    {
        base.OnWeaponReloadingEnded(e);
        ChargeEffect.Play();
        Laser!.Start = Red with { A = 128 };
        Laser.Enabled = true;
    }
}

/// <summary>A weapon that the player throws. It is hidden in his hand until he can throw again.</summary>
public class BoomerangWeaponView : ProjectileWeaponView
{
    protected override bool HasMuzzleFlash => false;

    /// <summary>The part of the model that flies away with the shot.</summary>
    public virtual Node Loaded => PreviewTransform.Preview;

    /// <summary>Shows or hides the thrown part. The slot in the frame decides on that instead of events: a throw may have been a wrong prediction, and the
    /// player may take another weapon before this one is back.</summary>
    protected override void OnViewUpdate(Game game)
    {
        base.OnViewUpdate(game);
        var frame = game.Predicted;
        if (!frame.Has<WeaponSlot>(Owner)) return;

        // `ref readonly` makes C# read `Weapon` from a copy. Reading `Weapon` from the frame itself would turn an empty slot into one with a weapon.
        ref readonly var held = ref frame.Ref<WeaponSlot>(Owner).WeaponInventoryItem;
        Loaded.Active = held.Data.Weapon.CurrentAmmo > 0;
    }
}

public sealed class ShurikensWeaponView : BoomerangWeaponView;

/// <summary>A gun that fires a spear. Only the spear flies away, and the gun stays in the hands.</summary>
public sealed class ModHarpoonWeaponView : BoomerangWeaponView
{
    private static readonly Vector3 OnTheGun = new(0, .065f, ThrownWeapons.SpearAhead);

    private Node _harpoon = null!;

    public override Node Loaded => _harpoon;

    protected override void BuildParts()
    {
        base.BuildParts();
        PreviewTransform.Preview.Get<Renderer>()!.Mesh = Mesh.Of("harpoon_gun");
        _harpoon = PreviewTransform.Preview.Model("harpoon_spear", OnTheGun).Node;
        MeshRenderers = [.. MeshRenderers, _harpoon.Get<Renderer>()!];
    }
}

/// <summary>A gun that charges: a ball of light grows at its muzzle for as long as the trigger is held.</summary>
public sealed class PowerchargedGunWeaponView : ProjectileWeaponView
{
    private const float FullSize = .75f;

    private ParticleEffect _powerchargedGunAllyEffects = null!, _powerchargedGunOpponentVersion = null!;

    private ParticleEffect RelevantPowerchargedGunEffects => IsAlly ? _powerchargedGunAllyEffects : _powerchargedGunOpponentVersion;

    protected override void BuildParts()
    {
        base.BuildParts();
        _powerchargedGunAllyEffects = AddCharge(ShotLooks.Ours);
        _powerchargedGunOpponentVersion = AddCharge(ShotLooks.Theirs);
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        SimulationEvents.Subscribe<EventWeaponChargeChanged>(this, e =>
        {
            if (e.Source == Owner) Show(FullSize * e.NormalizedCharge.ToFloat());
        });
    }

    protected override void OnProjectileWeaponFired(EventWeaponProjectileFired e)
    {
        base.OnProjectileWeaponFired(e);
        Show(0);
    }

    private ParticleEffect AddCharge(Color color)
    {
        var effect = Muzzle.AddEffect(ShotLooks.Glow(color), loops: true);
        effect.Node.LocalScale = Vector3.Zero;
        return effect;
    }

    private void Show(float size)
    {
        var effect = RelevantPowerchargedGunEffects;
        effect.Node.LocalScale = new(size);
        if (size == 0) effect.Stop();
        else if (!effect.IsPlaying) effect.Play();
    }
}
