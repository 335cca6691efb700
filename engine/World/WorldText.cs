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

    /// In pixels of this frame.
    static readonly List<Rect> rooms = [];

    public WorldText() => Wraps = false;

    /// What must be readable at any moment keeps other words of the world out of here: around its middle, in points. Empty: they may cover it.
    public Rect Room { get; init; }

    /// Below all canvases.
    internal static void DrawAll(Painter paint)
    {
        rooms.Clear();
        if (CameraRig.Game.OrNone() is not { } camera) return;
        foreach (var text in all)
        {
            if (text.Room.Width <= 0 || text.PlaceFor(camera) is not { M11: var scale, Translation: var at }) continue;
            rooms.Add(new(at.X + scale * text.Room.X, at.Y + scale * text.Room.Y, scale * text.Room.Width, scale * text.Room.Height));
        }
        foreach (var text in all)
            if (text.PlaceFor(camera) is { } place && (text.Room.Width > 0 || RoomAt(place.Translation) == null)) text.Draw(paint, place);
    }

    /// Such words stand before that place, so that nothing else may be drawn there.
    public static bool IsKeptClear(Vector3 place) =>
        rooms.Count > 0 && UiCamera.IsSeen(CameraRig.Game, place, out var at) && RoomAt(new(at.X, Device.Window.Y - at.Y)) != null;

    /// The one that this pixel lies in, or would come into by rising so far.
    internal static Rect? RoomAt(Vector2 pixel, float rise = 0)
    {
        foreach (var room in rooms)
            if ((room with { Height = room.Height + rise }).Contains(pixel)) return room;
        return null;
    }

    internal override void SwitchedOn()
    {
        base.SwitchedOn();
        all.Add(this);
    }

    internal override void SwitchedOff() => all.Remove(this);

    /// From points to pixels. None: that camera doesn't see it.
    Matrix3x2? PlaceFor(Camera camera)
    {
        var point = camera.Node.Up * (Node.Scale.Y * UnitsPerPoint);
        if ((camera.Mask >> Node.Layer & 1) == 0 || !UiCamera.IsSeen(camera, Node.Position, out var at)
            || !UiCamera.IsSeen(camera, Node.Position + point, out var above)) return null;
        return Matrix3x2.CreateScale(above.Y - at.Y) * Matrix3x2.CreateTranslation(at.X, Device.Window.Y - at.Y);
    }

    void Draw(Painter paint, Matrix3x2 place)
    {
        paint.Place(place, isCrisp: false, Color.A / 255f, clip: null);

        // Nobody knows on what ground it will stand.
        var (color, isGraded) = (Color, GradientOn);
        (Color, GradientOn) = (Theme.Outline, false);
        foreach (var offset in outline) Paint(paint, middle.Moved(offset.X * FontSize, offset.Y * FontSize));
        (Color, GradientOn) = (color, isGraded);
        Paint(paint, middle);
    }
}
