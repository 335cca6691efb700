using System.Numerics;

namespace Draskel.Engine;

/// <summary>Stands at the weighted middle of its members; while no member has a weight, it keeps its last place.</summary>
public class TargetGroup : Component
{
    public sealed class Member
    {
        public Node? Node { get; set; }
        public float Weight { get; set; } = 1;
        public float Radius { get; set; }
    }

    internal static List<TargetGroup> All { get; } = [];

    public List<Member> Members { get; } = [];

    internal void Step()
    {
        var (sum, weight) = (Vector3.Zero, 0f);
        foreach (var member in Members)
        {
            if (!member.Node.Alive()) continue;
            sum += member.Node.Position * member.Weight;
            weight += member.Weight;
        }
        if (weight > 0) Node.Position = sum / weight;
    }

    internal override void SwitchedOn()
    {
        All.Add(this);
        if (!CameraRig.Group.Alive()) CameraRig.Group = this;
    }

    internal override void SwitchedOff() => All.Remove(this);
}
