using System.Numerics;

namespace Draskel.Engine;

/// The shape of a model; its parts take one material each.
public class Mesh
{
    public Bounds Bounds { get; init; }
}

public readonly record struct Bounds(Vector3 Centre, Vector3 Size)
{
    public Vector3 Min => Centre - Size / 2;
    public Vector3 Max => Centre + Size / 2;
}
