using System.Numerics;

namespace Draskel.Engine;

/// A place to look from. The one with the highest priority is live, on a tie the one raised last.
public class VirtualCamera : Component
{
    public int Priority { get; set; }

    /// With one, the rig places this node; without, it leaves the node alone.
    public Node? Follow { get; set; }
    public Node? LookAt { get; set; }
    public float FieldOfView { get; set; } = 40;
    public float Damping { get; set; }
    public Vector3 Offset { get; set; }

    /// Off: the node keeps its own rotation.
    public bool AimAtTarget { get; set; } = true;
}

/// Stands at the weighted middle of its members; while nobody weighs anything it keeps its last place.
public class TargetGroup : Component
{
    public sealed class Member
    {
        public Node? Node { get; set; }
        public float Weight { get; set; } = 1;
        public float Radius { get; set; }
    }

    public List<Member> Members { get; } = [];
}

/// Shakes the picture.
public class Impulse : Component
{
    public void Generate(Vector3? velocity = null) { }
}
