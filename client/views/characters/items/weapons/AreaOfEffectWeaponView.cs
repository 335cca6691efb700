namespace Draskel.Client;

/// <summary>A weapon that can strike several targets in front of its owner at once.</summary>
public abstract class AreaOfEffectWeaponView : WeaponView
{
    public readonly record struct AOEEffectsVersion(ParticleEffect? AreaEffect, EffectLook? ImpactEffect);

    public AOEEffectsVersion RelevantVersion => IsAlly ? AOEAllyEffects : AOEEnemyEffects;

    protected AOEEffectsVersion AOEAllyEffects { get; set; }
    protected AOEEffectsVersion AOEEnemyEffects { get; set; }

    protected override bool HasMuzzleFlash => false;

    protected override void OnStarted()
    {
        base.OnStarted();
        SimulationEvents.Subscribe<EventWeaponAreaOfEffectFired>(this, e => { if (e.Source == Owner) OnAreaOfEffectWeaponFired(e); });
        SimulationEvents.Subscribe<EventWeaponAreaOfEffectHit>(this, e => { if (e.Source == Owner) OnAreaOfEffectWeaponHit(e); });
    }

    protected override void OnStoppedUsing()
    {
        base.OnStoppedUsing();
        if (RelevantVersion.AreaEffect is { Loop: true } effect) effect.Stop();
    }

    protected virtual void OnAreaOfEffectWeaponFired(EventWeaponAreaOfEffectFired e)
    {
        if (RelevantVersion.AreaEffect is { } effect && !(effect.Loop && effect.IsPlaying)) effect.Play();
    }

    protected virtual void OnAreaOfEffectWeaponHit(EventWeaponAreaOfEffectHit e) =>
        RelevantVersion.ImpactEffect?.PlayAt(e.HitInfo.Point.ToVector(), OwnerNode.Rotation);
}

/// <summary>A blade draws an arc through the air that is as wide and as long as its blow.</summary>
public class MeleeWeaponView : AreaOfEffectWeaponView
{
    private const float Height = .9f;

    /// <summary>Hangs on the owner's body: on the weapon it would swing along with the hand.</summary>
    private readonly Node _arc = new("Arc");

    protected override void BuildParts()
    {
        base.BuildParts();
        var config = (AreaOfEffectWeaponConfig)Config;
        float reach = config.Range.ToFloat(), angle = config.EmissionsAngle.ToFloat();
        AOEAllyEffects = new(_arc.AddEffect(ShotLooks.Slash(ShotLooks.Ours, reach, angle)), EffectLooks.Hit);
        AOEEnemyEffects = new(_arc.AddEffect(ShotLooks.Slash(ShotLooks.Theirs, reach, angle)), EffectLooks.Hit);
        Node.Add(_arc);
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        _arc.SetParent(OwnerBody, keepWorld: false);
        _arc.LocalPosition = new(0, Height, 0);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        _arc.Destroy();
    }
}

/// <summary>Bare hands and claws: sparks fly from the fist, back towards the attacker.</summary>
public sealed class FistWeaponView : MeleeWeaponView
{
    protected override void OnAreaOfEffectWeaponHit(EventWeaponAreaOfEffectHit e)
    {
        var struck = Q.IsRunning && Q.FV.TryGet(e.HitInfo.Entity, out Transform3D victim) ? victim.Position : e.HitInfo.Point;
        RelevantVersion.ImpactEffect?.PlayAt(Muzzle.Position, Angles.Looking(OwnerNode.Position - struck.ToVector(), Vector3.UnitY));
    }
}

/// <summary>A weapon that fires lightning all over a cone, for as long as the trigger is held.</summary>
public sealed class TeslaCannonWeaponView : AreaOfEffectWeaponView
{
    /// <summary>The lightning, which is blue for both teams.</summary>
    public LightningCone LightningCone { get; } = new() { Enabled = false };

    protected override void BuildParts()
    {
        base.BuildParts();
        var config = (AreaOfEffectWeaponConfig)Config;
        LightningCone.Range = config.Range.ToFloat() - Muzzle.LocalPosition.Z;
        LightningCone.Angle = config.EmissionsAngle.ToFloat();
        LightningCone.FreeLength = (way, length) => FreeLength(way, length, config.ObstaclesLayerMask.Bits);
        Muzzle.Add(LightningCone);
        AOEAllyEffects = AOEEnemyEffects = new(null, ShotLooks.Zap);
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (LightningCone.Enabled && !KeepsFiring) LightningCone.Enabled = false;
    }

    protected override void OnStoppedUsing()
    {
        base.OnStoppedUsing();
        LightningCone.Enabled = false;
    }

    protected override void OnWeaponReloadingStarted(EventWeaponReloadingStarted e)
    {
        base.OnWeaponReloadingStarted(e);
        LightningCone.Enabled = false;
    }

    protected override void OnAreaOfEffectWeaponFired(EventWeaponAreaOfEffectFired e)
    {
        base.OnAreaOfEffectWeaponFired(e);
        LightningCone.Enabled = true;
    }
}
