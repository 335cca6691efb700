namespace Draskel.Lockstep;

/// <summary>One collider that a query has found.</summary>
[Record, NotInPrototype]
public partial struct PhysicsHit
{
    /// <summary>The entity that was hit. None: a part of the map was hit.</summary>
    public EntityHandle Entity;

    /// <summary>The index of the hit collider in <c>MapAsset.StaticColliders</c>. -1: an entity was hit.</summary>
    public int StaticColliderIndex;
    public Bool32 IsTrigger;

    /// <summary>A point on the collider's surface. For a cast, it is where the cast meets the surface. For an overlap, it is the surface's nearest point to the
    /// centre.</summary>
    public FixedVector3 Point;

    /// <summary>The direction that leads straight out of the collider at <c>Point</c>, with length 1.</summary>
    public FixedVector3 Normal;

    /// <summary>The way to the hit as a part of the whole cast, from 0 to 1. 0 for overlaps.</summary>
    public Fixed CastDistanceNormalized;

    /// <summary>The result of a cast that met nothing.</summary>
    public static PhysicsHit None => new() { StaticColliderIndex = -1 };

    public readonly bool IsStatic => StaticColliderIndex >= 0;
}

[Flags]
public enum QueryOptions
{
    Statics = 1,
    /// <summary>Kinematic and dynamic both mean any solid collider of an entity.</summary>
    Kinematic = 2,
    Dynamic = 4,
    Triggers = 8,
    All = Statics | Kinematic | Dynamic | Triggers,
    /// <summary>Asks for points and normals. Every result contains them, with or without this.</summary>
    Details = 16,

    Entities = Kinematic | Dynamic,
    Solid = Statics | Entities,
}
