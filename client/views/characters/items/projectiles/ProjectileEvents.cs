namespace Draskel.Client;

/// <summary>Hands each event of a projectile to its view.</summary>
public sealed class ProjectileEvents : Component
{
    protected override void OnCreated()
    {
        SimulationEvents.Subscribe<EventProjectileSpawned>(this, e => ViewOf(e.ProjectileEntity)?.OnProjectileSpawned(e.Source));

        // Predicted hits are only shown for the local player's shots. All other hits are shown when they are confirmed, since predictions about other players
        // often turn out wrong.
        SimulationEvents.Subscribe<EventProjectileHit>(this, static hit =>
        {
            if (Q.IsMe(hit.Emitter)) ShowHit(hit);
        });
        SimulationEvents.SubscribeTrue<EventProjectileHit>(this, static hit =>
        {
            if (!Q.IsMe(hit.Emitter)) ShowHit(hit);
        });
        SimulationEvents.Subscribe<EventProjectileDestroyed>(this, e => ViewOf(e.ProjectileEntity)?.OnProjectileDestroyed());
    }

    private static void ShowHit(EventProjectileHit hit)
    {
        if (ViewOf(hit.ProjectileEntity) is { } view) view.OnProjectileHit(hit);
        else ShowHitWithoutView(hit);
    }

    /// <summary>Shows the hit of a shot that has no view. At close range, a bullet may be fired and hit between two drawn frames. When a hit is shown only
    /// after it is confirmed, the shot's view may be gone already.</summary>
    private static void ShowHitWithoutView(EventProjectileHit hit)
    {
        var back = -EntityViews.Find(hit.Emitter)?.Node.Forward ?? default;
        EffectLooks.Hit.PlayAt(hit.HitPoint.ToVector(), Angles.Looking(back, Vector3.UnitY));
        ProjectileView.PlayHit(hit, ProjectileLooks.WallSounds);
    }

    private static ProjectileView? ViewOf(EntityHandle entity) => EntityViews.Find(entity)?.Node.Get<ProjectileView>();
}
