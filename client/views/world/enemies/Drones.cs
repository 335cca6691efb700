namespace Draskel.Client;

/// <summary>A drone that aims while it flies, and bursts when it dies.</summary>
public sealed class ArmedDroneEnemyView(EnemyBody body) : LaserEnemyView(body)
{
    protected override void SetLaserActive(bool active) => (WeaponView as EnemyPistolWeaponView)?.SetLaserActive(active);

    protected override void OnViewUpdate(Game game)
    {
        base.OnViewUpdate(game);
        FollowAttack(game.Predicted);
    }

    protected override void KillAnimation()
    {
        Fall();
        MachineExplosion.Show(Animator.Node);
        Animator.Node.Active = false;
        Invoke(Node.Destroy, 2);
    }
}

/// <summary>A drone that dives at its target and bursts there. On the way it flashes ever faster.</summary>
public sealed class SwarmDroneEnemyView(EnemyBody body) : EnemyView(body)
{
    private Node? _fuse;

    protected override void OnViewUpdate(Game game)
    {
        base.OnViewUpdate(game);
        if (IsAttacking(game.Predicted) == (_fuse != null)) return;
        if (_fuse == null)
        {
            _fuse = Node.Hang(new FlickererAccelerator { Flickerer = Body.Flickerer }).Node;
            return;
        }

        _fuse.Destroy();
        _fuse = null;
        Body.Flickerer.HardReset();
    }

    protected override void KillAnimation()
    {
        MachineExplosion.Show(Animator.Node);
        Node.Destroy();
    }

    /// <summary>Counts the kill first, because <c>KillAnimation</c> removes this view.</summary>
    protected override void OnKilled(EntityHandle killer)
    {
        Credit(killer);
        KillAnimation();
    }
}

/// <summary>Shows how a drone or a turret explodes when it is destroyed. This explosion hurts nobody.</summary>
internal static class MachineExplosion
{
    private static readonly Clip[] Sounds = [new("impact.metal")];

    public static void Show(Node machine)
    {
        EffectLooks.Explosion.PlayAt(machine.Position - .3f * Vector3.UnitY, size: .4f * machine.Scale.X);
        EffectLooks.ArmorDamage.PlayAt(machine.Position);
        Sounds.PlayAt(machine.Position);
    }
}
