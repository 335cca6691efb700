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
sealed class SceneRenderer : IDisposable
{
    readonly Scene scene;
    readonly MeshLibrary meshes;
    readonly Stage stage;
    readonly WorldRenderer renderer;
    readonly World? world;
    readonly ModelPictures models;
    readonly MapPictures maps;
    readonly PrerenderedPictures finished;
    readonly PictureSheet pictures;
    readonly GlyphAtlas glyphs = new();

    public SceneRenderer(Scene scene, Quality quality)
    {
        this.scene = scene;
        meshes = new(quality);
        stage = new(meshes);
        renderer = new(quality);
        models = new(meshes);
        maps = new(models);
        finished = new(maps);
        pictures = new(finished);
        Paint = new(glyphs, pictures);
        world = scene.OpenWorld(stage, meshes);
        world?.Build();
    }

    public Painter Paint { get; }

    /// <summary>How many draw calls and triangles the world took in the last frame.</summary>
    public DrawCount WorldCount => world is null ? default : renderer.Count;

    /// <summary>Prepares the pictures and shadows of a frame. Must be called first in each frame, before the caller opens a render target: this method opens
    /// others, and they can't be nested.</summary>
    public void Prepare(float time)
    {
        pictures.Update();
        if (world is null) return;
        stage.Aspect = scene.Canvas.Width / scene.Canvas.Height;
        stage.BeginFrame();
        world.Draw(time);
        renderer.DrawShadows(stage);
    }

    public void DrawWorld()
    {
        if (world is null) Raylib.ClearBackground(Theme.Ink);
        else renderer.Draw(stage);
    }

    /// <summary>Draws the scene's interface. <c>size</c>: the render target's size in pixels. A model's picture is missing in the first frame that needs
    /// it.</summary>
    public void DrawInterface(Vector2 size, float time)
    {
        Paint.Begin(size, size.Y / scene.Canvas.Height);
        scene.Draw(Paint, time);
        Paint.End();
    }

    public void Dispose()
    {
        Paint.Dispose();
        glyphs.Dispose();
        pictures.Dispose();
        finished.Dispose();
        maps.Dispose();
        models.Dispose();
        renderer.Dispose();
        stage.Dispose();
        meshes.Dispose();
    }
}
