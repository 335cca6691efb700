namespace Draskel.Engine;

/// Draws a model at its node. Material i belongs to part i of the mesh; a part without one isn't drawn.
public class Renderer : Component
{
    public Mesh? Mesh { get; set; }

    /// Its own copies, made on first read. The array is a copy too: set it to change what is drawn.
    public Material[] Materials { get; set; } = [];

    /// The same without making copies.
    public Material[] SharedMaterials { get; set; } = [];
    public bool CastShadows { get; set; } = true;

    /// In the world.
    public Bounds Bounds => default;
}
