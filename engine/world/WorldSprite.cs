using System.Numerics;
using Draskel.Engine.Drawing;

namespace Draskel.Engine;

/// <summary>A picture that stands in the world, as large as its node's scale, turned to the camera.</summary>
public class WorldSprite : Component
{
    // Pictures are made for this size and then scaled. Otherwise, a moving camera would ask for new ones all the time.
    private const float Drawn = 96;

    public Sprite? Sprite { get; set; }
    public Color Color { get; set; } = Color.White;

    internal static List<WorldSprite> All { get; } = [];

    /// <summary>Draws all pictures that stand in the world, below all canvases.</summary>
    internal static void DrawAll(Painter paint)
    {
        if (CameraRig.Game.OrNone() is not { } camera) return;
        foreach (var sprite in All)
            if ((camera.Mask >> sprite.Node.Layer & 1) != 0) sprite.Draw(paint, camera);
        paint.Unplace();
    }

    internal override void SwitchedOn() => All.Add(this);
    internal override void SwitchedOff() => All.Remove(this);

    private void Draw(Painter paint, Camera camera)
    {
        Vector3 middle = camera.ToViewport(Node.Position), top = camera.ToViewport(Node.Position + camera.Node.Up * Node.Scale.Y);
        if (Sprite == null || middle.Z <= 0) return;
        var at = new Vector2(middle.X, 1 - middle.Y) * Device.Window;
        var size = (top.Y - middle.Y) * Device.Window.Y / Drawn;
        paint.Place(Matrix3x2.CreateScale(size) * Matrix3x2.CreateTranslation(at), isCrisp: false, Color.A / 255f, clip: null);
        var area = Rect.Around(Vector2.Zero, Drawn);
        if (Sprite.Codepoint == 0) paint.Picture(Sprite.Name, area, Color with { A = 255 });
        else paint.Icon(Sprite.Codepoint, Drawn, Vector2.Zero, Color with { A = 255 });
    }
}
