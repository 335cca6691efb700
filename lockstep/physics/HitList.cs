namespace Draskel.Lockstep;

/// <summary>What a query has found, nearest first; at equal distance entities before parts of the map, then the lower number.
/// Valid until the next tick: queries inside a loop over it don't disturb it.</summary>
public readonly struct HitList
{
    private readonly PhysicsHit[] _hits;
    private readonly int _start;

    internal HitList(PhysicsHit[] hits, int start, int count)
    {
        _hits = hits;
        _start = start;
        Count = count;
    }

    public int Count { get; }

    public ref readonly PhysicsHit this[int index] => ref Span[index];

    public ReadOnlySpan<PhysicsHit> Span => _hits.AsSpan(_start, Count);

    public ReadOnlySpan<PhysicsHit>.Enumerator GetEnumerator() => Span.GetEnumerator();
}
