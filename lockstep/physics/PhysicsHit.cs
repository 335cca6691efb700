namespace Draskel.Lockstep;

/// <summary>One collider that a query has found.</summary>
[Record, NotInPrototype]
public partial struct PhysicsHit
{
    /// <summary>None: a part of the map.</summary>
    public EntityHandle Entity;

    /// <summary>The collider's place in the map's list. -1: an entity.</summary>
    public int StaticColliderIndex;
    public Bool32 IsTrigger;

    /// <summary>On the collider's surface: where a cast meets it, or the point nearest to an overlap's centre.</summary>
    public FixedVector3 Point;

    /// <summary>Out of the collider at that point, of length 1.</summary>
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
    /// <summary>Points and normals, which every answer has anyway.</summary>
    Details = 16,

    Entities = Kinematic | Dynamic,
    Solid = Statics | Entities,
}
