namespace Draskel.Engine;

/// Something that fills its rectangle.
public abstract class Graphic : Component
{
    public Color Color { get; set; } = Color.White;

    /// Whether fingers hit it.
    public bool HitTarget { get; set; } = true;
}

/// A whole texture: a preview, a photo.
public class RawImage : Graphic
{
    public Texture? Texture { get; set; }
}

public enum FillKind { None, Horizontal, Vertical, Radial }

/// A picture of the sheet, whole or filled in part.
public class Image : Graphic
{
    public Sprite? Sprite { get; set; }

    /// From 0 to 1; what is no number counts as 0.
    public float Fill { get; set; } = 1;
    public FillKind Kind { get; set; }
    public ColorGradient? Gradient { get; set; }
    public bool GradientVertical { get; set; }
}
