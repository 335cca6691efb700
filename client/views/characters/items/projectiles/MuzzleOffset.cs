namespace Draskel.Client;

/// <summary>Lets a shot come out of the weapon's muzzle. The simulation starts shots further back, so for a moment the shot is shown beside its true
/// path.</summary>
public sealed class MuzzleOffset : Component
{
    private const float Seconds = .35f;

    /// <summary>If a new view's shot is farther from the muzzle, it has been flying for a while, and is shown on its true path at once.</summary>
    private const float MaxDistance = 3;

    private Vector3 _aside;
    private float _age;

    protected override void OnEnabled()
    {
        _aside = default;
        _age = 0;
        if (!Q.IsRunning || Node.InParents<EntityView>() is not { } shot || !Q.FP.TryGet(shot.Entity, out Projectile projectile)) return;
        if (EntityViews.Find(projectile.Emitter)?.Node.InChildren<WeaponView>() is not { Muzzle.Position: var muzzle }) return;
        if (Vector3.Distance(muzzle, shot.Node.Position) < MaxDistance) _aside = muzzle - shot.Node.Position;
        Follow();
    }

    protected override void OnFrame()
    {
        if (_age >= Seconds) return;
        _age += RaidPause.Delta;
        Follow();
    }

    private void Follow() => Node.Position = Node.Parent!.Position + _aside * MathF.Max(0, 1 - _age / Seconds);
}
