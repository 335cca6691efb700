using System.Numerics;
using Draskel.Engine.Models;
using Draskel.Engine.Rendering;
using Raylib_cs;

namespace Draskel.Engine.Pictures;

/// <summary>Takes pictures of models alone, transparent around them. They are drawn larger and shrunk, which smooths the edges.</summary>
internal sealed class ModelStudio : IDisposable
{
    private const int Oversize = 4;

    /// <summary>How many units are seen from the lower edge to the upper one. Shadows are tuned for models of about this size.</summary>
    public const float Height = 1.3f;

    /// <summary>What the camera looks at. Up here the ground no longer darkens anything.</summary>
    public static readonly Vector3 Middle = new(0, 3, 0);

    private readonly Lazy<WorldRenderer> _renderer = new(static () => new(Quality.Full with { SunMapSize = 1024 }));
    private RenderTexture2D _target;

    public ModelStudio(MeshLibrary meshes) => Stage = new(meshes)
    {
        Lighting = Lighting.Portrait, ShadowCenter = Middle, ShadowWidth = 8,
        Camera = new(Middle + Vector3.UnitZ * 20, Middle, Vector3.UnitY, Height, CameraProjection.Orthographic),
    };

    public Stage Stage { get; }

    public void Begin(int width, int height)
    {
        Stage.BeginFrame();
        Stage.Aspect = (float)width / height;
        Raylib.UnloadRenderTexture(_target);
        _target = Raylib.LoadRenderTexture(width * Oversize, height * Oversize);
    }

    /// <summary>Draws the stage. The texture stays valid until the next <c>Begin</c>.</summary>
    public Texture2D Develop()
    {
        _renderer.Value.DrawShadows(Stage);
        Raylib.BeginTextureMode(_target);
        _renderer.Value.Draw(Stage);
        Raylib.EndTextureMode();
        Raylib.GenTextureMipmaps(ref _target.Texture);
        Raylib.SetTextureFilter(_target.Texture, TextureFilter.Trilinear);
        return _target.Texture;
    }

    public void Dispose()
    {
        Raylib.UnloadRenderTexture(_target);
        if (_renderer.IsValueCreated) _renderer.Value.Dispose();
        Stage.Dispose();
    }
}
