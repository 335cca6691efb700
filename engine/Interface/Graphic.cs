using Draskel.Engine.Drawing;

namespace Draskel.Engine;

/// Something that fills its rectangle. Several on one node lie on each other, the last in front.
public abstract class Graphic : Component
{
    /// Its alpha fades all that it draws.
    public Color Color { get; set; } = Color.White;

    /// Whether fingers hit it.
    public bool HitTarget { get; set; } = true;

    public UiRect Rectangle => (UiRect)Node;

    /// Pixels for each of its units in the last picture.
    internal float ShownScale { get; set; }

    /// Moves what lies on it, in canvas units, y down.
    internal virtual System.Numerics.Vector2 ContentShift => default;

    /// The colour without its alpha, by which the painter fades already.
    protected Color Tint => Color with { A = 255 };

    /// `area`: its rectangle in the painter's units, where y runs down.
    protected internal abstract void Paint(Painter paint, Rect area);

    protected internal override void CopyFrom(Component original)
    {
        if (original is Graphic graphic) (Color, HitTarget) = (graphic.Color, graphic.HitTarget);
    }
}

/// Any drawing, as in `new Painted((paint, area) => Bar.Draw(paint, area, health, Theme.Danger))`.
public class Painted(Action<Painter, Rect> draw) : Graphic
{
    protected internal override void Paint(Painter paint, Rect area) => draw(paint, area);
}
