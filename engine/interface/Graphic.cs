using Draskel.Engine.Drawing;

namespace Draskel.Engine;

/// <summary>Something that fills its rectangle. Several on one node lie on each other, the last in front.</summary>
public abstract class Graphic : Component
{
    /// <summary>Its alpha fades all that it draws.</summary>
    public Color Color { get; set; } = Color.White;

    /// <summary>Whether fingers hit it.</summary>
    public bool HitTarget { get; set; } = true;

    public UiRect Rectangle => (UiRect)Node;

    /// <summary>How many pixels one canvas unit of this graphic had in the last picture.</summary>
    internal float ShownScale { get; set; }

    /// <summary>How far this graphic moves the things on it, in canvas units with y down.</summary>
    internal virtual System.Numerics.Vector2 ContentShift => default;

    /// <summary>The colour without its alpha, because the painter already applies the alpha.</summary>
    protected Color Tint => Color with { A = 255 };

    /// <summary>Draws the graphic. <c>area</c>: the graphic's rectangle in the painter's units, where y runs down.</summary>
    protected internal abstract void Paint(Painter paint, Rect area);

    protected internal override void CopyFrom(Component original)
    {
        if (original is Graphic graphic) (Color, HitTarget) = (graphic.Color, graphic.HitTarget);
    }
}

/// <summary>Any drawing, as in <c>new CustomGraphic((paint, area) =&gt; Bar.Draw(paint, area, health, Theme.Danger))</c>.</summary>
public class CustomGraphic(Action<Painter, Rect> draw) : Graphic
{
    protected internal override void Paint(Painter paint, Rect area) => draw(paint, area);
}
