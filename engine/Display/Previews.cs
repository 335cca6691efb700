using System.Numerics;
using Draskel.Engine.Models;
using Draskel.Engine.Rendering;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>Draws the previews of characters. Each preview has a camera of its own, which draws into a texture (its <c>Target</c>) instead of the
/// window.</summary>
sealed class Previews(MeshLibrary meshes) : IDisposable
{
    /// <summary>Without a graphics card, previews with more pixels than this keep their jagged edges: smooth edges take four times as many pixels.</summary>
    const int MostSmoothPixels = 400_000;

    readonly Lazy<WorldRenderer> renderer = new(static () => new(FrameOutput.Quality with { SunMapSize = 1024 }));
    readonly Stage stage = new(meshes) { Lighting = Lighting.Wardrobe, ShadowWidth = 8 };
    RenderTexture2D large;

    public void Draw()
    {
        foreach (var camera in VisibleObjects.Cameras)
            if (camera.Target is { } target) Draw(camera, target.OnCard());
    }

    public void Dispose()
    {
        Raylib.UnloadRenderTexture(large);
        if (renderer.IsValueCreated) renderer.Value.Dispose();
        stage.Dispose();
    }

    void Draw(Camera camera, RenderTexture2D target)
    {
        stage.BeginFrame();
        stage.Aspect = camera.Aspect;
        stage.Camera = camera.Drawing;
        stage.ShadowCenter = Middle(camera.Mask) ?? stage.Camera.Target;

        // The sun turns with the camera: the light always comes from the same side of the picture.
        var ahead = Vector3.Normalize(stage.Camera.Target - stage.Camera.Position) with { Y = 0 };
        var sun = stage.Lighting.TowardsSun;
        stage.TowardsSun = Vector3.Normalize(Vector3.Cross(ahead, Vector3.UnitY) * sun.X + Vector3.UnitY * sun.Y - ahead * sun.Z);

        StageFiller.Models(stage, camera.Mask, map: null);
        StageFiller.Effects(stage, camera.Mask);
        renderer.Value.DrawShadows(stage);
        Raylib.BeginTextureMode(Large(target));
        renderer.Value.Draw(stage);
        Raylib.EndTextureMode();
        Shrink(target);
    }

    /// <summary>Returns a larger target to draw the preview in, usually twice as wide and high: shrinking its picture smooths the edges.</summary>
    RenderTexture2D Large(RenderTexture2D target)
    {
        var (width, height) = (target.Texture.Width, target.Texture.Height);
        if (FrameOutput.Quality.SmoothEdges || width * height <= MostSmoothPixels) (width, height) = (2 * width, 2 * height);
        if (large.Texture.Width == width && large.Texture.Height == height) return large;
        Raylib.UnloadRenderTexture(large);
        large = Raylib.LoadRenderTexture(width, height);
        Raylib.SetTextureFilter(large.Texture, TextureFilter.Bilinear);
        return large;
    }

    void Shrink(RenderTexture2D target)
    {
        Raylib.BeginTextureMode(target);
        Raylib.ClearBackground(Color.Blank);
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        Raylib.DrawTexturePro(large.Texture, new(0, 0, large.Texture.Width, -large.Texture.Height),
            new(0, 0, target.Texture.Width, target.Texture.Height), default, 0, Color.White);
        Rlgl.SetBlendMode(BlendMode.Alpha);
        Raylib.EndTextureMode();
    }

    /// <summary>The middle of all that the camera may draw.</summary>
    static Vector3? Middle(int mask)
    {
        Bounds? all = null;
        foreach (var model in VisibleObjects.Renderers)
            if ((mask >> model.Node.Layer & 1) != 0) all = all?.Around(model.Bounds) ?? model.Bounds;
        return all is { } box ? AxisConversion.Of(box.Centre) : null;
    }
}
