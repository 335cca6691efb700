namespace Draskel.Lockstep;

/// Which colliders a query asks for.
internal readonly struct QueryFilter(LayerMask mask, QueryOptions options)
{
    public readonly int Mask = mask.Bits;

    /// Of entities.
    public readonly bool Solids = (options & QueryOptions.Entities) != 0;
    public readonly bool Triggers = (options & QueryOptions.Triggers) != 0;
    public readonly bool Statics = (options & QueryOptions.Statics) != 0;

    public bool Wants(in PhysicsCollider3D collider) =>
        (Mask >> collider.Layer & 1) != 0 && !collider.Disabled && (collider.IsTrigger ? Triggers : Solids);

    public bool Wants(in StaticGrid.Entry part) => (Mask & part.LayerBit) != 0 && (!part.IsTrigger || Triggers);
}
