using Draskel.Engine.Audio;

namespace Draskel.Client;

/// What a raid sounds like. It hears the same events that the picture shows.
public sealed class RaidSounds : Component
{
    /// Others are a little quieter than one's own weapon.
    const float Others = .63f;

    static readonly Dictionary<string, string> enemyWeapons = new()
    {
        ["e_sniper"] = "sniper", ["e_pistol"] = "pistol", ["e_burst"] = "burst_rifle", ["e_shotgun"] = "shotgun", ["e_grenade"] = "launcher",
        ["e_missile"] = "launcher", ["e_drone"] = "laser", ["drone_gun"] = "laser", ["turret_gun"] = "turret", ["e_claw"] = "machete",
        ["e_claw_medium"] = "machete", ["e_claw_hard"] = "machete", ["e_claw_big"] = "machete",
    };

    protected override void OnCreated()
    {
        SimulationEvents.Subscribe<EventWeaponAction>(this, fired => PlayWeapon(fired.Source, fired.Weapon, "shot"));
        SimulationEvents.Subscribe<EventWeaponReloadingStarted>(this, reloading => PlayWeapon(reloading.Source, reloading.Weapon, "reload"));
        SimulationEvents.Subscribe<EventDamaged>(this, PlayHit);
        SimulationEvents.Subscribe<EventDamageAreaSpawned>(this, PlayBlast);
        SimulationEvents.Subscribe<EventDashStarted>(this, dash => Play("dash", dash.Source));
        SimulationEvents.Subscribe<EventEnemyStartedAttackAnticipation>(this, attack => Play("enemy.windup", attack.Entity));
        SimulationEvents.Subscribe<EventEnemyKilled>(this, killed => Play("impact.armour", killed.Entity));
        SimulationEvents.Subscribe<EventMineStartedExploding>(this, mine => Play("mine.beep", mine.Source));
        SimulationEvents.Subscribe<EventBarrelStartedExploding>(this, barrel => Play("barrel.fuse", barrel.Source));
        SimulationEvents.Subscribe<EventContainerOpened>(this, opened => Play("crate", opened.container));
        SimulationEvents.Subscribe<EventLastStandStarted>(this, down => PlayOwn("player.down", down.Source));
        SimulationEvents.Subscribe<EventRecoveredFromLastStand>(this, up => PlayOwn("player.revive", up.Source));
        SimulationEvents.Subscribe<EventKilled>(this, killed => PlayOwn("player.death", killed.character));
    }

    static void PlayWeapon(EntityHandle source, in Weapon fired, string action)
    {
        if (!Q.FP.TryGet(source, out Transform3D place)) return;
        var weapon = fired.Config.Find(Q.FP)?.ID ?? "pistol";
        var id = $"{enemyWeapons.GetValueOrDefault(weapon, weapon)}.{action}";
        if (!SoundCatalogue.All.ContainsKey(id)) return;
        if (Q.IsMe(source)) Sounds.Play(id);
        else Sounds.Play(id, place.Position.ToVector(), Others);
    }

    static void PlayHit(EventDamaged damaged)
    {
        var hit = damaged.damageInfo;
        Play(damaged.isArmorHit ? "impact.armour" : "impact.flesh", hit.Target);
    }

    static void PlayBlast(EventDamageAreaSpawned spawned)
    {
        const float near = 14;
        if (!Q.FP.TryGet(spawned.DamageAreaEntity, out DamageArea area) || !Q.FP.TryGet(spawned.DamageAreaEntity, out Transform3D place)) return;
        if (area.Duration > Fixed.Half || area.Radius < 1) return;
        var at = place.Position.ToVector();
        Sounds.Play(EntityViews.Find(Q.Me) is { } me && Vector3.Distance(at, me.Node.Position) < near ? "explosion.near" : "explosion.far", at);
    }

    static void Play(string id, EntityHandle where)
    {
        if (EntityViews.Find(where) is { } view) Sounds.Play(id, view.Node.Position);
    }

    static void PlayOwn(string id, EntityHandle whose)
    {
        if (Q.IsMe(whose)) Sounds.Play(id);
    }
}
