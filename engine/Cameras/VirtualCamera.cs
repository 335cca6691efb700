using System.Numerics;

namespace Draskel.Engine;

/// A place to look from. The one with the highest priority is live, on a tie the one raised last.
public class VirtualCamera : Component
{
    static long raised;

    int priority;

    internal static List<VirtualCamera> All { get; } = [];

    public int Priority
    {
        get => priority;
        set
        {
            priority = value;
            Raised = ++raised;
        }
    }

    /// The node that this camera follows. Null: it keeps its place.
    public Node? Follow { get; set; }
    public Node? LookAt { get; set; }
    public float FieldOfView { get; set; } = 40;

    /// Seconds until it has nearly caught up with what it follows.
    public float Damping { get; set; }
    public Vector3 Offset { get; set; }

    /// False: the node keeps its own rotation.
    public bool AimAtTarget { get; set; } = true;

    internal long Raised { get; private set; }

    /// Runs also while another camera is live, so that a blend to this one leads to the right place.
    internal void Step()
    {
        if (Follow.Alive()) Node.Position = Vector3.Lerp(Node.Position, Follow.Position + Offset, Catch());
        if (AimAtTarget && LookAt.Alive()) Node.Rotation = Towards(LookAt.Position - Node.Position);
    }

    internal override void SwitchedOn()
    {
        All.Add(this);

        // At once: its way from wherever it was must not be seen.
        if (Follow.Alive()) Node.Position = Follow.Position + Offset;
    }

    internal override void SwitchedOff() => All.Remove(this);

    /// The part of the remaining way that is covered in this frame: 99 % of it within `Damping`.
    float Catch() => Damping <= 0 ? 1 : 1 - MathF.Exp(-4.6f * Clock.Delta / Damping);

    Quaternion Towards(Vector3 direction)
    {
        if (direction.LengthSquared() < 1e-6f) return Node.Rotation;
        var flat = new Vector2(direction.X, direction.Z).Length();
        return Quaternion.CreateFromYawPitchRoll(MathF.Atan2(direction.X, direction.Z), -MathF.Atan2(direction.Y, flat), 0);
    }
}
