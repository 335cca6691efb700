using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Draskel.Engine.Rendering;

internal static partial class Framebuffers
{
    public const int Colors = 0x4000, Depth = 0x100;

    private const uint Read = 0x8CA8, Draw = 0x8CA9;

    /// <summary>The width and height of the open target for the library's own flat shapes. They are its pixels, except in a window on macOS, where the library
    /// counts the system's points, and a point may be several pixels wide.</summary>
    public static Vector2 OpenSize
    {
        get
        {
            // rlgl's own numbers are those of the last texture that was drawn to.
            var flat = Rlgl.GetMatrixProjection();
            return Vector2.Round(new(2 / flat.M11, -2 / flat.M22));
        }
    }

    /// <summary>A target for flat pictures: without a depth buffer, which would be as large as the picture.</summary>
    public static unsafe RenderTexture2D LoadFlat(int width, int height)
    {
        const PixelFormat format = PixelFormat.UncompressedR8G8B8A8;
        var id = Rlgl.LoadFramebuffer();
        var picture = Rlgl.LoadTexture(null, width, height, format, 1);
        Rlgl.FramebufferAttach(id, picture, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
        return new() { Id = id, Texture = new() { Id = picture, Width = width, Height = height, Mipmaps = 1, Format = format } };
    }

    /// <summary>Copies a part of one framebuffer to a place in another one. Places count from the lower left.</summary>
    public static void Copy(uint from, int fromLeft, int fromBottom, uint to, int toLeft, int toBottom, int width, int height, int buffers)
    {
        Rlgl.BindFramebuffer(Read, from);
        Rlgl.BindFramebuffer(Draw, to);
        Blit(fromLeft, fromBottom, fromLeft + width, fromBottom + height, toLeft, toBottom, toLeft + width, toBottom + height, buffers);
        Rlgl.DisableFramebuffer();
    }

    // Raylib-cs 7.0.2 binds this function without its parameters.
    [LibraryImport(Raylib.NativeLibName, EntryPoint = "rlBlitFramebuffer")]
    private static partial void Blit(int fromLeft, int fromTop, int fromRight, int fromBottom,
        int toLeft, int toTop, int toRight, int toBottom, int buffers);
}
