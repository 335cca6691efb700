namespace Draskel.Client;

/// <summary>The base of brutes and juggernauts. They jump onto their target.</summary>
public abstract class GiantView(EnemyBody body) : EnemyView(body)
{
    // The clip of a jump: for how many seconds the giant crouches, and for how many it then flies.
    private const float CrouchSeconds = .5f, JumpSeconds = 1.5f;

    // How high the upper part of the HUD begins, as a share of the picture's height from its lower edge.
    private const float FootOfTopHUD = .8f;

    /// <summary>A giant nearer to the player than <c>NearDistance</c> widens the picture, until it is beyond <c>FarDistance</c>. With a single limit, the
    /// picture would change to and fro while the giant is close to that limit.</summary>
    private const float NearDistance = 10, FarDistance = 13;

    private readonly float _barHeight = body.HealthDisplayer.Node.LocalPosition.Y;

    private ImpactZoneDisplayer? _jumpAttackImpactDisplayerInstance;
    private Tween? _aiming;
    private float _crouch;
    private bool _isNear;

    protected override void OnViewUpdate(Game game)
    {
        base.OnViewUpdate(game);
        var player = CameraRig.Subject;
        WidenPicture(!IsDead && player.Alive() && Vector3.Distance(player.Position, Node.Position) < (_isNear ? FarDistance : NearDistance));
        KeepBarInPicture();
    }

    protected override void OnDisabled() => WidenPicture(false);

    /// <summary>Giants' clips are chosen by their speed in units a second, not by the share of their top speed.</summary>
    protected override void ShowMovement(Game game, Vector3 velocity)
    {
        Animator.Set("speed", velocity.Length());
        Animator.Set("moveLookAngle", ViewPieces.SignedAngle(Node.Forward, velocity));
    }

    protected float? AngleToTarget(Frame frame) =>
        ViewPieces.TargetOf(frame, Entity) is { } target ? ViewPieces.SignedAngle(Node.Forward, target.Position - Node.Position) : null;

    protected override void OnEnemyStartedAttackAnticipation(AttackType type)
    {
        base.OnEnemyStartedAttackAnticipation(type);
        if (type != AttackType.JumpAttack) return;

        var jump = AttackTiming.OfJump(Entity);
        _jumpAttackImpactDisplayerInstance?.Stop();
        var marker = _jumpAttackImpactDisplayerInstance = ImpactZoneDisplayer.At(Landing);
        _crouch = Math.Min(CrouchSeconds, jump.Seconds);
        Invoke(Crouch, jump.Seconds - _crouch);
        var target = ViewPieces.TargetOf(Q.FP, Entity);
        _aiming = marker.Node.Scale(2 * jump.Reach, jump.Seconds).Ease(Ease.Linear).OnUpdate(() =>
        {
            if (target.Alive()) marker.Node.Position = target.Position;
        });
    }

    protected override void OnEnemyStartedAttack(AttackType type)
    {
        if (type != AttackType.JumpAttack || _jumpAttackImpactDisplayerInstance is not { } marker) return;
        _aiming?.Kill(complete: true);
        marker.Node.Position = Landing;
        var flight = AttackTiming.OfJump(Entity).Duration;
        FitClip(JumpSeconds, flight);
        marker.Play(flight, Ease.Linear, destroyOnComplete: true);
    }

    /// <summary>Plays the next <c>inClip</c> seconds of an attack's clip within <c>seconds</c>, so that players see the blow in the moment in which it hurts.
    /// The rest of the clip has its usual speed.</summary>
    protected void FitClip(float inClip, float seconds)
    {
        CancelInvoke(EndKeepingTime);
        Animator.Set("attackSpeed", inClip / Math.Max(seconds, .01f));
        Invoke(EndKeepingTime, seconds);
    }

    protected override void CancelAttack()
    {
        CancelInvoke(Crouch);
        _jumpAttackImpactDisplayerInstance?.Stop();
    }

    protected override void OnKilled(EntityHandle killer) => KillAnimation();

    private Vector3 Landing =>
        Q.FP.TryGet(Entity, out Enemy enemy) ? enemy.CurrentAttackDestination.ToVector() + .5f * Node.Forward : Node.Position;

    private void WidenPicture(bool isNear)
    {
        _isNear = isNear;
        CameraManager.Instance?.MakeRoomFor(this, isNear);
    }

    /// <summary>Giants are so tall that their health bars could lie under the HUD or outside of the picture. The bar comes down as far as it must.</summary>
    private void KeepBarInPicture()
    {
        if (CameraRig.Game.OrNone() is not { } camera) return;
        var (feet, top) = (camera.ToViewport(Node.Position).Y, camera.ToViewport(Node.Position + _barHeight * Vector3.UnitY).Y);
        var isCovered = top > FootOfTopHUD && feet < 1;
        Body.HealthDisplayer.Node.LocalPosition = new(0, isCovered ? _barHeight * (FootOfTopHUD - feet) / (top - feet) : _barHeight, 0);
    }

    private void Crouch()
    {
        Animator.Trigger("jump");
        FitClip(CrouchSeconds, _crouch);
    }

    private void EndKeepingTime() => Animator.Set("attackSpeed", 1f);
}
