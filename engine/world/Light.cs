namespace Draskel.Engine;

/// <summary>A lamp, or the sun of a landscape.</summary>
public class Light : Component
{
    /// <summary>How far a lamp reaches. 0: the light is the sun. It shines in its node's forward direction if this points down, or else as the landscape
    /// says.</summary>
    public float Range { get; set; }

    /// <summary>1: as bright as a calm lamp, or as the landscape's own sun.</summary>
    public float Intensity { get; set; } = 1;
    public Color Color { get; set; } = Color.White;

    /// <summary>One bit for each layer. The light counts for a camera that draws at least one of these layers.</summary>
    public int Mask { get; set; } = -1;

    /// <summary>Whether the sun throws shadows. Lamps throw none.</summary>
    public bool Shadows { get; set; } = true;

    internal override void SwitchedOn() => VisibleObjects.Lights.Add(this);
    internal override void SwitchedOff() => VisibleObjects.Lights.Remove(this);
}
