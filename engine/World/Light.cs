namespace Draskel.Engine;

/// A lamp, or the sun of a landscape.
public class Light : Component
{
    /// How far a lamp reaches. Zero is the sun: it shines along its node's forward, or as the landscape has it if that isn't down.
    public float Range { get; set; }

    /// One is a calm lamp, or the landscape's own sun.
    public float Intensity { get; set; } = 1;
    public Color Color { get; set; } = Color.White;

    /// A bit for each layer that it lights.
    public int Mask { get; set; } = -1;

    /// Whether the sun throws shadows. Lamps throw none.
    public bool Shadows { get; set; } = true;

    internal override void SwitchedOn() => Drawn.Lights.Add(this);
    internal override void SwitchedOff() => Drawn.Lights.Remove(this);
}
