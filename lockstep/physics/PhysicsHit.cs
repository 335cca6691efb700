namespace Draskel.Lockstep;

/// One collider that a query has found.
[Record, NotInPrototype]
public partial struct PhysicsHit
{
    /// None: a part of the map.
    public EntityHandle Entity;

    /// The collider's place in the map's list. -1: an entity.
    public int StaticColliderIndex;
    public Bool32 IsTrigger;

    /// On the collider's surface: where a cast meets it, or the point nearest to an overlap's centre.
    public FixedVector3 Point;

    /// Out of the collider at that point, of length 1.
    public FixedVector3 Normal;

    /// The way to the hit as a part of the whole cast, from 0 to 1. 0 for overlaps.
    public Fixed CastDistanceNormalized;

    /// The result of a cast that met nothing.
    public static PhysicsHit None => new() { StaticColliderIndex = -1 };

    public readonly bool IsStatic => StaticColliderIndex >= 0;
}

[Flags]
public enum QueryOptions
{
    Statics = 1,
    /// Kinematic and dynamic both mean any solid collider of an entity.
    Kinematic = 2,
    Dynamic = 4,
    Triggers = 8,
    All = Statics | Kinematic | Dynamic | Triggers,
    /// Points and normals, which every answer has anyway.
    Details = 16,

    Entities = Kinematic | Dynamic,
    Solid = Statics | Entities,
}
