namespace Draskel.Lockstep;

/// Where a ray or a shape met something.
[Record]
public partial struct PhysicsHit
{
    /// None when a part of the map was hit.
    public EntityHandle Entity;

    /// The map's collider, or -1 when an entity was hit.
    public int StaticCollider;

    /// What was hit lets others pass through it.
    public Bool32 IsTrigger;

    public FixedVector3 Point;
    public FixedVector3 Normal;
}
