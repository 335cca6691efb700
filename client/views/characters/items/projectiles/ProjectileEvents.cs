namespace Draskel.Client;

/// Hands each event of a projectile to its view.
public sealed class ProjectileEvents : Component
{
    protected override void OnCreated()
    {
        SimulationEvents.Subscribe<EventProjectileSpawned>(this, e => ViewOf(e.ProjectileEntity)?.OnProjectileSpawned(e.Source));
        SimulationEvents.Subscribe<EventProjectileHit>(this, ShowHit);
        SimulationEvents.Subscribe<EventProjectileDestroyed>(this, e => ViewOf(e.ProjectileEntity)?.OnProjectileDestroyed());
    }

    /// A bullet at close range comes and goes between two frames and never gets a view. Its hit is seen all the same.
    static void ShowHit(EventProjectileHit hit)
    {
        if (ViewOf(hit.ProjectileEntity) is { } view) view.OnProjectileHit(hit);
        else ProjectileView.ShowHit(hit, EffectLooks.Hit, ProjectileLooks.WallSounds, -EntityViews.Find(hit.Emitter)?.Node.Forward ?? default);
    }

    static ProjectileView? ViewOf(EntityHandle entity) => EntityViews.Find(entity)?.Node.Get<ProjectileView>();
}
