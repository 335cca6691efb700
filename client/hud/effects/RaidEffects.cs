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
    }

    static IFighterView? Fighter(EntityHandle entity) => EntityViews.Find(entity)?.Node.Get<IFighterView>();

    void ShowDamage(EventDamaged damaged)
    {
        var damage = damaged.damageInfo;
        if (EntityViews.Find(damage.Target) is not { } view) return;
        view.Node.Get<IFighterView>()?.OnHit();
    }
}
