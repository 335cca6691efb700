using Draskel.Engine.Drawing;
using Draskel.Engine.Shapes;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>A stage with a camera that films figures for a picture on a screen.</summary>
public sealed class FigureStage : IDisposable
{
    /// <summary>Stages lie far below every map, where no other camera looks, and apart from each other.</summary>
    private static readonly Vector3 First = new(100, -1000, 0), Step = new(100, 0, 0);

    private static readonly Mesh Disc = Mesh.Built(static shape =>
    {
        const float radius = .56f;
        shape.Paint(0x3A4963, Gloss.Enamel).At(0, -.07f, 0).Cylinder(radius, .14f, .03f, 48);
        shape.Light(Palette.TealLight, 1.2f).At(0, -.13f, 0).Cylinder(radius + .03f, .05f, .01f, 48);
    });

    /// <summary>Where the camera stands before one figure on its disc.</summary>
    public static readonly Vector3 BeforeOne = new(0, 1.63f, -9);

    /// <summary>How many degrees each of two figures side by side is turned. At this angle, the figure's weapon stays above its disc.</summary>
    public static float Aside(WeaponView? weapon) => weapon is { IsShort: true } ? 160 : 200;

    /// <summary>For a camera that stands at <c>BeforeOne</c>: how many units of height its picture shows where the figures stand, and how high above their feet
    /// the picture's middle lies.</summary>
    private const float Seen = 3.1f, Middle = .68f;

    private static int _built;

    private readonly RawImage _picture;
    private readonly Camera _camera;

    /// <summary><c>from</c>: where the camera stands on the stage. It looks slightly down.</summary>
    public FigureStage(RawImage picture, int layer, Vector3 from)
    {
        _picture = picture;
        _camera = new() { FieldOfView = 19.5f, Mask = 1 << layer };
        Fit();
        Floor = new("Stage") { LocalPosition = First + Step * (_built++ % 8) };
        Floor.Add(new Node("Camera") { LocalPosition = from, LocalEuler = new(6, 0, 0), Components = { _camera, new FitToWindow(Fit) } });
        Scenes.Add(Floor);
    }

    public Node Floor { get; }

    /// <summary>How much of the stage's width the picture shows where the figures stand.</summary>
    public float Width => Seen * _picture.Texture!.Width / _picture.Texture.Height;

    /// <summary>Adds a disc for one figure to stand on.</summary>
    public void AddDisc(Vector3 at = default) =>
        Floor.Add(new Node("Disc") { LocalPosition = at, Components = { new Renderer { Mesh = Disc } } });

    /// <summary>Paints the light behind the picture: blue at the wall, and teal around the disc.</summary>
    public static void PaintLight(Painter paint, Rect area)
    {
        var unit = area.Height / Seen;
        var wall = area.Centre - new Vector2(0, .3f * unit);
        for (var i = 0; i < 4; i++)
            paint.Blur(Rect.Around(wall, (2.2f - .4f * i) * unit, (2.5f - .4f * i) * unit), unit, 126, Colors.Hex(0x4E7CC9).Fade(.055f));
        PaintFloorLight(paint, area, 0);
    }

    /// <summary>Paints the light around a disc. <c>aside</c>: how far the disc is from the middle.</summary>
    public static void PaintFloorLight(Painter paint, Rect area, float aside)
    {
        var unit = area.Height / Seen;
        var floor = area.Centre + new Vector2(aside, Middle + .12f) * unit;
        paint.Blur(Rect.Around(floor, 1.5f * unit, .36f * unit), .18f * unit, .26f * unit, Theme.Own.Fade(.3f));
    }

    public void Dispose()
    {
        Floor.Destroy();
        _picture.Texture?.Dispose();
        _picture.Texture = null;
    }

    /// <summary>Gives the texture as many pixels as the picture has in the window.</summary>
    private void Fit()
    {
        var pixels = _picture.Rectangle.Size * (_picture.Node.InParents<Canvas>()?.ScaleFactor ?? 1);
        var (width, height) = (Math.Max(1, (int)pixels.X), Math.Max(1, (int)pixels.Y));
        if (_picture.Texture is { } texture && (texture.Width, texture.Height) == (width, height)) return;
        _picture.Texture?.Dispose();
        _picture.Texture = _camera.Target = new(width, height);
    }

    /// <summary>Fits the texture in each frame, since the player may change the window's size while he looks at the picture.</summary>
    private sealed class FitToWindow(Action fit) : Component
    {
        protected override void OnFrame() => fit();
    }
}
