using System.Numerics;

namespace Draskel.Engine.Figures;

/// <summary>The bones of a figure as nodes, so that weapons and effects can hang on them.</summary>
public sealed class Skeleton
{
    private readonly Matrix4x4[] _places = new Matrix4x4[PartsBySide.Count];
    private readonly Node[] _bones = new Node[PartsBySide.Count];
    private readonly Node?[] _ends = new Node?[4];
    private readonly Node _root;
    private FigureModel _body;

    /// <summary>Puts the bones below a node.</summary>
    public Skeleton(Node root, Mesh mesh)
    {
        _root = root;
        _body = new(default, mesh.Body ?? new(), mesh.Weapon);
        for (var i = 0; i < _bones.Length; i++) root.Add(_bones[i] = new Node(((Part)i).ToString()));
        Stand(Poses.Idle);
    }

    /// <summary>The weapon that the figure holds. Poses put the hands on its grips. Null: the hands are empty.</summary>
    public Mesh? Held { set => _body = _body with { Weapon = value?.Weapon }; }

    /// <summary>The bones in the order in which a renderer of the figure's mesh needs them.</summary>
    public Node[] Bones => _bones;
    public Node this[Part part] => _bones[(int)part];

    internal float Size => _body.Body.Size;

    /// <summary>Takes over the proportions of another figure, whose arms and legs must have the same length.</summary>
    public void Fit(Mesh mesh) => _body = _body with { Body = mesh.Body ?? new() };

    /// <summary>A node at the end of a limb, for what the figure holds there.</summary>
    public Node End(IKGoal goal)
    {
        if (_ends[(int)goal] is { } known) return known;
        var (part, length) = goal switch
        {
            IKGoal.LeftFoot => (Part.LeftShin, _body.Body.Shin),
            IKGoal.RightFoot => (Part.RightShin, _body.Body.Shin),
            IKGoal.LeftHand => (Part.LeftForearm, _body.Body.Forearm),
            _ => (Part.RightForearm, _body.Body.Forearm),
        };
        var end = new Node(goal.ToString()) { LocalPosition = new(0, -length, 0) };
        this[part].Add(end);
        return _ends[(int)goal] = end;
    }

    /// <summary>Moves all bones into a pose.</summary>
    public void Stand(in Pose pose) => Stand(pose, null);

    internal void Stand(in Pose pose, LimbGoals? goals)
    {
        Rig.Solve(_body, pose, Matrix4x4.Identity, _places, goals);
        for (var i = 0; i < _bones.Length; i++)
        {
            var place = AxisConversion.WithinModel(_places[i]);
            var size = new Vector3(place.M11, place.M12, place.M13).Length();
            _bones[i].LocalPosition = place.Translation;
            _bones[i].LocalScale = new(size);
            _bones[i].LocalRotation = Quaternion.CreateFromRotationMatrix(place * Matrix4x4.CreateScale(1 / size));
        }
    }

    /// <summary>Converts a place or rotation from the world to the figure's own space, which poses use.</summary>
    internal Vector3 Within(Vector3 world) => AxisConversion.WithinModel(_root.ToLocal(world)) / Size;
    internal Quaternion Within(Quaternion world) => AxisConversion.WithinModel(Quaternion.Inverse(_root.Rotation) * world);
}
