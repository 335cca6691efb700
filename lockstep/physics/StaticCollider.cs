namespace Draskel.Lockstep;

/// <summary>A part of the map that never moves: a turned box or a sphere.</summary>
public sealed record StaticCollider
{
    public ColliderShape Type { get; init; } = ColliderShape.Box;
    public FixedVector3 Position { get; init; }
    public FixedQuaternion Rotation { get; init; } = FixedQuaternion.Identity;
    public Fixed Radius { get; init; }

    /// <summary>Half the box's size.</summary>
    public FixedVector3 Extents { get; init; }
    public int Layer { get; init; }
    public bool IsTrigger { get; init; }

    /// <summary>Whether the part is on when the map begins. The raid may switch it.</summary>
    public bool Enabled { get; init; } = true;
}
