namespace Draskel.Client;

/// Answers what happens in the raid with light, numbers and shakes. It hears each event once, and finds whom it is about.
public sealed class RaidEffects : Manager<RaidEffects>
{
    protected override void OnCreated()
    {
        base.OnCreated();
        SimulationEvents.Subscribe<EventDamaged>(this, ShowDamage);
        SimulationEvents.Subscribe<EventWeaponAction>(this, fired => Fighter(fired.Source)?.OnFired());
        SimulationEvents.Subscribe<EventWeaponReloadingStarted>(this, reload => Fighter(reload.Source)?.OnReloading());
        SimulationEvents.Subscribe<EventWeaponHitScanFired>(this, ShowRay);
        SimulationEvents.Subscribe<EventDamageAreaSpawned>(this, ShowBlast);
        SimulationEvents.Subscribe<EventEnemyKilled>(this, killed => ShowAt(EffectLooks.Puff, killed.Entity));
        SimulationEvents.Subscribe<EventOnPatternSpawned>(this, spawned => ShowAt(EffectLooks.Landing, spawned.enemy));
    }

    /// An effect that ends by itself.
    public void Show(EffectLook look, Vector3 at, float size = 1) => Scenes.Add(new Node("Effect")
    {
        LocalPosition = at, LocalScale = new(size),
        Components = { new ParticleEffect { Look = look, PlayWhenEnabled = true, WhenFinished = WhenDone.Destroy } },
    });

    static IFighterView? Fighter(EntityHandle entity) => EntityViews.Find(entity)?.Node.Get<IFighterView>();

    void ShowAt(EffectLook look, EntityHandle entity)
    {
        if (EntityViews.Find(entity) is { } view) Show(look, view.Node.Position);
    }

    void ShowDamage(EventDamaged damaged)
    {
        var damage = damaged.damageInfo;
        if (EntityViews.Find(damage.Target) is not { } view) return;
        view.Node.Get<IFighterView>()?.OnHit();
        var isMe = Q.IsMe(damage.Target);
        if (isMe) CameraManager.Instance?.Shake(new(0, -.12f, 0));
    }

    void ShowRay(EventWeaponHitScanFired fired)
    {
        var (from, to) = (fired.origin.ToVector(), fired.hit.Point.ToVector());
        var line = new Line { Style = LineStyle.Shot, Points = { from, to }, End = new(255, 236, 180), Width = .3f };
        var node = new Node("Ray") { line };
        Scenes.Add(node);
        line.Invoke(node.Destroy, .06f);
        Show(EffectLooks.Hit, to);
    }

    void ShowBlast(EventDamageAreaSpawned spawned)
    {
        if (!Q.FP.TryGet(spawned.DamageAreaEntity, out DamageArea area) || !Q.FP.TryGet(spawned.DamageAreaEntity, out Transform3D place)) return;

        // The claws of enemies and the like have no picture of their own.
        var radius = area.Radius.ToFloat();
        if (area.Duration.ToFloat() > .5f || radius < 1) return;
        Show(EffectLooks.Explosion, place.Position.ToVector(), radius / 2.6f);
        if (EntityViews.Find(Q.Me) is { } me) CameraManager.Instance?.Shake(new(0, -.5f / (1 + Vector3.Distance(me.Node.Position, place.Position.ToVector())), 0));
    }
}
