namespace Draskel.Lockstep;

/// A part of the map that never moves: a turned box or a sphere.
public sealed record StaticCollider
{
    public ColliderShape Type { get; init; } = ColliderShape.Box;
    public FixedVector3 Position { get; init; }
    public FixedQuaternion Rotation { get; init; } = FixedQuaternion.Identity;
    public Fixed Radius { get; init; }

    /// Half the box's size.
    public FixedVector3 Extents { get; init; }
    public int Layer { get; init; }
    public bool IsTrigger { get; init; }

    /// Whether the part is on when the map begins. The raid may switch it.
    public bool Enabled { get; init; } = true;
}
