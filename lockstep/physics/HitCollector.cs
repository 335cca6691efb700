namespace Draskel.Lockstep;

/// Holds a frame's query results until its next tick, so that queries allocate nothing.
internal sealed class HitCollector
{
    private const int MostStatics = 1 << 20;

    private PhysicsHit[] _hits = new PhysicsHit[256];
    private int _used;
    private int _tick;

    private PhysicsHit[] _found = new PhysicsHit[64];
    private long[] _keys = new long[64];
    private int[] _places = new int[64];
    private int _count;

    private int[] _seen = [];
    private int _query;

    public void Begin(int tick, int statics)
    {
        if (tick != _tick) (_tick, _used) = (tick, 0);
        _count = 0;
        if (_seen.Length < statics) (_seen, _query) = (new int[statics], 0);
        _query++;
    }

    /// True once for each part of the map: large ones stand in many cells.
    public bool IsFirstSight(int staticCollider)
    {
        if (_seen[staticCollider] == _query) return false;
        _seen[staticCollider] = _query;
        return true;
    }

    public void Add(in PhysicsHit hit, long distance)
    {
        if (_count == _found.Length)
        {
            Array.Resize(ref _found, _count * 2);
            Array.Resize(ref _keys, _count * 2);
            Array.Resize(ref _places, _count * 2);
        }

        var order = hit.StaticColliderIndex >= 0 ? Frame.MaxEntities + hit.StaticColliderIndex : hit.Entity.Index;
        _keys[_count] = (distance * MostStatics) + order;
        _places[_count] = _count;
        _found[_count++] = hit;
    }

    public HitList Finish()
    {
        if (_used + _count > _hits.Length) (_hits, _used) = (new PhysicsHit[Math.Max(_hits.Length, _count) * 2], 0);
        _keys.AsSpan(0, _count).Sort(_places.AsSpan(0, _count));
        for (var i = 0; i < _count; i++) _hits[_used + i] = _found[_places[i]];
        _used += _count;
        return new HitList(_hits, _used - _count, _count);
    }
}
