using System.Numerics;
using System.Runtime.Intrinsics;

namespace Draskel.Lockstep;

/// Finds the entities that a query may concern. It knows their colliders by layer, as they were when the tick's first query came;
/// those that somebody got a reference to since the tick began count as unknown. Where entities stand isn't kept but read each time.
internal sealed unsafe class ColliderIndex(Frame frame)
{
    private const int Words = Frame.MaxEntities / 64;
    private const int LayerCount = 32;

    /// How far a collider of the usual size reaches from its entity. Larger ones are looked at one by one.
    private const long UsualReach = 2 << Fixed.FractionBits;

    /// A bit for each entity, in one word for each layer.
    private readonly ulong[] _solids = new ulong[Words * LayerCount];
    private readonly ulong[] _triggers = new ulong[Words * LayerCount];
    private int _solidLayers;
    private int _triggerLayers;

    private readonly ulong[] _large = new ulong[Words];
    private readonly ulong[] _touched = new ulong[Words];
    private readonly ushort[] _found = new ushort[Frame.MaxEntities];
    private int _tick = -1;

    /// Entities from here on, counted in words, have no colliders.
    private int _words;

    /// A reference to the entity's collider is given away: it may change until the tick ends.
    public void Touch(int entity)
    {
        _touched[entity >> 6] |= 1UL << entity;
        _words = Math.Max(_words, (entity >> 6) + 1);
    }

    public void BeginTick()
    {
        Array.Clear(_touched);
        Forget();
    }

    /// The frame shows another state now.
    public void Forget() => _tick = -1;

    /// Entities whose collider may come near the line between two points, lowest index first. Good until the next call.
    public ReadOnlySpan<ushort> Find(FixedVector3 from, FixedVector3 to, Fixed distance, QueryFilter filter)
    {
        if (_tick != frame.Number) Build();
        var solids = filter.Solids ? filter.Mask & _solidLayers : 0;
        var triggers = filter.Triggers ? filter.Mask & _triggerLayers : 0;

        // The box around the line. Its lower corner stands half the range of numbers too high, so that one signed comparison finds
        // what is below it or above. The fourth part of a transform's first 32 bytes, behind the position, is never outside.
        var margin = distance.Raw + UsualReach;
        var low = Vector256.Create(
            Math.Min(from.X.Raw, to.X.Raw), Math.Min(from.Y.Raw, to.Y.Raw), Math.Min(from.Z.Raw, to.Z.Raw), 0)
            - Vector256.Create(margin) + Vector256.Create(long.MinValue);
        var size = Vector256.Create(
            Math.Abs(from.X.Raw - to.X.Raw) + (2 * margin) + long.MinValue, Math.Abs(from.Y.Raw - to.Y.Raw) + (2 * margin) + long.MinValue,
            Math.Abs(from.Z.Raw - to.Z.Raw) + (2 * margin) + long.MinValue, long.MaxValue);

        var count = 0;
        for (var word = 0; word < _words; word++)
        {
            var here = frame.OwnersAt<PhysicsCollider3D>(word) & frame.OwnersAt<Transform3D>(word);
            if (here == 0) continue;

            var touched = _touched[word];
            var single = _large[word] | touched;
            var wanted = (BitsOf(_solids, word, solids) | BitsOf(_triggers, word, triggers) | touched) & here;
            var near = (wanted & single) | Within(low, size, frame.PageAt<Transform3D>(word), wanted & ~single);
            for (; near != 0; near &= near - 1) _found[count++] = (ushort)((word * 64) + BitOperations.TrailingZeroCount(near));
        }

        return _found.AsSpan(0, count);
    }

    /// Those of 64 neighbours who stand in the box.
    [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.AggressiveOptimization)]
    private static ulong Within(Vector256<long> low, Vector256<long> size, Transform3D* transforms, ulong asked)
    {
        var within = 0UL;
        for (; asked != 0; asked &= asked - 1)
        {
            var place = BitOperations.TrailingZeroCount(asked);
            var outside = Vector256.GreaterThan(Vector256.Load((long*)(transforms + place)) - low, size);
            if (outside == Vector256<long>.Zero) within |= 1UL << place;
        }

        return within;
    }

    private static ulong BitsOf(ulong[] all, int word, int layers)
    {
        var bits = 0UL;
        for (; layers != 0; layers &= layers - 1) bits |= all[(word * LayerCount) + BitOperations.TrailingZeroCount(layers)];
        return bits;
    }

    private void Build()
    {
        _tick = frame.Number;
        _solidLayers = _triggerLayers = 0;
        Array.Clear(_solids);
        Array.Clear(_triggers);
        Array.Clear(_large);
        for (var word = 0; word < Words; word++)
        {
            var left = frame.OwnersAt<PhysicsCollider3D>(word);
            if (left == 0) continue;

            _words = Math.Max(_words, word + 1);
            var colliders = frame.PageAt<PhysicsCollider3D>(word);
            for (; left != 0; left &= left - 1)
            {
                var place = BitOperations.TrailingZeroCount(left);
                ref readonly var collider = ref colliders[place];
                if (collider.Disabled) continue;

                var layer = collider.Layer & (LayerCount - 1);
                (collider.IsTrigger ? _triggers : _solids)[(word * LayerCount) + layer] |= 1UL << place;
                if (collider.IsTrigger) _triggerLayers |= 1 << layer;
                else _solidLayers |= 1 << layer;
                if (Course.ReachOf(collider.Shape) > UsualReach) _large[word] |= 1UL << place;
            }
        }
    }
}
