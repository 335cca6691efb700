using System.Numerics;

namespace Draskel.Engine;

/// Colours along a way, from 0 to 1.
public sealed class Gradient(params Gradient.Key[] keys)
{
    public readonly record struct Key(float At, Color Color);

    public IReadOnlyList<Key> Keys => keys;
}

/// A ribbon through points.
public class Line : Component
{
    public List<Vector3> Points { get; set; } = [];

    /// Whether the points are places in the world or in the node.
    public bool World { get; set; } = true;

    /// Setting one rewrites the gradient to two keys.
    public Color Start { get; set; } = Color.White;
    public Color End { get; set; } = Color.White;
    public Gradient Gradient { get; set; } = new(new(0, Color.White), new(1, Color.White));
    public float WidthFactor { get; set; } = 1;
}

/// The way that the node has gone lately.
public class Trail : Component
{
    public bool Emitting { get; set; } = true;
    public bool DestroyWhenFaded { get; set; }
    public Material Material { get; set; } = new();

    public void Clear() { }
}
