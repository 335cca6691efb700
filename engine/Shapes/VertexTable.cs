using System.Runtime.InteropServices;

namespace Draskel.Engine.Shapes;

/// <summary>Corners of a mesh, each kept once. To find them it needs only a number for each, which saves memory: a map has a million.</summary>
sealed class VertexTable<T> where T : struct, IEquatable<T>
{
    const int Smallest = 64;

    readonly List<T> corners = [];

    /// <summary>A hash table of the corners. Each place holds the number of a corner plus one, or 0 if the place is free. A corner stands at the place that its
    /// hash gives, or at the next one that was free. At most half of the places are taken.</summary>
    int[] numbers = [];

    public int Count => corners.Count;

    public ReadOnlySpan<T> All => CollectionsMarshal.AsSpan(corners);

    public int Add(in T corner)
    {
        if (2 * corners.Count >= numbers.Length) Grow();
        ref var number = ref Find(corner);
        if (number == 0)
        {
            corners.Add(corner);
            number = corners.Count;
        }
        return number - 1;
    }

    /// <summary>Finds the place in <c>numbers</c> for this corner. 0 stands there if the corner is new.</summary>
    ref int Find(in T corner)
    {
        var last = numbers.Length - 1;
        for (var place = corner.GetHashCode() & last;; place = place + 1 & last)
            if (numbers[place] == 0 || All[numbers[place] - 1].Equals(corner)) return ref numbers[place];
    }

    void Grow()
    {
        numbers = new int[Math.Max(Smallest, 2 * numbers.Length)];
        for (var i = 0; i < corners.Count; i++) Find(All[i]) = i + 1;
    }
}
