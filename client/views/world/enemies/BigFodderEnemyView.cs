namespace Draskel.Client;

/// <summary>An enemy that reaches out with both arms when a hit makes it run.</summary>
public sealed class BigFodderEnemyView(EnemyBody body) : EnemyView(body)
{
    static readonly Vector3 reach = new(.5f, 1.9f, 1.6f);

    float rage, weight;

    protected override void OnStarted()
    {
        base.OnStarted();
        _ikController.GetIKSetting(IKGoal.RightHand)!.SetTargetPosition(reach, isLocal: true);
        _ikController.GetIKSetting(IKGoal.LeftHand)!.SetTargetPosition(reach with { X = -reach.X }, isLocal: true);
        _ikController.LookAtIkSetting.SetTargetPosition(new(0, 4, 6), isLocal: true);
        Hear<EventSpeedModifierStarted>(static e => e.SpeedModifierInfo.Target, started => Rage(started.SpeedModifierInfo.Source, 1));
        Hear<EventSpeedModifierEnded>(static e => e.SpeedModifierInfo.Target, ended => Rage(ended.SpeedModifierInfo.Source, 0));
    }

    /// <summary>The enemy stretches out its arms while it is enraged, but not during an attack: the attack's animation moves them, so that players see the blow
    /// coming.</summary>
    protected override void OnViewUpdate(Game game)
    {
        base.OnViewUpdate(game);
        var strikes = _animator.StateOf(_attackAnimationLayer) == "Attack";
        weight = ViewPieces.MoveTowards(weight, strikes ? 0 : rage, WeightSpeed * Clock.Delta);
        _ikController.LookAtIkSetting.SetWeight(weight, weight);
        _ikController.GetIKSetting(IKGoal.LeftHand)!.SetWeight(weight, weight);
        _ikController.GetIKSetting(IKGoal.RightHand)!.SetWeight(weight, weight);
    }

    void Rage(EntityHandle source, float to)
    {
        if (source == Entity) Tweens.To(this, () => rage, value => rage = value, to, .5f).Ease(Ease.OutExpo);
    }
}
