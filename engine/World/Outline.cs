namespace Draskel.Engine;

/// A line around models. The list may change while it is off.
public class Outline : Component
{
    public Color Color { get; set; } = Color.White;
    public float Width { get; set; } = 1;
    public List<Renderer> Renderers { get; set; } = [];
}
