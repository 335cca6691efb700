namespace Draskel.Client;

/// <summary>A player's drone: it leans into its flight, and turns to its target.</summary>
public class DroneView : CompanionView
{
    protected const float Height = 1.7f;

    /// <summary>Degrees. How far the drone leans forward at full speed.</summary>
    public float _maxPitch { get; init; } = 20;

    /// <summary>Degrees a second.</summary>
    public float _rotationSpeed { get; init; } = 360;

    protected Node _pivot => _model.Parent!;
    protected Node _model => _animator.Node;

    protected static Animator Hovering(Node root, string kind)
    {
        var pivot = root.Pivot("Pivot", new(0, Height, 0));
        pivot.Add(new AudioSource { Clip = new("drone"), Loop = true, PlayWhenCreated = true, SpatialBlend = 1 });
        return Figure(pivot, kind, "flyerMotion");
    }

    protected override EntityHandle ReadOwner(Frame frame) => frame.TryGet(Entity, out Drone drone) ? drone.Owner : EntityHandle.None;

    protected override void OnViewUpdate(Game game)
    {
        base.OnViewUpdate(game);
        ManageRotation(game.Predicted);
    }

    protected virtual void ManageRotation(Frame frame)
    {
        _pivot.LocalEuler = new(_maxPitch * Pace(frame), 0, 0);
        var yaw = ViewPieces.TargetOf(frame, Entity) is { } target
            ? ViewPieces.SignedAngle(_pivot.Forward, target.Position - Node.Position)
            : 0;
        _model.LocalRotation = ViewPieces.RotateTowards(_model.LocalRotation, Angles.Rotation(0, yaw, 0), _rotationSpeed * Clock.Delta);
    }

    protected override void Die()
    {
        base.Die();
        MachineExplosion.Show(_model);
        _pivot.Active = false;
    }
}

public sealed class AttackDroneView : DroneView
{
    protected override void OnStarted()
    {
        base.OnStarted();
        Hear<EventWeaponAction>(static e => e.Source, _ => Recoil());
    }

    [Template("attack_drone")]
    static Node Build()
    {
        var root = new Node("Attack drone") { new EntityView() };
        var animator = Hovering(root, "guard_drone");
        animator.Node.Pivot("Gun", new(0, -.2f, -.2f)).Add(Content.Build("drone_gun"));
        root.Add(new AttackDroneView { _animator = animator });
        return root;
    }

    Tween Recoil()
    {
        Tweens.Kill(_model, complete: true);
        return _model.PunchScale(new(.05f), .1875f, vibrato: 1);
    }
}

/// <summary>A drone that fetches coins. An effect shows how it pulls them while it flies to one.</summary>
public sealed class MagnetDroneView : DroneView
{
    const float AfterglowSeconds = 1;

    static readonly EffectLook pull = new Emitter
    {
        Rate = 4, Lifetime = .6f, Uneven = 0, Spread = 0, Speed = 2, Shape = ParticleShape.FlatRing, Size = .9f, EndSize = .2f,
        Color = 0xFFC53D,
    };

    public required ParticleEffect _magnetEffect { get; init; }

    protected override void OnStarted()
    {
        base.OnStarted();
        Hear<EventDroneStartedMovingTowardCoin>(static e => e.Source, _ =>
        {
            CancelInvoke(_magnetEffect.Stop);
            _magnetEffect.Play();
        });
        Hear<EventDroneStoppedMovingTowardCoin>(static e => e.Source, _ => Invoke(_magnetEffect.Stop, AfterglowSeconds));
    }

    protected override void Die()
    {
        base.Die();
        _magnetEffect.Stop();
    }

    [Template("magnet_drone")]
    static Node Build()
    {
        var root = new Node("Magnet drone") { new EntityView() };
        root.Add(new MagnetDroneView { _animator = Hovering(root, "magnet_drone"), _magnetEffect = root.Looping(pull, new(0, .15f, 0)) });
        return root;
    }
}
