using Draskel.Engine.Rendering;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>A picture to draw into that smooths edges as the window does: each pixel is the mean of four samples.</summary>
sealed unsafe class MultisampledTarget : IDisposable
{
    // OpenGL's numbers for what the target consists of, and how many samples each pixel has.
    const int Renderbuffer = 0x8D41, FourBytes = 0x8058, Depth = 0x81A6, Samples = 4;

    static readonly string[] neededFunctions =
        ["glGenRenderbuffers", "glBindRenderbuffer", "glRenderbufferStorageMultisample", "glDeleteRenderbuffers"];

    readonly RenderTexture2D target;
    readonly uint colors;

    MultisampledTarget(int width, int height)
    {
        target.Id = Rlgl.LoadFramebuffer();
        (target.Texture.Width, target.Texture.Height) = (width, height);
        colors = Attach(FramebufferAttachType.ColorChannel0, FourBytes);
        Attach(FramebufferAttachType.Depth, Depth);
    }

    /// <summary>Null: the graphics card's driver has no such pictures.</summary>
    public static MultisampledTarget? TryMake(int width, int height)
    {
        if (!GraphicsCard.Has(neededFunctions)) return null;
        var made = new MultisampledTarget(width, height);
        if (Rlgl.FramebufferComplete(made.target.Id)) return made;
        made.Dispose();
        return null;
    }

    public void Begin() => Raylib.BeginTextureMode(target);

    /// <summary>Ends the drawing and copies the result into <c>picture</c>, which has the same size.</summary>
    public void End(RenderTexture2D picture)
    {
        Raylib.EndTextureMode();
        Framebuffers.Copy(target.Id, 0, 0, picture.Id, 0, 0, target.Texture.Width, target.Texture.Height, Framebuffers.Colors);
    }

    /// <summary>The depth buffer is freed together with the framebuffer.</summary>
    public void Dispose()
    {
        Rlgl.UnloadFramebuffer(target.Id);
        var buffer = colors;
        ((delegate* unmanaged<int, uint*, void>)GraphicsCard.Function("glDeleteRenderbuffers"))(1, &buffer);
    }

    uint Attach(FramebufferAttachType place, int format)
    {
        uint buffer;
        ((delegate* unmanaged<int, uint*, void>)GraphicsCard.Function("glGenRenderbuffers"))(1, &buffer);
        var bind = (delegate* unmanaged<int, uint, void>)GraphicsCard.Function("glBindRenderbuffer");
        bind(Renderbuffer, buffer);
        ((delegate* unmanaged<int, int, int, int, int, void>)GraphicsCard.Function("glRenderbufferStorageMultisample"))(
            Renderbuffer, Samples, format, target.Texture.Width, target.Texture.Height);
        bind(Renderbuffer, 0);
        Rlgl.FramebufferAttach(target.Id, buffer, place, FramebufferAttachTextureType.Renderbuffer, 0);
        return buffer;
    }
}
