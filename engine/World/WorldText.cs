using System.Numerics;

namespace Draskel.Engine;

/// Text that stands in the world: one point is a tenth of a unit.
public class WorldText : Text;

/// Rises, fades and ends by itself. Pooled: spawning takes a free copy of this template.
public class FloatingText : Component
{
    public string Top { get; set; } = "";
    public string Bottom { get; set; } = "";
    public TextGradient? Gradient { get; set; }
    public float Scale { get; set; } = 1;
    public AudioSource? Source { get; set; }
    public Clip[] Clips { get; set; } = [];

    public FloatingText Spawn(Vector3 at, object? value = null, Node? follow = null) => this;
}
