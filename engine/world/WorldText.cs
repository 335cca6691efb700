using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Engine;

/// <summary>Text that stands in the world, turned to the camera: one point is a tenth of a unit.</summary>
public class WorldText : Text
{
    private const float UnitsPerPoint = .1f;

    // Where copies of the text are drawn as its outline, as shares of the font size: all around, and further away below.
    private static readonly Vector2[] Outline = [new(-.06f, 0), new(.06f, 0), new(0, -.06f), new(-.04f, .04f), new(.04f, .04f), new(0, .1f)];

    // The area that the text is written into. Only its middle matters, because lines are never broken.
    private static readonly Rect Middle = Rect.Around(Vector2.Zero, 1);

    private static readonly List<WorldText> All = [];

    /// <summary>The <c>Room</c> of each text that is seen, in pixels of this frame.</summary>
    private static readonly List<Rect> Rooms = [];

    public WorldText() => Wraps = false;

    /// <summary>For a text that must always be readable: the area around its middle that other texts of the world keep clear, in points. Empty: other texts may
    /// cover it.</summary>
    public Rect Room { get; init; }

    /// <summary>Draws the texts that stand in the world, below all canvases. A text without a <c>Room</c> is left out if its middle lies in that of another
    /// text.</summary>
    internal static void DrawAll(Painter paint)
    {
        Rooms.Clear();
        if (CameraRig.Game.OrNone() is not { } camera) return;
        foreach (var text in All)
        {
            if (text.Room.Width <= 0 || text.PlaceFor(camera) is not { M11: var scale, Translation: var at }) continue;
            Rooms.Add(new(at.X + scale * text.Room.X, at.Y + scale * text.Room.Y, scale * text.Room.Width, scale * text.Room.Height));
        }
        foreach (var text in All)
            if (text.PlaceFor(camera) is { } place && (text.Room.Width > 0 || RoomAt(place.Translation) == null)) text.Draw(paint, place);
    }

    /// <summary>Whether a text that must always be readable stands before that place, so that nothing else may be drawn there.</summary>
    public static bool IsKeptClear(Vector3 place) =>
        Rooms.Count > 0 && UiCamera.IsSeen(CameraRig.Game, place, out var at) && RoomAt(new(at.X, Device.Window.Y - at.Y)) != null;

    /// <summary>Returns the <c>Room</c> in which this pixel lies. <c>rise</c>: a <c>Room</c> that is at most this many pixels above the pixel counts, too.
    /// Null: there is none.</summary>
    internal static Rect? RoomAt(Vector2 pixel, float rise = 0)
    {
        foreach (var room in Rooms)
            if ((room with { Height = room.Height + rise }).Contains(pixel)) return room;
        return null;
    }

    internal override void SwitchedOn()
    {
        base.SwitchedOn();
        All.Add(this);
    }

    internal override void SwitchedOff() => All.Remove(this);

    /// <summary>Returns the matrix that turns the text's points into pixels of the window. Null: the camera doesn't see the text.</summary>
    private Matrix3x2? PlaceFor(Camera camera)
    {
        var point = camera.Node.Up * (Node.Scale.Y * UnitsPerPoint);
        if ((camera.Mask >> Node.Layer & 1) == 0 || !UiCamera.IsSeen(camera, Node.Position, out var at)
            || !UiCamera.IsSeen(camera, Node.Position + point, out var above)) return null;
        return Matrix3x2.CreateScale(above.Y - at.Y) * Matrix3x2.CreateTranslation(at.X, Device.Window.Y - at.Y);
    }

    private void Draw(Painter paint, Matrix3x2 place)
    {
        paint.Place(place, isCrisp: false, Color.A / 255f, clip: null);

        // Draws the outline first. It keeps the text readable before any colour.
        var color = Color;
        var isGraded = GradientOn;
        Color = Theme.Outline;
        GradientOn = false;
        foreach (var offset in Outline) Paint(paint, Middle.Moved(offset.X * FontSize, offset.Y * FontSize));
        Color = color;
        GradientOn = isGraded;
        Paint(paint, Middle);
    }
}
