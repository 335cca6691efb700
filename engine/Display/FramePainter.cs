using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Models;
using Draskel.Engine.Pictures;
using Draskel.Engine.Rendering;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>Draws a frame: previews first, then the world and the interface over it.</summary>
public sealed class FramePainter : IDisposable
{
    readonly MeshLibrary meshes = new(FrameOutput.Quality);

    /// <summary>The meshes for pictures in the interface, with all details: each picture is drawn only once and seen from nearby.</summary>
    readonly MeshLibrary finest = new(Quality.Full);
    readonly WorldView world;
    readonly Previews previews;
    readonly ModelPictures models;
    readonly MapPictures maps;
    readonly PrerenderedPictures finished;
    readonly UiModelPictures uiModels;
    readonly PictureSheet pictures;
    readonly GlyphAtlas glyphs = new();
    readonly Painter paint;
    readonly List<RenderTexture> copies = [];
    readonly Lazy<Upscaler> upscaler = new(static () => new());
    readonly ScreenCrossfade crossfade = new();
    RenderTexture2D scaled;
    MultisampledTarget? smooth;
    bool isScaled, remembers;

    public FramePainter()
    {
        world = new(meshes);
        previews = new(meshes);
        models = new(finest);
        maps = new(models);
        finished = new(maps);
        uiModels = new(meshes, finished);
        pictures = new(uiModels);
        paint = new(glyphs, pictures);
    }

    /// <summary>How much the graphics card had to draw for the world in the last frame.</summary>
    public DrawCount WorldCount => world.Count;
    public int InterfaceDraws => paint.DrawCalls;

    /// <summary>Copies the next picture of the world into this texture.</summary>
    public void Copy(RenderTexture picture) => copies.Add(picture);

    /// <summary>Makes a picture for the interface in one of the next frames that have time for it.</summary>
    public void Preload(string picture, int width, int height) => pictures.Preload(picture, width, height);

    /// <summary>Keeps the next picture, from which <c>Dissolve</c> can fade. Call it when a button is pressed, as that may open a page. With a graphics card
    /// nothing is kept: <c>Dissolve</c> draws the old picture once more.</summary>
    public void Remember() => remembers = !FrameOutput.Quality.SmoothEdges;

    /// <summary>Fades out the picture that the player sees now, over the next ones.</summary>
    public void Dissolve(float seconds)
    {
        var size = Device.Window;

        // Without a graphics card, drawing the world once more would make the player wait.
        if (FrameOutput.IsWorldSeen && !FrameOutput.Quality.SmoothEdges) crossfade.Fade(size, seconds, draw: null);
        else crossfade.Fade(size, seconds, picture =>
        {
            PrepareWorld(size);
            DrawInto(picture, size);
        });
    }

    /// <summary>Draws a frame into <c>target</c>. Null: into the window.</summary>
    public void Frame(Vector2 size, RenderTexture2D? target = null)
    {
        Prepare(size);
        DrawInto(target, size);
        if (pictures.IsMissingSome)
        {
            // Pictures that the interface shows for the first time must be there at once. Otherwise, their places would flash.
            pictures.Update();
            DrawInto(target, size);
        }
        if (remembers) crossfade.Remember(size, target?.Id ?? 0);
        remembers = false;
        DebugLabels.Clear();
    }

    void DrawInto(RenderTexture2D? target, Vector2 size)
    {
        if (target is { } open) Raylib.BeginTextureMode(open);
        Draw(size);
        if (target != null) Raylib.EndTextureMode();
    }

    /// <summary>Draws everything that needs a render target of its own, before the window is drawn.</summary>
    void Prepare(Vector2 size)
    {
        pictures.Update();
        previews.Draw();
        PrepareWorld(size);
    }

    void PrepareWorld(Vector2 size)
    {
        if (!CameraRig.HasGame || !FrameOutput.IsWorldSeen && copies.Count == 0) return;
        world.Prepare(CameraRig.Game);
        isScaled = copies.Count > 0 || FrameOutput.Scale != 1;
        if (!isScaled)
        {
            // The world is drawn straight into the window, so the target for a scaled world is freed: it may take hundreds of megabytes.
            FreeScaled();
            return;
        }

        Resize(Vector2.Max(Vector2.One, Vector2.Round(size * FrameOutput.Scale)));
        if (smooth == null) Raylib.BeginTextureMode(scaled);
        else smooth.Begin();
        world.Draw();
        if (smooth == null) Raylib.EndTextureMode();
        else smooth.End(scaled);
        foreach (var copy in copies) Paste(copy);
        copies.Clear();
    }

    void Draw(Vector2 size)
    {
        if (!CameraRig.HasGame || !FrameOutput.IsWorldSeen) Raylib.ClearBackground(Color.Black);
        else if (isScaled) Paste(size);
        else world.Draw();
        paint.Begin(size, MathF.Min(size.X / 1920, size.Y / 1080));
        if (FrameOutput.AreWordsSeen) WorldSprite.DrawAll(paint);
        CanvasPainter.Draw(paint);
        DebugLabels.Draw(paint);
        paint.End();
        crossfade.Draw(size);
    }

    public void Dispose()
    {
        FreeScaled();
        crossfade.Dispose();
        if (upscaler.IsValueCreated) upscaler.Value.Dispose();
        paint.Dispose();
        glyphs.Dispose();
        pictures.Dispose();
        uiModels.Dispose();
        finished.Dispose();
        maps.Dispose();
        models.Dispose();
        previews.Dispose();
        world.Dispose();
        meshes.Dispose();
        finest.Dispose();
    }

    void Paste(RenderTexture copy)
    {
        Raylib.BeginTextureMode(copy.OnCard());
        Paste(new Vector2(copy.Width, copy.Height));
        Raylib.EndTextureMode();
    }

    void Paste(Vector2 size) => upscaler.Value.Draw(scaled.Texture, size);

    void Resize(Vector2 size)
    {
        if (scaled.Id != 0 && scaled.Texture.Width == (int)size.X && scaled.Texture.Height == (int)size.Y) return;
        FreeScaled();
        scaled = Raylib.LoadRenderTexture((int)size.X, (int)size.Y);
        Raylib.SetTextureFilter(scaled.Texture, TextureFilter.Bilinear);
        Raylib.SetTextureWrap(scaled.Texture, TextureWrap.Clamp);

        // A picture that is larger than the window needs no multisampling: shrinking it smooths its edges as well.
        smooth = FrameOutput.Quality.SmoothEdges && FrameOutput.Scale <= 1 ? MultisampledTarget.TryMake((int)size.X, (int)size.Y) : null;
    }

    void FreeScaled()
    {
        if (scaled.Id != 0) Raylib.UnloadRenderTexture(scaled);
        smooth?.Dispose();
        scaled = default;
        smooth = null;
    }
}
