using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Engine;

/// Text that stands in the world, turned to the camera: one point is a tenth of a unit.
public class WorldText : Text
{
    const float UnitsPerPoint = .1f;

    // As shares of the font size: a line all around, and more below.
    static readonly Vector2[] outline = [new(-.06f, 0), new(.06f, 0), new(0, -.06f), new(-.04f, .04f), new(.04f, .04f), new(0, .1f)];

    // Lines are never broken: the area only says where their middle is.
    static readonly Rect middle = Rect.Around(Vector2.Zero, 1);

    static readonly List<WorldText> all = [];

    public WorldText() => Wraps = false;

    /// Below all canvases.
    internal static void DrawAll(Painter paint)
    {
        if (CameraRig.Game.OrNone() is not { } camera) return;
        foreach (var text in all)
            if ((camera.Mask >> text.Node.Layer & 1) != 0) text.Draw(paint, camera);
    }

    internal override void SwitchedOn()
    {
        base.SwitchedOn();
        all.Add(this);
    }

    internal override void SwitchedOff() => all.Remove(this);

    void Draw(Painter paint, Camera camera)
    {
        var point = camera.Node.Up * (Node.Scale.Y * UnitsPerPoint);
        if (!UiCamera.IsSeen(camera, Node.Position, out var at) || !UiCamera.IsSeen(camera, Node.Position + point, out var above)) return;
        var place = Matrix3x2.CreateScale(above.Y - at.Y) * Matrix3x2.CreateTranslation(at.X, Device.Window.Y - at.Y);
        paint.Place(place, isCrisp: false, Color.A / 255f, clip: null);

        // Nobody knows on what ground it will stand.
        var (color, isGraded) = (Color, GradientOn);
        (Color, GradientOn) = (Theme.Outline, false);
        foreach (var offset in outline) Paint(paint, middle.Moved(offset.X * FontSize, offset.Y * FontSize));
        (Color, GradientOn) = (color, isGraded);
        Paint(paint, middle);
    }
}
