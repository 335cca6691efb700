using Draskel.Engine.Drawing;

namespace Draskel.Engine;

/// A whole texture: a preview, a photo.
public class RawImage : Graphic
{
    public Texture? Texture { get; set; }

    /// Keeps its shape and reaches beyond the rectangle, instead of being squeezed into it.
    public bool Covers { get; set; }

    protected internal override void Paint(Painter paint, Rect area)
    {
        if (Covers && Texture != null)
        {
            var scale = MathF.Max(area.Width / Texture.Width, area.Height / Texture.Height);
            area = Rect.Around(area.Centre, Texture.Width * scale, Texture.Height * scale);
        }
        if (Texture is RenderTexture drawn) paint.Texture(drawn.OnCard().Texture, area, Tint, isUpsideDown: true);
        else if ((Texture as FileTexture)?.OnCard() is { } read) paint.Texture(read, area, Tint, isUpsideDown: false);
    }
}

public enum FillKind
{
    None,
    Horizontal,
    Vertical,

    /// For plain areas; pictures show whole.
    Radial,
}

/// A picture of the sheet, whole or filled in part. Without one it is a plain area of its colour.
public class Image : Graphic
{
    public Sprite? Sprite { get; set; }

    /// From 0 to 1, from the left, from the foot, or clockwise from the top. What is no number counts as 0.
    public float Fill { get; set => field = float.IsNaN(value) ? 0 : Math.Clamp(value, 0, 1); } = 1;
    public FillKind Kind { get; set; }

    /// From the left to the right, or from the top to the foot.
    public ColorGradient? Gradient { get; set; }
    public bool GradientVertical { get; set; }

    /// Of the corners of a plain area.
    public float Radius { get; set; }

    protected internal override void Paint(Painter paint, Rect area)
    {
        if (Kind != FillKind.None && Fill == 0) return;
        if (Sprite == null) PaintArea(paint, area);
        else if (Kind is FillKind.None or FillKind.Radial || Fill == 1) PaintSprite(paint, area);
        else
            using (paint.Clipped(Filled(area)))
                PaintSprite(paint, area);
    }

    protected internal override void CopyFrom(Component original)
    {
        base.CopyFrom(original);
        if (original is Image image) (Sprite, Fill, Gradient) = (image.Sprite, image.Fill, image.Gradient);
    }

    void PaintSprite(Painter paint, Rect area)
    {
        if (Sprite!.Codepoint == 0) paint.Picture(Sprite.Name, area, Tint);
        else paint.Icon(Sprite.Codepoint, MathF.Min(area.Width, area.Height), area.Centre, Colors);
    }

    void PaintArea(Painter paint, Rect area)
    {
        if (Kind != FillKind.Radial || Fill == 1) paint.Fill(Filled(area), Radius, Colors);
        else
        {
            var radius = MathF.Min(area.Width, area.Height) / 2;
            paint.Arc(area.Centre, radius, radius, Fill, Tint);
        }
    }

    Ramp Colors => Gradient is { } gradient ? new Ramp(gradient.From, gradient.To, IsAcross: !GradientVertical) : Tint;

    Rect Filled(Rect area) => Kind switch
    {
        FillKind.Horizontal => area with { Width = area.Width * Fill },
        FillKind.Vertical => area with { Y = area.Bottom - area.Height * Fill, Height = area.Height * Fill },
        _ => area,
    };
}
