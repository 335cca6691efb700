using Draskel.Engine.Rendering;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>A picture to draw into that smooths edges as the window does: each pixel is the mean of four samples.</summary>
internal sealed unsafe class MultisampledTarget : IDisposable
{
    // OpenGL's numbers for what the target consists of, and how many samples each pixel has.
    private const int Renderbuffer = 0x8D41, FourBytes = 0x8058, Depth = 0x81A6, Samples = 4;

    private static readonly string[] NeededFunctions =
        ["glGenRenderbuffers", "glBindRenderbuffer", "glRenderbufferStorageMultisample", "glDeleteRenderbuffers"];

    private readonly RenderTexture2D _target;
    private readonly uint _colors;

    private MultisampledTarget(int width, int height)
    {
        _target.Id = Rlgl.LoadFramebuffer();
        (_target.Texture.Width, _target.Texture.Height) = (width, height);
        _colors = Attach(FramebufferAttachType.ColorChannel0, FourBytes);
        Attach(FramebufferAttachType.Depth, Depth);
    }

    /// <summary>Null: the graphics card's driver has no such pictures.</summary>
    public static MultisampledTarget? TryMake(int width, int height)
    {
        if (!GraphicsCard.Has(NeededFunctions)) return null;
        var made = new MultisampledTarget(width, height);
        if (Rlgl.FramebufferComplete(made._target.Id)) return made;
        made.Dispose();
        return null;
    }

    public void Begin() => Raylib.BeginTextureMode(_target);

    /// <summary>Ends the drawing and copies the result into <c>picture</c>, which has the same size.</summary>
    public void End(RenderTexture2D picture)
    {
        Raylib.EndTextureMode();
        Framebuffers.Copy(_target.Id, 0, 0, picture.Id, 0, 0, _target.Texture.Width, _target.Texture.Height, Framebuffers.Colors);
    }

    /// <summary>The depth buffer is freed together with the framebuffer.</summary>
    public void Dispose()
    {
        Rlgl.UnloadFramebuffer(_target.Id);
        var buffer = _colors;
        ((delegate* unmanaged<int, uint*, void>)GraphicsCard.Function("glDeleteRenderbuffers"))(1, &buffer);
    }

    private uint Attach(FramebufferAttachType place, int format)
    {
        uint buffer;
        ((delegate* unmanaged<int, uint*, void>)GraphicsCard.Function("glGenRenderbuffers"))(1, &buffer);
        var bind = (delegate* unmanaged<int, uint, void>)GraphicsCard.Function("glBindRenderbuffer");
        bind(Renderbuffer, buffer);
        ((delegate* unmanaged<int, int, int, int, int, void>)GraphicsCard.Function("glRenderbufferStorageMultisample"))(
            Renderbuffer, Samples, format, _target.Texture.Width, _target.Texture.Height);
        bind(Renderbuffer, 0);
        Rlgl.FramebufferAttach(_target.Id, buffer, place, FramebufferAttachTextureType.Renderbuffer, 0);
        return buffer;
    }
}
