/*
 * Drops an enemy into the raid and takes it out again when it is killed. On arrival, one tween
 * sequence lowers the figure onto a growing shadow, while the health bar and cast shadows stay
 * hidden. On death, DieIfTrue waits for the verified frame, then OnKilled plays the death
 * animation and credits the killer. Fall sets the animator's isDead flag, which IsDead reads, so a
 * second confirmed event does nothing.
 */
using Draskel.Engine.Drawing;

namespace Draskel.Client;

// How an enemy drops into the raid, and how it leaves it.
public partial class EnemyView
{
    protected const float SecondsOnTheGround = 4;
    const float FallsFrom = 15, FallSeconds = .9f;

    static readonly Material _deadMaterial = ViewPieces.Painted(new(156, 146, 156));
    static readonly Color shade = new(60, 14, 24, 120);

    public static Notice<EnemyView> OnEnemyKilledByLocalPlayer { get; } = new();

    /// By a barrel that the local player has set off.
    public static Notice<EnemyView> OnEnemyKilledByLocalPlayerBarrel { get; } = new();

    public bool IsDead => _animator.GetBool("isDead");

    MaterialController _materialController => body.Flickerer._materialController;

    protected virtual void OnKilled(EntityHandle killer)
    {
        KillAnimation();
        Credit(killer);
    }

    protected void Credit(EntityHandle killer)
    {
        // An enemy killed by a barrel has the barrel as its killer, so the player behind it is
        // looked up in the barrel's own Killer.
        if (Q.IsMe(killer)) CountKill();
        if (Q.FP.TryGet(killer, out ExplosiveBarrel barrel) && Q.IsMe(barrel.Killer)) OnEnemyKilledByLocalPlayerBarrel.Raise(this);
    }

    protected virtual void KillAnimation()
    {
        _animator.Set("rnd", Engine.ClientRandom.Next(0, 4));
        Fall();
        Invoke(Vanish, SecondsOnTheGround);
    }

    /// The look of the dead.
    protected void Fall()
    {
        body.Flickerer.HardReset();
        body.Statuses.Clear();
        // Switches the IK controller back on, because isDead is not set yet. It must therefore run
        // before IK is switched off below.
        OnRecoveredFromStun();
        CancelAttack();
        (_ikController.Enabled, _animator.Enabled) = (false, true);
        // Needs a running animator, which a sleeping enemy does not have until it is enabled
        // above.
        _animator.Set("isDead", true);
        _weaponView?.Node.Active = false;
        foreach (var renderer in _materialController.GetRenderers()) _materialController.SetSharedMaterials(renderer, [_deadMaterial]);
        body.Flickerer.SetNewMatFlicker();
    }

    protected void Puff() => ParticlePoolingManager.Instance?.SpawnPuffEffect(Node.Position, Node.Rotation).Play();

    protected void Vanish()
    {
        Puff();
        Node.Destroy();
    }

    /// A view that has died never comes back: after a wrong guess its enemy would fight on unseen.
    void DieIfTrue(EventKilled killed)
    {
        var killer = killed.killer;
        new OwnEvents(this, EntityView).WhenVerified(killed, verified =>
        {
            // An enemy that has left the verified frame, or has no Health there, counts as dead
            // too.
            if (!IsDead && (!verified.TryGet(Entity, out Health health) || health.IsDead)) OnKilled(killer);
        });
    }

    void CountKill()
    {
        if (LevelManager.Instance is not { } levels) return;
        OnEnemyKilledByLocalPlayer.Raise(this);
        GameManager.Instance!.numberOfEnnemiesKilled++;
        Tracking.AddUserProperty("INGAME_kills_current", 1);
        // The kill is already counted here. An enemy that is gone from the predicted frame, or has
        // no config, only yields no XP.
        if (!Q.FP.TryGet(Entity, out Enemy enemy) || enemy.Config.Find(Q.FP) is not { } config) return;
        levels.AddXpBonus("KillEnemy", XPType.Kills, config.xp, playFeedback: true);
    }

    /// A shadow grows where it will land, long before it is in the picture.
    void OnPatternSpawned()
    {
        var shadow = Node.Hang(new GroundMark { Color = Color.Blank }, size: .1f);
        ShowStanding(false);
        // InExpo starts slowly: after 0.3 of the 0.9 seconds, the figure has sunk only about 0.15
        // of its 15 units, while the shadow is already growing.
        Tweens.Sequence()
            .Insert(0, _animator.Node.LocalMove(Vector3.Zero, FallSeconds).From(new Vector3(0, FallsFrom, 0)).Ease(Ease.InExpo)
                .OnComplete(Puff))
            .Insert(0, shadow.Node.Scale(.75f, FallSeconds))
            .Insert(0, Darken(0, 1, .7f))
            .Insert(FallSeconds, Darken(1, 0, .2f))
            .Callback(.3f, () => { if (this.Alive() && !IsDead) _animator.Play("Land"); })
            .OnKill(() =>
            {
                // Tied to the end of the sequence by kill, so that a fall cut short also removes
                // the mark and brings the bar back.
                shadow.Node.Destroy();
                ShowStanding(true);
            });

        Tween Darken(float from, float to, float seconds) =>
            Tweens.To(shadow, () => from, alpha => shadow.Color = shade.Fade(alpha), to, seconds);
    }

    /// The bar of the dead hides by itself.
    void ShowStanding(bool stands)
    {
        body.HealthDisplayer.Node.Active = stands;
        foreach (var renderer in _materialController.GetRenderers()) renderer.CastShadows = stands;
    }
}
