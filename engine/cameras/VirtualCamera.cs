using System.Numerics;

namespace Draskel.Engine;

/// <summary>A place from which the game's camera can look. The virtual camera with the highest priority is live. On a tie, it is the one whose priority was set
/// last.</summary>
public class VirtualCamera : Component
{
    private static long _raised;

    private int _priority;

    internal static List<VirtualCamera> All { get; } = [];

    public int Priority
    {
        get => _priority;
        set
        {
            _priority = value;
            Raised = ++_raised;
        }
    }

    /// <summary>The node that this camera follows. Null: it keeps its place.</summary>
    public Node? Follow { get; set; }
    public Node? LookAt { get; set; }
    public float FieldOfView { get; set; } = 40;

    /// <summary>How many seconds this camera takes to nearly catch up with the node that it follows.</summary>
    public float Damping { get; set; }
    public Vector3 Offset { get; set; }

    /// <summary>False: the node keeps its own rotation.</summary>
    public bool AimAtTarget { get; set; } = true;

    internal long Raised { get; private set; }

    /// <summary>Runs also while another camera is live, so that a blend to this one leads to the right place.</summary>
    internal void Step()
    {
        if (Follow.Alive()) Node.Position = Vector3.Lerp(Node.Position, Follow.Position + Offset, Catch());
        if (AimAtTarget && LookAt.Alive()) Node.Rotation = Towards(LookAt.Position - Node.Position);
    }

    internal override void SwitchedOn()
    {
        All.Add(this);

        // The camera jumps to its place when it is switched on: the player must not see it travel there.
        if (Follow.Alive()) Node.Position = Follow.Position + Offset;
    }

    internal override void SwitchedOff() => All.Remove(this);

    /// <summary>The part of the remaining way that is covered in this frame: 99 % of it within <c>Damping</c>.</summary>
    private float Catch() => Damping <= 0 ? 1 : 1 - MathF.Exp(-4.6f * Clock.Delta / Damping);

    private Quaternion Towards(Vector3 direction)
    {
        if (direction.LengthSquared() < 1e-6f) return Node.Rotation;
        var flat = new Vector2(direction.X, direction.Z).Length();
        return Quaternion.CreateFromYawPitchRoll(MathF.Atan2(direction.X, direction.Z), -MathF.Atan2(direction.Y, flat), 0);
    }
}
