namespace Draskel.Engine;

/// <summary>A line around models.</summary>
public class Outline : Component
{
    // In units, for each step of `Width`. Usable things have two steps, which are a few pixels.
    internal const float Step = .0225f;

    public Color Color { get; set; } = Color.White;
    public float Width { get; set; } = 2;
    public List<Renderer> Renderers { get; set; } = [];

    internal override void SwitchedOn() => VisibleObjects.Outlines.Add(this);
    internal override void SwitchedOff() => VisibleObjects.Outlines.Remove(this);
}
