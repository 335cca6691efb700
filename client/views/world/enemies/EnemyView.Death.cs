namespace Draskel.Client;

// Shows how an enemy dies, and raises the notices about it.
public partial class EnemyView
{
    /// <summary>How long most dead enemies lie on the ground.</summary>
    protected const float SecondsOnTheGround = 4;

    private static readonly Material DeadMaterial = ViewPieces.Painted(new(156, 146, 156));

    public static Notice<EnemyView> OnEnemyKilledByLocalPlayer { get; } = new();

    /// <summary>The enemy was killed by a barrel that the local player had set off.</summary>
    public static Notice<EnemyView> OnEnemyKilledByLocalPlayerBarrel { get; } = new();

    public bool IsDead => Animator.GetBool("isDead");

    private MaterialController MaterialController => body.Flickerer.MaterialController;

    protected virtual void OnKilled(EntityHandle killer)
    {
        KillAnimation();
        Credit(killer);
    }

    protected void Credit(EntityHandle killer)
    {
        if (Q.IsMe(killer)) CountKill();
        if (Q.FP.TryGet(killer, out ExplosiveBarrel barrel) && Q.IsMe(barrel.Killer)) OnEnemyKilledByLocalPlayerBarrel.Raise(this);
    }

    protected virtual void KillAnimation()
    {
        Animator.Set("rnd", Engine.ClientRandom.Next(0, 4));
        Fall();
        Invoke(Vanish, SecondsOnTheGround);
    }

    /// <summary>Makes the enemy look dead. Its figure turns grey, and its weapon, its effects and the marks of its attack vanish.</summary>
    protected void Fall()
    {
        body.Flickerer.HardReset();
        body.Statuses.Clear();
        OnRecoveredFromStun();
        CancelAttack();
        IKController.Enabled = false;
        Animator.Enabled = true;
        Animator.Set("isDead", true);
        WeaponView?.Node.Active = false;
        foreach (var renderer in MaterialController.GetRenderers()) MaterialController.SetSharedMaterials(renderer, [DeadMaterial]);
        body.Flickerer.SetNewMatFlicker();
    }

    protected void Puff() => ParticlePoolingManager.Instance?.SpawnPuffEffect(Node.Position, Node.Rotation).Play();

    protected void Vanish()
    {
        Puff();
        Node.Destroy();
    }

    /// <summary>Only called when the death is confirmed. The view never comes back, so after a wrong prediction the enemy would fight on without being
    /// seen.</summary>
    private void Die(EventKilled killed)
    {
        if (!IsDead) OnKilled(killed.Killer);
    }

    /// <summary>Removes the view of an enemy that died before the player came. If the enemy has died in this very frame, <c>Die</c> has already started its
    /// death animation, and the view stays.</summary>
    private void RemoveIfDead()
    {
        if (!IsDead) Node.Destroy();
    }

    private void CountKill()
    {
        OnEnemyKilledByLocalPlayer.Raise(this);
        GameManager.Instance!.NumberOfEnemiesKilled++;
        Tracking.AddUserProperty("INGAME_kills_current", 1);
    }
}
