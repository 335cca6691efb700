using System.Runtime.InteropServices;

namespace Draskel.Engine.Shapes;

/// <summary>Corners of a mesh, each kept once. To find them it needs only a number for each, which saves memory: a map has a million.</summary>
internal sealed class VertexTable<T> where T : struct, IEquatable<T>
{
    private const int Smallest = 64;

    private readonly List<T> _corners = [];

    /// <summary>A hash table of the corners. Each place holds the number of a corner plus one, or 0 if the place is free. A corner stands at the place that its
    /// hash gives, or at the next one that was free. At most half of the places are taken.</summary>
    private int[] _numbers = [];

    public int Count => _corners.Count;

    public ReadOnlySpan<T> All => CollectionsMarshal.AsSpan(_corners);

    public int Add(in T corner)
    {
        if (2 * _corners.Count >= _numbers.Length) Grow();
        ref var number = ref Find(corner);
        if (number == 0)
        {
            _corners.Add(corner);
            number = _corners.Count;
        }
        return number - 1;
    }

    /// <summary>Finds the place in <c>_numbers</c> for this corner. 0 stands there if the corner is new.</summary>
    private ref int Find(in T corner)
    {
        var last = _numbers.Length - 1;
        for (var place = corner.GetHashCode() & last;; place = place + 1 & last)
            if (_numbers[place] == 0 || All[_numbers[place] - 1].Equals(corner)) return ref _numbers[place];
    }

    private void Grow()
    {
        _numbers = new int[Math.Max(Smallest, 2 * _numbers.Length)];
        for (var i = 0; i < _corners.Count; i++) Find(All[i]) = i + 1;
    }
}
