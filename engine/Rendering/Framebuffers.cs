using System.Runtime.InteropServices;
using Raylib_cs;

namespace Draskel.Engine.Rendering;

static partial class Framebuffers
{
    public const int Colors = 0x4000, Distances = 0x100;

    const uint Read = 0x8CA8, Draw = 0x8CA9;

    /// Copies a part of one to another place in the other. Places count from the lower left.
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
