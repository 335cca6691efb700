namespace Draskel.Client;

/// <summary>A giant that announces its slam with a ring around itself, and its charge with a lane on the ground.</summary>
public sealed class BruteEnemyView(EnemyBody body) : GiantView(body)
{
    /// <summary>Seconds. How far into its clip the slam hits the ground.</summary>
    private const float SlamInClip = 1.66f;

    /// <summary>The ground on which a charge hurts: as far as the brute runs, and a little farther, since it hurts what is ahead of it.</summary>
    private const float LaneLength = 12.7f, LaneWidth = 1.8f;

    private const float GrowSeconds = .25f;

    private static readonly Vector3 Folded = Vector3.UnitY;

    private readonly Node _chargeAttackPreviewEffect = Lane(body.Root);
    private readonly ParticleEffect _chargeAttackEffect = body.Root.AddEffect(EffectLooks.Dash, loops: true);
    private ImpactZoneDisplayer? _slamAttackImpactDisplayerInstance;

    /// <summary>Where the charge began. Null: the brute isn't charging.</summary>
    private Vector3? _start;

    protected override void ShowMovement(Game game, Vector3 velocity)
    {
        base.ShowMovement(game, velocity);
        if (AngleToTarget(game.Verified) is { } angle) Animator.Set("moveLookAngle", angle);

        // Shortens the marked lane while the brute charges along it, so that the lane's end stays in its place.
        if (_start is { } from)
            _chargeAttackPreviewEffect.LocalScale = new(1, 1, MathF.Max(.05f, 1 - Vector3.Distance(from, Node.Position) / LaneLength));
    }

    protected override void OnEnemyStartedAttackAnticipation(AttackType type)
    {
        base.OnEnemyStartedAttackAnticipation(type);
        if (type == AttackType.SlamAttack) AnnounceSlam();
        if (type != AttackType.ChargeAttack) return;
        Animator.Set("isCharging", true);
        Tweens.Kill(_chargeAttackPreviewEffect);
        _chargeAttackPreviewEffect.Active = true;
        _chargeAttackPreviewEffect.Scale(1, GrowSeconds).From(Folded).Ease(Ease.OutBack);
    }

    protected override void OnEnemyStartedAttack(AttackType type)
    {
        base.OnEnemyStartedAttack(type);
        if (type != AttackType.ChargeAttack) return;
        Tweens.Kill(_chargeAttackPreviewEffect);
        _start = Node.Position;
        _chargeAttackEffect.Node.Scale(2.6f, 1).From(Vector3.One);
        _chargeAttackEffect.Play();
    }

    protected override void OnEnemyStartedAttackRemission(AttackType type)
    {
        if (type != AttackType.ChargeAttack) return;
        Animator.Set("isCharging", false);
        _chargeAttackEffect.Stop();
        _start = null;
        _chargeAttackPreviewEffect.Scale(Folded, GrowSeconds).Ease(Ease.InBack).OnComplete(() => _chargeAttackPreviewEffect.Active = false);
    }

    protected override void CancelAttack()
    {
        base.CancelAttack();
        _slamAttackImpactDisplayerInstance?.Stop();
        Animator.Set("isCharging", false);
        _start = null;
        _chargeAttackPreviewEffect.Active = false;
        _chargeAttackEffect.Stop();
    }

    protected override void KillAnimation()
    {
        Fall();
        Animator.Trigger("die");
        Invoke(Vanish, SecondsOnTheGround);
    }

    /// <summary>Builds the mark for a charge: a red lane on the ground, with arrows.</summary>
    private static Node Lane(Node root)
    {
        var lane = new Node("Lane") { Active = false };
        Stripe(new(0, 0, LaneLength / 2), 0, LaneWidth, LaneLength, 70);
        for (var side = -1; side <= 1; side += 2)
        {
            Stripe(new(side * LaneWidth / 2, 0, LaneLength / 2), 0, .09f, LaneLength, 235);
            for (var ahead = 2f; ahead < LaneLength; ahead += 2) Stripe(new(side * .3f, 0, ahead), side * -50, .16f, .86f, 235);
        }
        root.Add(lane);
        return lane;

        void Stripe(Vector3 at, float yaw, float width, float length, byte alpha)
        {
            var mark = lane.Hang(new GroundMark { Shape = MarkShape.Square, Color = ImpactZoneDisplayer.Danger with { A = alpha } }, at);
            mark.Node.LocalEuler = new(0, yaw, 0);
            mark.Node.LocalScale = new(width / 2, 1, length / 2);
        }
    }

    private void AnnounceSlam()
    {
        var slam = AttackTiming.OfSlam(Entity);
        Animator.Trigger("groundSmash");
        FitClip(SlamInClip, slam.Seconds);
        _slamAttackImpactDisplayerInstance?.Stop();
        var marker = _slamAttackImpactDisplayerInstance = ImpactZoneDisplayer.At(Node.Position, parent: Node);
        marker.Node.Scale(2 * slam.Reach, GrowSeconds).Ease(Ease.OutBack);
        marker.Play(slam.Seconds, Ease.OutSine, destroyOnComplete: true);
    }
}
