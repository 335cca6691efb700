using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Client.Gallery.Worlds;
using Draskel.Engine.Models;
using Draskel.Engine.Pictures;
using Draskel.Engine.Rendering;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Raylib_cs;

namespace Draskel.Client.Gallery;

/// <summary>Draws a scene: its world first, the interface over it.</summary>
internal sealed class SceneRenderer : IDisposable
{
    private readonly Scene _scene;
    private readonly MeshLibrary _meshes;
    private readonly Stage _stage;
    private readonly WorldRenderer _renderer;
    private readonly World? _world;
    private readonly ModelPictures _models;
    private readonly MapPictures _maps;
    private readonly PrerenderedPictures _finished;
    private readonly PictureSheet _pictures;
    private readonly GlyphAtlas _glyphs = new();

    public SceneRenderer(Scene scene, Quality quality)
    {
        _scene = scene;
        _meshes = new(quality);
        _stage = new(_meshes);
        _renderer = new(quality);
        _models = new(_meshes);
        _maps = new(_models);
        _finished = new(_maps);
        _pictures = new(_finished);
        Paint = new(_glyphs, _pictures);
        _world = scene.OpenWorld(_stage, _meshes);
        _world?.Build();
    }

    public Painter Paint { get; }

    /// <summary>How many draw calls and triangles the world took in the last frame.</summary>
    public DrawCount WorldCount => _world is null ? default : _renderer.Count;

    /// <summary>Prepares the pictures and shadows of a frame. Must be called first in each frame, before the caller opens a render target: this method opens
    /// others, and they can't be nested.</summary>
    public void Prepare(float time)
    {
        _pictures.Update();
        if (_world is null) return;
        _stage.Aspect = _scene.Canvas.Width / _scene.Canvas.Height;
        _stage.BeginFrame();
        _world.Draw(time);
        _renderer.DrawShadows(_stage);
    }

    public void DrawWorld()
    {
        if (_world is null) Raylib.ClearBackground(Theme.Ink);
        else _renderer.Draw(_stage);
    }

    /// <summary>Draws the scene's interface. <c>size</c>: the render target's size in pixels. A model's picture is missing in the first frame that needs
    /// it.</summary>
    public void DrawInterface(Vector2 size, float time)
    {
        Paint.Begin(size, size.Y / _scene.Canvas.Height);
        _scene.Draw(Paint, time);
        Paint.End();
    }

    public void Dispose()
    {
        Paint.Dispose();
        _glyphs.Dispose();
        _pictures.Dispose();
        _finished.Dispose();
        _maps.Dispose();
        _models.Dispose();
        _renderer.Dispose();
        _stage.Dispose();
        _meshes.Dispose();
    }
}
