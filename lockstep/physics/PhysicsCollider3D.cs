namespace Draskel.Lockstep;

public enum ColliderShape
{
    Sphere,
    /// Turns with its entity.
    Box,
    /// Stands upright however its entity is turned.
    Capsule,
}

/// The shape of an entity's body. If its size is zero, nothing touches it.
[Record]
public partial struct Shape3D
{
    public ColliderShape Type;
    private readonly int _gap;

    /// For spheres and capsules.
    public Fixed Radius;

    /// For capsules, both ends included.
    public Fixed Height;

    /// For boxes: half their size.
    public FixedVector3 Extents;

    /// The middle of the shape, in the entity's own axes.
    public FixedVector3 Offset;
}

/// What others bump into, hit, or, as a trigger, walk through. Every field may be written at any time and counts at once.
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
