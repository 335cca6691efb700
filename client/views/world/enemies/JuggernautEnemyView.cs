namespace Draskel.Client;

/// <summary>A giant that fires patterns of shots. Each pattern is announced by a movement of its own, the sound of a horn, and a red ring.</summary>
public sealed class JuggernautEnemyView(EnemyBody body) : GiantView(body)
{
    /// <summary>Seconds. How far into the summoning clip the summoned enemies come, while the juggernaut's gun is still up.</summary>
    const float SummonsInClip = 1.4f;

    static readonly EffectLook gathering = new Emitter
    {
        Burst = 1, Rate = 4, Duration = .55f, Lifetime = .45f, Uneven = 0, Shape = ParticleShape.FlatRing, Size = 3.2f, EndSize = .9f,
        Color = 0xFF281E,
    };

    readonly BulletHellPatternConfig[] _patternConfigs = [.. GameAssets.All.All.OfType<BulletHellPatternConfig>()];
    readonly ParticleEffect warning = body.Root.Hang(new ParticleEffect { Look = gathering }, new(0, .12f, 0));
    float _smoothedAngleToTarget;

    /// <summary>Degrees a second.</summary>
    public float _rotationSmoothFactor { get; init; } = 180;

    protected override void ShowMovement(Game game, Vector3 velocity)
    {
        base.ShowMovement(game, velocity);
        if (AngleToTarget(game.Verified) is not { } angle) return;
        _smoothedAngleToTarget = ViewPieces.MoveTowards(_smoothedAngleToTarget, angle, _rotationSmoothFactor * Clock.Delta);
        _animator.Set("angleToTarget", _smoothedAngleToTarget);
    }

    protected override void OnEnemyStartedAttackAnticipation(AttackType type)
    {
        base.OnEnemyStartedAttackAnticipation(type);
        if (type != AttackType.SUMMON_ADDS) return;
        _animator.Trigger("summon");
        FitClip(SummonsInClip, AttackTiming.OfSummons(Entity).Seconds);
    }

    protected override void OnEnemyStartedAttack(AttackType type)
    {
        base.OnEnemyStartedAttack(type);
        if (Array.Find(_patternConfigs, config => config.attackType == type) is not { } pattern) return;
        _animator.Set("attackID", pattern.ID);
        _animator.Trigger("attack");
        warning.Play();
        PlayVoice();
    }

    /// <summary>Leaves the body on the ground for as long as its entity exists.</summary>
    protected override void KillAnimation()
    {
        Fall();
        _animator.Trigger("die");
        EntityView.Destroyed.Subscribe(this, Puff);
    }
}
