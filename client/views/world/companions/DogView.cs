namespace Draskel.Client;

/// <summary>A player's dog: it looks where it runs, sits down when nothing happens, and crouches before it leaps.</summary>
public sealed class DogView : CompanionView
{
    const float SecondsBeforeSitting = 3, HeadSpeed = 5;

    /// <summary>The dogs of the local player's team and of opponents. They differ only in their colours.</summary>
    static readonly Mesh ourDog = Mesh.OfFigure("guard_dog"), theirDog = Mesh.OfFigure("dog");

    float _waitingElapsedTime, head;

    public Curve _moveCurve { get; init; } = new(new(0, 0), new(.2f, .6f), new(1, 1));

    protected override EntityHandle ReadOwner(Frame frame) => frame.TryGet(Entity, out Dog dog) ? dog.Owner : EntityHandle.None;

    protected override void OnStarted()
    {
        base.OnStarted();
        _animator.Play("Landing_Medium");
        Hear<EventEnemyStartedAttackAnticipation>(static e => e.Entity, _ =>
        {
            _animator.Set("AttackReady_b", true);
            Invoke(Leap, AttackTiming.OfJump(Entity).Seconds);
        });
        Hear<EventEnemyStartedAttackRemission>(static e => e.Entity, _ => _animator.Set("AttackType_int", 0));
    }

    protected override void OnViewUpdate(Game game)
    {
        base.OnViewUpdate(game);
        _animator.Node.Get<Renderer>()!.Mesh = IsOurs ? ourDog : theirDog;
        var frame = game.Predicted;
        var pace = Pace(frame);
        _animator.Set("Movement_f", _moveCurve.At(pace));

        var isIdle = pace == 0 && ViewPieces.TargetOf(frame, Entity) == null;
        _waitingElapsedTime = isIdle ? _waitingElapsedTime + Clock.Delta : 0;
        _animator.Set("Sit_b", _waitingElapsedTime > SecondsBeforeSitting);

        // Ends the attack's animation if the dog no longer prepares an attack: a stun ends one without an event.
        if (frame.Has<Dog>(Entity) && !frame.Ref<Dog>(Entity).CurrentAttackAnticipationHasStarted) _animator.Set("AttackType_int", 0);

        var wanted = pace > 0 && frame.Has<NavMeshPathfinder>(Entity)
            ? ViewPieces.SignedAngle(Node.Forward, frame.Ref<NavMeshPathfinder>(Entity).SteeringPoint.ToVector() - Node.Position) / 90
            : 0;
        _animator.Set("Advanced_Head_Horizontal_f", head = ViewPieces.MoveTowards(head, wanted, HeadSpeed * Clock.Delta));
    }

    protected override void Die()
    {
        base.Die();
        _animator.Set("isDead", true);
    }

    [Template("dog")]
    static Node Build()
    {
        var root = new Node("Dog") { new EntityView() };
        root.Add(new DogView { _animator = Figure(root, "dog", "dogMotion") });
        return root;
    }

    void Leap()
    {
        _animator.Set("AttackType_int", 1);
        _animator.Set("AttackReady_b", false);
    }
}
