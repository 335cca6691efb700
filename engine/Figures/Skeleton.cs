using System.Numerics;

namespace Draskel.Engine.Figures;

/// <summary>The bones of a figure as nodes, so that weapons and effects can hang on them.</summary>
public sealed class Skeleton
{
    readonly Matrix4x4[] places = new Matrix4x4[PartsBySide.Count];
    readonly Node[] bones = new Node[PartsBySide.Count];
    readonly Node?[] ends = new Node?[4];
    readonly Node root;
    FigureModel body;

    /// <summary>Puts the bones below a node.</summary>
    public Skeleton(Node root, Mesh mesh)
    {
        this.root = root;
        body = new(default, mesh.Body ?? new(), mesh.Weapon);
        for (var i = 0; i < bones.Length; i++) root.Add(bones[i] = new Node(((Part)i).ToString()));
        Stand(Poses.Idle);
    }

    /// <summary>The weapon that the figure holds. Poses put the hands on its grips. Null: the hands are empty.</summary>
    public Mesh? Held { set => body = body with { Weapon = value?.Weapon }; }

    /// <summary>The bones in the order in which a renderer of the figure's mesh needs them.</summary>
    public Node[] Bones => bones;
    public Node this[Part part] => bones[(int)part];

    internal float Size => body.Body.Size;

    /// <summary>Takes over the proportions of another figure, whose arms and legs must have the same length.</summary>
    public void Fit(Mesh mesh) => body = body with { Body = mesh.Body ?? new() };

    /// <summary>A node at the end of a limb, for what the figure holds there.</summary>
    public Node End(IKGoal goal)
    {
        if (ends[(int)goal] is { } known) return known;
        var (part, length) = goal switch
        {
            IKGoal.LeftFoot => (Part.LeftShin, body.Body.Shin),
            IKGoal.RightFoot => (Part.RightShin, body.Body.Shin),
            IKGoal.LeftHand => (Part.LeftForearm, body.Body.Forearm),
            _ => (Part.RightForearm, body.Body.Forearm),
        };
        var end = new Node(goal.ToString()) { LocalPosition = new(0, -length, 0) };
        this[part].Add(end);
        return ends[(int)goal] = end;
    }

    /// <summary>Moves all bones into a pose.</summary>
    public void Stand(in Pose pose) => Stand(pose, null);

    internal void Stand(in Pose pose, LimbGoals? goals)
    {
        Rig.Solve(body, pose, Matrix4x4.Identity, places, goals);
        for (var i = 0; i < bones.Length; i++)
        {
            var place = AxisConversion.WithinModel(places[i]);
            var size = new Vector3(place.M11, place.M12, place.M13).Length();
            bones[i].LocalPosition = place.Translation;
            bones[i].LocalScale = new(size);
            bones[i].LocalRotation = Quaternion.CreateFromRotationMatrix(place * Matrix4x4.CreateScale(1 / size));
        }
    }

    /// <summary>Converts a place or rotation from the world to the figure's own space, which poses use.</summary>
    internal Vector3 Within(Vector3 world) => AxisConversion.WithinModel(root.ToLocal(world)) / Size;
    internal Quaternion Within(Quaternion world) => AxisConversion.WithinModel(Quaternion.Inverse(root.Rotation) * world);
}
