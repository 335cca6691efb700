namespace Draskel.Client;

/// <summary>Lets a shot come out of the weapon's muzzle. The simulation starts shots further back, so for a moment the shot is shown beside its true
/// path.</summary>
public sealed class MuzzleOffset : Component
{
    const float Seconds = .35f;

    /// <summary>If a new view's shot is farther from the muzzle, it has been flying for a while, and is shown on its true path at once.</summary>
    const float MaxDistance = 3;

    Vector3 aside;
    float age;

    protected override void OnEnabled()
    {
        aside = default;
        age = 0;
        if (!Q.IsRunning || Node.InParents<EntityView>() is not { } shot || !Q.FP.TryGet(shot.Entity, out Projectile projectile)) return;
        if (EntityViews.Find(projectile.Emitter)?.Node.InChildren<WeaponView>() is not { Muzzle.Position: var muzzle }) return;
        if (Vector3.Distance(muzzle, shot.Node.Position) < MaxDistance) aside = muzzle - shot.Node.Position;
        Follow();
    }

    protected override void OnFrame()
    {
        if (age >= Seconds) return;
        age += RaidPause.Delta;
        Follow();
    }

    void Follow() => Node.Position = Node.Parent!.Position + aside * MathF.Max(0, 1 - age / Seconds);
}
