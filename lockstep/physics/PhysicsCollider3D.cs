namespace Draskel.Lockstep;

public enum ColliderShape
{
    Sphere,
    /// <summary>Turns with its entity.</summary>
    Box,
    /// <summary>Stands upright however its entity is turned.</summary>
    Capsule,
}

/// <summary>The shape of an entity's body. If its size is zero, nothing touches it.</summary>
[Record]
public partial struct Shape3D
{
    public ColliderShape Type;
    private readonly int _gap;

    /// <summary>For spheres and capsules.</summary>
    public Fixed Radius;

    /// <summary>For capsules, both ends included.</summary>
    public Fixed Height;

    /// <summary>For boxes: half their size.</summary>
    public FixedVector3 Extents;

    /// <summary>The middle of the shape, in the entity's own axes.</summary>
    public FixedVector3 Offset;
}

/// <summary>What other entities bump into or hit. If it is a trigger, entities walk through it, and systems are notified of that. Every field may be written at
/// any time and takes effect at once.</summary>
[Component(FrameworkIndex = 3)]
public partial struct PhysicsCollider3D
{
    public Bool32 Disabled;
    public Bool32 IsTrigger;
    public int Layer;
    private readonly int _gap;
    public Shape3D Shape;

    public bool Enabled
    {
        readonly get => !Disabled;
        set => Disabled = !value;
    }
}
