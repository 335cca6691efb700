namespace Draskel.Client;

/// <summary>A giant that fires patterns of shots. Each pattern is announced by a movement of its own, the sound of a horn, and a red ring.</summary>
public sealed class JuggernautEnemyView(EnemyBody body) : GiantView(body)
{
    /// <summary>Seconds. How far into the summoning clip the summoned enemies come, while the juggernaut's gun is still up.</summary>
    private const float SummonsInClip = 1.4f;

    private static readonly EffectLook Gathering = new Emitter
    {
        Burst = 1, Rate = 4, Duration = .55f, Lifetime = .45f, Uneven = 0, Shape = ParticleShape.FlatRing, Size = 3.2f, EndSize = .9f,
        Color = 0xFF281E,
    };

    private readonly BulletHellPatternConfig[] _patternConfigs = [.. GameAssets.All.All.OfType<BulletHellPatternConfig>()];
    private readonly ParticleEffect _warning = body.Root.Hang(new ParticleEffect { Look = Gathering }, new(0, .12f, 0));
    private float _smoothedAngleToTarget;

    /// <summary>Degrees a second.</summary>
    public float RotationSmoothFactor { get; init; } = 180;

    protected override void ShowMovement(Game game, Vector3 velocity)
    {
        base.ShowMovement(game, velocity);
        if (AngleToTarget(game.Verified) is not { } angle) return;
        _smoothedAngleToTarget = ViewPieces.MoveTowards(_smoothedAngleToTarget, angle, RotationSmoothFactor * Clock.Delta);
        Animator.Set("angleToTarget", _smoothedAngleToTarget);
    }

    protected override void OnEnemyStartedAttackAnticipation(AttackType type)
    {
        base.OnEnemyStartedAttackAnticipation(type);
        if (type != AttackType.SummonAdds) return;
        Animator.Trigger("summon");
        FitClip(SummonsInClip, AttackTiming.OfSummons(Entity).Seconds);
    }

    protected override void OnEnemyStartedAttack(AttackType type)
    {
        base.OnEnemyStartedAttack(type);
        if (Array.Find(_patternConfigs, config => config.AttackType == type) is not { } pattern) return;
        Animator.Set("attackID", pattern.Number);
        Animator.Trigger("attack");
        _warning.Play();
        PlayVoice();
    }

    /// <summary>Leaves the body on the ground for as long as its entity exists.</summary>
    protected override void KillAnimation()
    {
        Fall();
        Animator.Trigger("die");
        EntityView.Destroyed.Subscribe(this, Puff);
    }
}
