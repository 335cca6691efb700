using System.Numerics;

namespace Draskel.Engine.Figures;

/// The bones of a figure as nodes, so that weapons and effects can hang on them.
public sealed class Skeleton
{
    readonly Matrix4x4[] places = new Matrix4x4[Parts.Count];
    readonly Node[] bones = new Node[Parts.Count];
    FigureModel body;

    /// Puts the bones below a node.
    public Skeleton(Node root, Mesh mesh)
    {
        body = new(default, mesh.Body ?? new(), mesh.Weapon);
        for (var i = 0; i < bones.Length; i++) root.Add(bones[i] = new Node(((Part)i).ToString()));
        Stand(Poses.Idle);
    }

    /// The weapon that the hands reach for.
    public Mesh? Held { set => body = body with { Weapon = value?.Weapon }; }

    /// For a renderer of the figure's mesh.
    public Node[] Bones => bones;
    public Node this[Part part] => bones[(int)part];

    /// Moves all bones into a pose.
    public void Stand(in Pose pose)
    {
        Rig.Solve(body, pose, Matrix4x4.Identity, places);
        for (var i = 0; i < bones.Length; i++)
        {
            var place = Mirror.WithinModel(places[i]);
            var size = new Vector3(place.M11, place.M12, place.M13).Length();
            bones[i].LocalPosition = place.Translation;
            bones[i].LocalScale = new(size);
            bones[i].LocalRotation = Quaternion.CreateFromRotationMatrix(place * Matrix4x4.CreateScale(1 / size));
        }
    }
}
