using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Draskel.Engine.Shapes;

/// <summary>Triangles of a mesh that lie near each other. <c>End</c>: the number of the first triangle after them.</summary>
public readonly record struct MeshPiece(BoundingBox Box, int End);

public sealed partial class ShapeBuilder
{
    private readonly List<MeshPiece> _pieces = [];

    /// <summary>Makes one piece of everything that was added since the last one.</summary>
    public void EndPiece()
    {
        var begin = _pieces.Count == 0 ? 0 : _pieces[^1].End;
        if (begin == TriangleCount) return;
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var corner in CollectionsMarshal.AsSpan(_indices)[(3 * begin)..])
        {
            var at = _vertices.All[corner].Position;
            min = Vector3.Min(min, at);
            max = Vector3.Max(max, at);
        }
        _pieces.Add(new(new(min, max), TriangleCount));
    }

    /// <summary>The pieces of the whole shape. Only those that are seen have to be drawn.</summary>
    public MeshPiece[] TakePieces()
    {
        EndPiece();
        return [.. _pieces];
    }
}
