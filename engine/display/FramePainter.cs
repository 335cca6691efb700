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
    private readonly MeshLibrary _meshes = new(FrameOutput.Quality);

    /// <summary>The meshes for pictures in the interface, with all details: each picture is drawn only once and seen from nearby.</summary>
    private readonly MeshLibrary _finest = new(Quality.Full);
    private readonly WorldView _world;
    private readonly Previews _previews;
    private readonly ModelPictures _models;
    private readonly MapPictures _maps;
    private readonly PrerenderedPictures _finished;
    private readonly UiModelPictures _uiModels;
    private readonly PictureSheet _pictures;
    private readonly GlyphAtlas _glyphs = new();
    private readonly Painter _paint;
    private readonly List<RenderTexture> _copies = [];
    private readonly Lazy<Upscaler> _upscaler = new(static () => new());
    private readonly ScreenCrossfade _crossfade = new();
    private RenderTexture2D _scaled;
    private MultisampledTarget? _smooth;
    private bool _isScaled, _remembers;

    public FramePainter()
    {
        _world = new(_meshes);
        _previews = new(_meshes);
        _models = new(_finest);
        _maps = new(_models);
        _finished = new(_maps);
        _uiModels = new(_meshes, _finished);
        _pictures = new(_uiModels);
        _paint = new(_glyphs, _pictures);
    }

    /// <summary>How much the graphics card had to draw for the world in the last frame.</summary>
    public DrawCount WorldCount => _world.Count;
    public int InterfaceDraws => _paint.DrawCalls;

    /// <summary>Copies the next picture of the world into this texture.</summary>
    public void Copy(RenderTexture picture) => _copies.Add(picture);

    /// <summary>Makes a picture for the interface in one of the next frames that have time for it.</summary>
    public void Preload(string picture, int width, int height) => _pictures.Preload(picture, width, height);

    /// <summary>Keeps the next picture, from which <c>Dissolve</c> can fade. Call it when a button is pressed, as that may open a page. With a graphics card
    /// nothing is kept: <c>Dissolve</c> draws the old picture once more.</summary>
    public void Remember() => _remembers = !FrameOutput.Quality.SmoothEdges;

    /// <summary>Fades out the picture that the player sees now, over the next ones.</summary>
    public void Dissolve(float seconds)
    {
        var size = Device.Window;

        // Without a graphics card, drawing the world once more would make the player wait.
        if (FrameOutput.IsWorldSeen && !FrameOutput.Quality.SmoothEdges) _crossfade.Fade(size, seconds, draw: null);
        else _crossfade.Fade(size, seconds, picture =>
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
        if (_pictures.IsMissingSome)
        {
            // Pictures that the interface shows for the first time must be there at once. Otherwise, their places would flash.
            _pictures.Update();
            DrawInto(target, size);
        }
        if (_remembers) _crossfade.Remember(size, target?.Id ?? 0);
        _remembers = false;
        DebugLabels.Clear();
    }

    /// <summary>Forgets what was only meant for the next frame, as nobody sees that frame.</summary>
    public void Skip()
    {
        _copies.Clear();
        _remembers = false;
        DebugLabels.Clear();
    }

    private void DrawInto(RenderTexture2D? target, Vector2 size)
    {
        if (target is { } open) Raylib.BeginTextureMode(open);
        Draw(size);
        if (target != null) Raylib.EndTextureMode();
    }

    /// <summary>Draws everything that needs a render target of its own, before the window is drawn.</summary>
    private void Prepare(Vector2 size)
    {
        _pictures.Update();
        _previews.Draw();
        PrepareWorld(size);
    }

    private void PrepareWorld(Vector2 size)
    {
        if (!CameraRig.HasGame || !FrameOutput.IsWorldSeen && _copies.Count == 0) return;
        _world.Prepare(CameraRig.Game);
        _isScaled = _copies.Count > 0 || FrameOutput.Scale != 1;
        if (!_isScaled)
        {
            // The world is drawn straight into the window, so the target for a scaled world is freed: it may take hundreds of megabytes.
            FreeScaled();
            return;
        }

        Resize(Vector2.Max(Vector2.One, Vector2.Round(size * FrameOutput.Scale)));
        if (_smooth == null) Raylib.BeginTextureMode(_scaled);
        else _smooth.Begin();
        _world.Draw();
        if (_smooth == null) Raylib.EndTextureMode();
        else _smooth.End(_scaled);
        foreach (var copy in _copies) Paste(copy);
        _copies.Clear();
    }

    private void Draw(Vector2 size)
    {
        if (!CameraRig.HasGame || !FrameOutput.IsWorldSeen) Raylib.ClearBackground(Color.Black);
        else if (_isScaled) Paste();
        else _world.Draw();
        _paint.Begin(size, MathF.Min(size.X / 1920, size.Y / 1080));
        if (FrameOutput.AreWordsSeen) WorldSprite.DrawAll(_paint);
        CanvasPainter.Draw(_paint);
        DebugLabels.Draw(_paint);
        _paint.End();
        _crossfade.Draw();
    }

    public void Dispose()
    {
        FreeScaled();
        _crossfade.Dispose();
        if (_upscaler.IsValueCreated) _upscaler.Value.Dispose();
        _paint.Dispose();
        _glyphs.Dispose();
        _pictures.Dispose();
        _uiModels.Dispose();
        _finished.Dispose();
        _maps.Dispose();
        _models.Dispose();
        _previews.Dispose();
        _world.Dispose();
        _meshes.Dispose();
        _finest.Dispose();
    }

    private void Paste(RenderTexture copy)
    {
        Raylib.BeginTextureMode(copy.OnCard());
        Paste();
        Raylib.EndTextureMode();
    }

    private void Paste() => _upscaler.Value.Draw(_scaled.Texture);

    private void Resize(Vector2 size)
    {
        if (_scaled.Id != 0 && _scaled.Texture.Width == (int)size.X && _scaled.Texture.Height == (int)size.Y) return;
        FreeScaled();
        _scaled = Raylib.LoadRenderTexture((int)size.X, (int)size.Y);
        Raylib.SetTextureFilter(_scaled.Texture, TextureFilter.Bilinear);
        Raylib.SetTextureWrap(_scaled.Texture, TextureWrap.Clamp);

        // A picture that is larger than the window needs no multisampling: shrinking it smooths its edges as well.
        _smooth = FrameOutput.Quality.SmoothEdges && FrameOutput.Scale <= 1 ? MultisampledTarget.TryMake((int)size.X, (int)size.Y) : null;
    }

    private void FreeScaled()
    {
        if (_scaled.Id != 0) Raylib.UnloadRenderTexture(_scaled);
        _smooth?.Dispose();
        _scaled = default;
        _smooth = null;
    }
}
