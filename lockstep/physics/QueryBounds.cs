using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Draskel.Lockstep;

/// <summary>The bounds of a query on the ground. Each is stored four times, to compare it with four colliders at once.</summary>
internal readonly struct QueryBounds
{
    /// <summary>The bounds are rounded to 12 fraction bits. Those of colliders are rounded in the same way, so colliders that overlap the query are never
    /// missed.</summary>
    private const int Coarser = Fixed.FractionBits - 12;

    public readonly Vector128<int> MinX;
    public readonly Vector128<int> MaxX;
    public readonly Vector128<int> MinZ;
    public readonly Vector128<int> MaxZ;

    /// <summary>The upright box around a line between two points and all that is as near to it as the given distance.</summary>
    public QueryBounds(FixedVector3 from, FixedVector3 to, Fixed distance)
    {
        MinX = Vector128.Create(Coarse(Math.Min(from.X.Raw, to.X.Raw) - distance.Raw));
        MaxX = Vector128.Create(Coarse(Math.Max(from.X.Raw, to.X.Raw) + distance.Raw));
        MinZ = Vector128.Create(Coarse(Math.Min(from.Z.Raw, to.Z.Raw) - distance.Raw));
        MaxZ = Vector128.Create(Coarse(Math.Max(from.Z.Raw, to.Z.Raw) + distance.Raw));
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static int Coarse(long raw) => (int)Math.Clamp(raw >> Coarser, int.MinValue, int.MaxValue);
}
