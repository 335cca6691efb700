namespace Draskel.Client;

/// <summary>An enemy that reaches out with both arms when a hit makes it run.</summary>
public sealed class BigFodderEnemyView(EnemyBody body) : EnemyView(body)
{
    private static readonly Vector3 Reach = new(.5f, 1.9f, 1.6f);

    private float _rage, _weight;

    protected override void OnStarted()
    {
        base.OnStarted();
        IKController.GetIKSetting(IKGoal.RightHand)!.SetTargetPosition(Reach, isLocal: true);
        IKController.GetIKSetting(IKGoal.LeftHand)!.SetTargetPosition(Reach with { X = -Reach.X }, isLocal: true);
        IKController.LookAt.SetTargetPosition(new(0, 4, 6), isLocal: true);
        Hear<EventSpeedModifierStarted>(static e => e.SpeedModifierInfo.Target, started => Rage(started.SpeedModifierInfo.Source, 1));
        Hear<EventSpeedModifierEnded>(static e => e.SpeedModifierInfo.Target, ended => Rage(ended.SpeedModifierInfo.Source, 0));
    }

    /// <summary>The enemy stretches out its arms while it is enraged, but not during an attack: the attack's animation moves them, so that players see the blow
    /// coming.</summary>
    protected override void OnViewUpdate(Game game)
    {
        base.OnViewUpdate(game);
        var strikes = Animator.StateOf(AttackAnimationLayer) == "Attack";
        _weight = ViewPieces.MoveTowards(_weight, strikes ? 0 : _rage, WeightSpeed * Clock.Delta);
        IKController.LookAt.SetWeight(_weight, _weight);
        IKController.GetIKSetting(IKGoal.LeftHand)!.SetWeight(_weight, _weight);
        IKController.GetIKSetting(IKGoal.RightHand)!.SetWeight(_weight, _weight);
    }

    private void Rage(EntityHandle source, float to)
    {
        if (source == Entity) Tweens.To(this, () => _rage, value => _rage = value, to, .5f).Ease(Ease.OutExpo);
    }
}
