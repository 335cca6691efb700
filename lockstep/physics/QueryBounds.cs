using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Draskel.Lockstep;

/// <summary>What a query covers of the ground, each side repeated so that four colliders are compared at once.</summary>
internal readonly struct QueryBounds
{
    /// <summary>Sides have 12 fraction bits here. All are rounded alike, so what overlaps never seems apart.</summary>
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
