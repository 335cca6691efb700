namespace Draskel.Lockstep;

/// <summary>Which colliders a query asks for. Solid colliders of each layer are one kind, triggers of each layer another.</summary>
internal readonly struct QueryFilter
{
    /// <summary>A bit for each kind: 32 solid ones, then 32 of triggers.</summary>
    public readonly ulong OfEntities;
    public readonly ulong OfMap;

    public QueryFilter(LayerMask mask, QueryOptions options)
    {
        var solids = (ulong)(uint)mask.Bits;
        var triggers = (options & QueryOptions.Triggers) != 0 ? solids << 32 : 0;
        OfEntities = ((options & QueryOptions.Entities) != 0 ? solids : 0) | triggers;
        OfMap = (options & QueryOptions.Statics) != 0 ? solids | triggers : 0;
    }

    public static int KindOf(int layer, bool isTrigger) => (layer & 31) + (isTrigger ? 32 : 0);

    public bool Wants(in PhysicsCollider3D collider) =>
        !collider.Disabled && (OfEntities & (1UL << KindOf(collider.Layer, collider.IsTrigger))) != 0;
}
