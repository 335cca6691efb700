namespace Draskel.Engine;

/// <summary>A line around models.</summary>
public class Outline : Component
{
    // How thick the line is if `Width` is 1, in units of the world. Things that the player can use have a `Width` of 2, which is a few pixels on the screen.
    internal const float Step = .0225f;

    public Color Color { get; set; } = Color.White;
    public float Width { get; set; } = 2;
    public List<Renderer> Renderers { get; set; } = [];

    internal override void SwitchedOn() => VisibleObjects.Outlines.Add(this);
    internal override void SwitchedOff() => VisibleObjects.Outlines.Remove(this);
}
