using System.Numerics;
using Draskel.Engine.Models;
using Draskel.Engine.Rendering;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>Draws the previews of characters. Each preview has a camera of its own, which draws into a texture (its <c>Target</c>) instead of the
/// window.</summary>
internal sealed class Previews(MeshLibrary meshes) : IDisposable
{
    /// <summary>Without a graphics card, previews with more pixels than this keep their jagged edges: smooth edges take four times as many pixels.</summary>
    private const int MostSmoothPixels = 400_000;

    private readonly Lazy<WorldRenderer> _renderer = new(static () => new(FrameOutput.Quality with { SunMapSize = 1024 }));
    private readonly Stage _stage = new(meshes) { Lighting = Lighting.Wardrobe, ShadowWidth = 8 };
    private RenderTexture2D _large;

    public void Draw()
    {
        foreach (var camera in VisibleObjects.Cameras)
            if (camera.Target is { } target) Draw(camera, target.OnCard());
    }

    public void Dispose()
    {
        Raylib.UnloadRenderTexture(_large);
        if (_renderer.IsValueCreated) _renderer.Value.Dispose();
        _stage.Dispose();
    }

    private void Draw(Camera camera, RenderTexture2D target)
    {
        _stage.BeginFrame();
        _stage.Aspect = camera.Aspect;
        _stage.Camera = camera.Drawing;
        _stage.ShadowCenter = Middle(camera.Mask) ?? _stage.Camera.Target;

        // The sun turns with the camera: the light always comes from the same side of the picture.
        var ahead = Vector3.Normalize(_stage.Camera.Target - _stage.Camera.Position) with { Y = 0 };
        var sun = _stage.Lighting.TowardsSun;
        _stage.TowardsSun = Vector3.Normalize(Vector3.Cross(ahead, Vector3.UnitY) * sun.X + Vector3.UnitY * sun.Y - ahead * sun.Z);

        StageFiller.Models(_stage, camera.Mask, map: null);
        StageFiller.Effects(_stage, camera.Mask);
        _renderer.Value.DrawShadows(_stage);
        Raylib.BeginTextureMode(Large(target));
        _renderer.Value.Draw(_stage);
        Raylib.EndTextureMode();
        Shrink(target);
    }

    /// <summary>Returns a larger target to draw the preview in, usually twice as wide and high: shrinking its picture smooths the edges.</summary>
    private RenderTexture2D Large(RenderTexture2D target)
    {
        var (width, height) = (target.Texture.Width, target.Texture.Height);
        if (FrameOutput.Quality.SmoothEdges || width * height <= MostSmoothPixels) (width, height) = (2 * width, 2 * height);
        if (_large.Texture.Width == width && _large.Texture.Height == height) return _large;
        Raylib.UnloadRenderTexture(_large);
        _large = Raylib.LoadRenderTexture(width, height);
        Raylib.SetTextureFilter(_large.Texture, TextureFilter.Bilinear);
        return _large;
    }

    private void Shrink(RenderTexture2D target)
    {
        Raylib.BeginTextureMode(target);
        Raylib.ClearBackground(Color.Blank);
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        Raylib.DrawTexturePro(_large.Texture, new(0, 0, _large.Texture.Width, -_large.Texture.Height),
            new(0, 0, target.Texture.Width, target.Texture.Height), default, 0, Color.White);
        Rlgl.SetBlendMode(BlendMode.Alpha);
        Raylib.EndTextureMode();
    }

    /// <summary>The middle of all that the camera may draw.</summary>
    private static Vector3? Middle(int mask)
    {
        Bounds? all = null;
        foreach (var model in VisibleObjects.Renderers)
            if ((mask >> model.Node.Layer & 1) != 0) all = all?.Around(model.Bounds) ?? model.Bounds;
        return all is { } box ? AxisConversion.Of(box.Centre) : null;
    }
}
