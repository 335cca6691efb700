using System.Numerics;
using Meetings = Draskel.Engine.Contacts;

namespace Draskel.Engine;

public enum Shape { Box, Sphere, Capsule }

/// <summary>A shape that knows which others touch it. A contact needs a node tagged "Player", and one of the two colliders has to be a trigger.</summary>
public class Collider : Component
{
    internal const string Mover = "Player";

    private List<Collider> _touching = [];

    public Shape Shape { get; set; }
    public Vector3 Centre { get; set; }
    public Vector3 Size { get; set; } = Vector3.One;
    public float Radius { get; set; } = .5f;

    /// <summary>The height of a capsule, both ends included.</summary>
    public float Height { get; set; } = 1;
    public bool Trigger { get; set; }

    /// <summary>The colliders that touch this collider's node, one for each node that they belong to.</summary>
    public IReadOnlyList<Collider> Contacts => _touching;

    /// <summary>Its place when contacts were last looked for.</summary>
    internal PlacedCollider Placed { get; private set; }

    internal void Place() => Placed = new(this);

    internal void Touch(Collider other) => _touching.Add(other);
    internal void LetGo(Collider other) => _touching.Remove(other);

    /// <summary>All colliders of a node share their contacts: a character has a body and a trigger.</summary>
    internal override void SwitchedOn()
    {
        _touching = Node.Get<Collider>()!._touching;
        Meetings.Add(this);
    }

    internal override void SwitchedOff() => Meetings.Remove(this);

    protected internal override void CopyFrom(Component original)
    {
        var other = (Collider)original;
        Shape = other.Shape;
        Centre = other.Centre;
        Size = other.Size;
        Radius = other.Radius;
        Height = other.Height;
        Trigger = other.Trigger;
    }
}
