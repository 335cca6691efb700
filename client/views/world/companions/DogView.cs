namespace Draskel.Client;

/// <summary>A player's dog: it looks where it runs, sits down when nothing happens, and crouches before it leaps.</summary>
public sealed class DogView : CompanionView
{
    private const float SecondsBeforeSitting = 3, HeadSpeed = 5;

    /// <summary>The dogs of the local player's team and of opponents. They differ only in their colours.</summary>
    private static readonly Mesh OurDog = Mesh.OfFigure("guard_dog"), TheirDog = Mesh.OfFigure("dog");

    private float _waitingElapsedTime, _head;

    public Curve MoveCurve { get; init; } = new(new(0, 0), new(.2f, .6f), new(1, 1));

    protected override EntityHandle ReadOwner(Frame frame) => frame.TryGet(Entity, out Dog dog) ? dog.Owner : EntityHandle.None;

    protected override void OnStarted()
    {
        base.OnStarted();
        Animator.Play("Landing_Medium");
        Hear<EventEnemyStartedAttackAnticipation>(static e => e.Entity, _ =>
        {
            Animator.Set("AttackReady_b", true);
            Invoke(Leap, AttackTiming.OfJump(Entity).Seconds);
        });
        Hear<EventEnemyStartedAttackRemission>(static e => e.Entity, _ => Animator.Set("AttackType_int", 0));
    }

    protected override void OnViewUpdate(Game game)
    {
        base.OnViewUpdate(game);
        Animator.Node.Get<Renderer>()!.Mesh = IsOurs ? OurDog : TheirDog;
        var frame = game.Predicted;
        var pace = Pace(frame);
        Animator.Set("Movement_f", MoveCurve.At(pace));

        var isIdle = pace == 0 && ViewPieces.TargetOf(frame, Entity) == null;
        _waitingElapsedTime = isIdle ? _waitingElapsedTime + Clock.Delta : 0;
        Animator.Set("Sit_b", _waitingElapsedTime > SecondsBeforeSitting);

        // Ends the attack's animation if the dog no longer prepares an attack: a stun ends one without an event.
        if (frame.Has<Dog>(Entity) && !frame.Ref<Dog>(Entity).CurrentAttackAnticipationHasStarted) Animator.Set("AttackType_int", 0);

        var wanted = pace > 0 && frame.Has<NavMeshPathfinder>(Entity)
            ? ViewPieces.SignedAngle(Node.Forward, frame.Ref<NavMeshPathfinder>(Entity).SteeringPoint.ToVector() - Node.Position) / 90
            : 0;
        Animator.Set("Advanced_Head_Horizontal_f", _head = ViewPieces.MoveTowards(_head, wanted, HeadSpeed * Clock.Delta));
    }

    protected override void Die()
    {
        base.Die();
        Animator.Set("isDead", true);
    }

    [Template("dog")]
    private static Node Build()
    {
        var root = new Node("Dog") { new EntityView() };
        root.Add(new DogView { Animator = Figure(root, "dog", "dogMotion") });
        return root;
    }

    private void Leap()
    {
        Animator.Set("AttackType_int", 1);
        Animator.Set("AttackReady_b", false);
    }
}
