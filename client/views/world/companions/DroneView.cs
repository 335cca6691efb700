/*
 * Shows drones as two nested nodes: a pivot at flying height that leans with the speed, and the
 * figure below it that turns to the target. CompanionView calls ReadOwner until it has an owner,
 * and its update runs before the rotation. The two subclasses add a gun with recoil, and an effect
 * for pulling coins.
 */
namespace Draskel.Client;

/// <summary>A player's drone: it leans into its flight, and turns to its target.</summary>
public class DroneView : CompanionView
{
    protected const float Height = 1.7f;

    /// <summary>Degrees. How far the drone leans forward at full speed.</summary>
    public float MaxPitch { get; init; } = 20;

    /// <summary>Degrees a second.</summary>
    public float RotationSpeed { get; init; } = 360;

    /// <summary>
    /// Relies on the figure hanging directly below the pivot that Hovering makes. With a figure
    /// placed right under the root, the lean and the hiding in Die would hit the whole entity node.
    /// </summary>
    protected Node Pivot => Model.Parent!;
    protected Node Model => Animator.Node;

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
        // At half of the top speed the lean is 10 degrees.
        Pivot.LocalEuler = new(MaxPitch * Pace(frame), 0, 0);
        // The yaw is measured from the pivot, because the model's rotation is local to it. Without
        // a target it is 0, so the model turns back to the flight direction.
        var yaw = ViewPieces.TargetOf(frame, Entity) is { } target
            ? ViewPieces.SignedAngle(Pivot.Forward, target.Position - Node.Position)
            : 0;
        // The step is limited by time: an update of .02 seconds turns the model by at most 7.2
        // degrees.
        Model.LocalRotation = ViewPieces.RotateTowards(Model.LocalRotation, Angles.Rotation(0, yaw, 0), RotationSpeed * Clock.Delta);
    }

    protected override void Die()
    {
        base.Die();
        MachineExplosion.Show(Model);
        Pivot.Active = false;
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
    private static Node Build()
    {
        var root = new Node("Attack drone") { new EntityView() };
        var animator = Hovering(root, "guard_drone");
        animator.Node.Pivot("Gun", new(0, -.2f, -.2f)).Add(Content.Build("drone_gun"));
        root.Add(new AttackDroneView { Animator = animator });
        return root;
    }

    private Tween Recoil()
    {
        // Finishes a punch that is still running, so that quick shots don't start from a
        // half-changed scale and add up.
        Tweens.Kill(Model, complete: true);
        return Model.PunchScale(new(.05f), .1875f, vibrato: 1);
    }
}

/// <summary>A drone that fetches coins. An effect shows how it pulls them while it flies to one.</summary>
public sealed class MagnetDroneView : DroneView
{
    private const float AfterglowSeconds = 1;

    private static readonly EffectLook Pull = new Emitter
    {
        Rate = 4, Lifetime = .6f, Uneven = 0, Spread = 0, Speed = 2, Shape = ParticleShape.FlatRing, Size = .9f, EndSize = .2f,
        Color = 0xFFC53D,
    };

    public required ParticleEffect MagnetEffect { get; init; }

    protected override void OnStarted()
    {
        base.OnStarted();
        Hear<EventDroneStartedMovingTowardCoin>(static e => e.Source, _ =>
        {
            // Drops a stop that is still waiting. If the next coin comes .6 seconds after the
            // last, the old stop would otherwise end the new effect .4 seconds later.
            CancelInvoke(MagnetEffect.Stop);
            MagnetEffect.Play();
        });
        Hear<EventDroneStoppedMovingTowardCoin>(static e => e.Source, _ => Invoke(MagnetEffect.Stop, AfterglowSeconds));
    }

    protected override void Die()
    {
        base.Die();
        // The effect hangs from the root and not from the pivot, so hiding the pivot doesn't end
        // it.
        MagnetEffect.Stop();
    }

    [Template("magnet_drone")]
    private static Node Build()
    {
        var root = new Node("Magnet drone") { new EntityView() };
        root.Add(new MagnetDroneView { Animator = Hovering(root, "magnet_drone"), MagnetEffect = root.Looping(Pull, new(0, .15f, 0)) });
        return root;
    }
}
