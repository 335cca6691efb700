namespace Draskel.Lockstep;

/// <summary>Holds a frame's query results until its next tick. The memory is used again, so that queries rarely allocate any.</summary>
internal sealed class HitCollector
{
    private const int MostNumbers = 1 << 20;

    private PhysicsHit[] _hits = new PhysicsHit[256];
    private int _used;
    private int _tick;

    private PhysicsHit[] _found = new PhysicsHit[64];
    private long[] _keys = new long[64];
    private int[] _places = new int[64];
    private int _count;

    public HitCollector Begin(int tick)
    {
        _count = 0;
        if (tick == _tick) return this;
        _tick = tick;
        _used = 0;
        return this;
    }

    /// <summary>Adds a hit to the results, which are sorted by distance. At equal distance, the hit with the lower <c>number</c> comes first.</summary>
    public void Add(in PhysicsHit hit, long distance, int number)
    {
        if (_count == _found.Length)
        {
            Array.Resize(ref _found, _count * 2);
            Array.Resize(ref _keys, _count * 2);
            Array.Resize(ref _places, _count * 2);
        }

        _keys[_count] = (distance * MostNumbers) + number;
        _places[_count] = _count;
        _found[_count++] = hit;
    }

    public HitList Finish()
    {
        if (_used + _count > _hits.Length)
        {
            _hits = new PhysicsHit[Math.Max(_hits.Length, _count) * 2];
            _used = 0;
        }

        _keys.AsSpan(0, _count).Sort(_places.AsSpan(0, _count));
        for (var i = 0; i < _count; i++) _hits[_used + i] = _found[_places[i]];
        _used += _count;
        return new HitList(_hits, _used - _count, _count);
    }
}
