using System.Numerics;

namespace Draskel.Engine;

// X is right, y up, z forward. Angles are in degrees; yaw 0 looks along z and grows to the right. The pose of a destroyed node reads like that of a new one.
public partial class Node
{
    private Vector3 _localPosition, _localScale = Vector3.One, _scale;
    private Quaternion _localRotation = Quaternion.Identity, _rotation;
    private Matrix4x4 _world;

    // Whether the node's place in the world must be computed again. If so, the same is true for everything below it.
    private bool _isStale = true;

    public virtual Vector3 LocalPosition
    {
        get => _isSilent ? Vector3.Zero : _localPosition;
        set
        {
            _localPosition = value;
            PoseChanged();
        }
    }

    public Quaternion LocalRotation
    {
        get => _isSilent ? Quaternion.Identity : _localRotation;
        set
        {
            _localRotation = value;
            PoseChanged();
        }
    }

    public Vector3 LocalScale
    {
        get => _isSilent ? Vector3.One : _localScale;
        set
        {
            _localScale = value;
            PoseChanged();
        }
    }

    /// <summary>Pitch, yaw and roll, each from 0 to 360.</summary>
    public Vector3 LocalEuler
    {
        get => Angles.Of(LocalRotation);
        set => LocalRotation = Angles.Rotation(value);
    }

    public Vector3 Position
    {
        get => World.Translation;
        set => LocalPosition = Parent?.ToLocal(value) ?? value;
    }

    public Quaternion Rotation
    {
        get
        {
            Refresh();
            return _isSilent ? Quaternion.Identity : _rotation;
        }
        set => LocalRotation = Parent == null ? value : Quaternion.Inverse(Parent.Rotation) * value;
    }

    public Vector3 Euler
    {
        get => Angles.Of(Rotation);
        set => Rotation = Angles.Rotation(value);
    }

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);
    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    /// <summary>From this node's space to the world's.</summary>
    public Matrix4x4 World
    {
        get
        {
            Refresh();
            return _isSilent ? Matrix4x4.Identity : _world;
        }
    }

    /// <summary>The node's scale in the world. It is exact unless a turned node stands in an unevenly scaled one.</summary>
    public Vector3 Scale
    {
        get
        {
            Refresh();
            return _isSilent ? Vector3.One : _scale;
        }
    }

    public Vector3 ToWorld(Vector3 local) => Vector3.Transform(local, World);

    public Vector3 ToLocal(Vector3 world) => Matrix4x4.Invert(World, out var back)
        ? Vector3.Transform(world, back)
        // If something was scaled to 0, the way back can't be computed. Distances in the world then count as distances in the node.
        : Vector3.Transform(world - Position, Quaternion.Inverse(Rotation));

    /// <summary>Moves the node to the place <c>local</c> in <c>parent</c>. The node needn't be a child of <c>parent</c> yet.</summary>
    internal virtual void MoveIn(Node? parent, Vector3 local) => LocalPosition = local;

    /// <summary>Everything that moves the node must call this.</summary>
    protected void PoseChanged()
    {
        if (_isStale) return;
        _isStale = true;
        if (_children == null) return;
        foreach (var child in _children.Items) child.PoseChanged();
    }

    /// <summary>How long one unit of this node is in its parent, if <c>LocalScale</c> is 1. On a canvas, 100 units are one unit of the world.</summary>
    private protected virtual float Unit => 1;

    private void Refresh()
    {
        if (!_isStale || _isSilent) return;
        _scale = LocalScale * Unit;
        _world = Matrix4x4.CreateScale(_scale) * Matrix4x4.CreateFromQuaternion(LocalRotation) * Matrix4x4.CreateTranslation(LocalPosition);
        _rotation = LocalRotation;
        if (Parent != null)
        {
            _world *= Parent.World;
            _rotation = Parent._rotation * _rotation;
            _scale *= Parent._scale;
        }
        _isStale = false;
    }
}
