namespace Draskel.Client;

/// <summary>An enemy whose weapon has a laser, which is on while it attacks a target.</summary>
public abstract class LaserEnemyView(EnemyBody body) : EnemyView(body)
{
    protected abstract void SetLaserActive(bool active);

    protected override void OnStarted()
    {
        base.OnStarted();
        Hear<EventTargetChanged>(static e => e.Source, changed =>
        {
            if (changed.NewTarget.IsNone) SetLaserActive(false);
            else FollowAttack(Q.FP);
        });
    }

    /// <summary>Switches the laser on while the enemy attacks, and off otherwise. A sleeping enemy has no state machine, so its laser stays as it is.</summary>
    protected void FollowAttack(Frame frame)
    {
        if (frame.Has<HFSMAgent>(Entity)) SetLaserActive(IsAttacking(frame));
    }
}

/// <summary>An enemy that aims only while it stands still.</summary>
public abstract class StandingGunnerView(EnemyBody body) : LaserEnemyView(body)
{
    private Vector3 _previousPosition;

    public bool IsInMotion { get; private set; }

    protected override void OnViewUpdate(Game game)
    {
        base.OnViewUpdate(game);
        var wasInMotion = IsInMotion;
        IsInMotion = Vector3.DistanceSquared(Node.Position, _previousPosition) >= 1e-10f;
        _previousPosition = Node.Position;
        if (!IsInMotion) FollowAttack(game.Predicted);
        else if (!wasInMotion) SetLaserActive(false);
    }
}

public sealed class PistolEnemyView(EnemyBody body) : StandingGunnerView(body)
{
    protected override void SetLaserActive(bool active) => (WeaponView as EnemyPistolWeaponView)?.SetLaserActive(active);
}

public sealed class SniperEnemyView(EnemyBody body) : StandingGunnerView(body)
{
    protected override void SetLaserActive(bool active) => (WeaponView as EnemySniperWeaponView)?.SetLaserActive(active);
}
