using Draskel.Engine.Drawing;

namespace Draskel.Engine;

/// <summary>A whole texture: a preview, a photo.</summary>
public class RawImage : Graphic
{
    public Texture? Texture { get; set; }

    /// <summary>Whether the texture keeps its shape and covers the whole rectangle, beyond some of its edges. False: it is squeezed into the
    /// rectangle.</summary>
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

/// <summary>A picture of the shared sheet. Without a sprite, it is a plain area of its colour.</summary>
public class Image : Graphic
{
    public Sprite? Sprite { get; set; }

    /// <summary>Colours from left to right. If <c>GradientVertical</c> is true, they run from top to bottom.</summary>
    public ColorGradient? Gradient { get; set; }
    public bool GradientVertical { get; set; }

    protected internal override void Paint(Painter paint, Rect area)
    {
        if (Sprite == null) paint.Fill(area, 0, Colors);
        else if (Sprite.Codepoint == 0) paint.Picture(Sprite.Name, area, Tint);
        else paint.Icon(Sprite.Codepoint, MathF.Min(area.Width, area.Height), area.Centre, Colors);
    }

    protected internal override void CopyFrom(Component original)
    {
        base.CopyFrom(original);
        if (original is Image image) (Sprite, Gradient) = (image.Sprite, image.Gradient);
    }

    private Ramp Colors => Gradient is { } gradient ? new Ramp(gradient.From, gradient.To, IsAcross: !GradientVertical) : Tint;
}
