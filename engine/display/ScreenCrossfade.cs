using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Rendering;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>Fades out the picture from before a page opened or closed, over the new picture.</summary>
internal sealed class ScreenCrossfade : IDisposable
{
    // Ignores the picture's own alpha: it is below 1 where something was drawn over the world.
    private const string Fragment = """
        #version 330
        in vec2 fragTexCoord;
        in vec4 fragColor;
        uniform sampler2D texture0;
        out vec4 color;

        void main()
        {
            color = vec4(texture(texture0, fragTexCoord).rgb, 1) * fragColor.a;
        }
        """;

    // Below this opacity the old picture can't be seen any more, and blending a whole window costs time.
    private const float Least = .02f;

    // How many seconds a remembered picture can be used. An older one may show things that have gone since then.
    private const float SecondsOfPress = 1;

    private readonly Lazy<Shader> _shader = new(static () => Raylib.LoadShaderFromMemory(null, Fragment));
    private RenderTexture2D _fading, _remembered;
    private double _begun, _rememberedAt;
    private float _seconds;
    private long _fadesSince = -1;

    /// <summary>Keeps what has just been drawn into the framebuffer, for a page that may open in a moment.</summary>
    public void Remember(Vector2 size, uint framebuffer)
    {
        Free(ref _remembered);
        _remembered = Framebuffers.LoadFlat((int)size.X, (int)size.Y);
        _rememberedAt = Clock.Now;
        Framebuffers.Copy(framebuffer, 0, 0, _remembered.Id, 0, 0, (int)size.X, (int)size.Y, Framebuffers.Colors);
    }

    /// <summary>Fades out the remembered picture. If there is none, <c>draw</c> makes a picture of what the player sees now, and that one fades out.
    /// <c>draw</c> null: without a remembered picture, nothing fades.</summary>
    public void Fade(Vector2 size, float seconds, Action<RenderTexture2D>? draw)
    {
        // Only the first call in a frame counts: at a later one, something of what the player saw may be gone already.
        if (_fadesSince == Clock.Frame) return;
        _fadesSince = Clock.Frame;
        if (Clock.Now - _rememberedAt > SecondsOfPress) Free(ref _remembered);
        var picture = _remembered;
        _remembered = default;
        if (picture.Id == 0 && draw != null)
        {
            picture = Raylib.LoadRenderTexture((int)size.X, (int)size.Y);
            draw(picture);
        }
        Free(ref _fading);
        _fading = picture;
        _seconds = seconds;

        // The fade counts as begun one frame ago, so that the next picture already shows something of the new page.
        _begun = Clock.Now - Clock.Delta;
    }

    public void Draw()
    {
        if (_fading.Id == 0) return;
        var left = Math.Clamp(1 - (float)(Clock.Now - _begun) / _seconds, 0, 1);
        var opacity = left * left * left;
        if (opacity < Least)
        {
            Free(ref _fading);
            return;
        }
        Raylib.BeginShaderMode(_shader.Value);
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        var source = new Rectangle(0, 0, _fading.Texture.Width, -_fading.Texture.Height);
        Raylib.DrawTexturePro(_fading.Texture, source, new(0, 0, Framebuffers.OpenSize), default, 0, Color.White.Fade(opacity));
        Raylib.EndShaderMode();
        Rlgl.SetBlendMode(BlendMode.Alpha);
    }

    public void Dispose()
    {
        Free(ref _fading);
        Free(ref _remembered);
        if (_shader.IsValueCreated) Raylib.UnloadShader(_shader.Value);
    }

    private static void Free(ref RenderTexture2D picture)
    {
        if (picture.Id != 0) Raylib.UnloadRenderTexture(picture);
        picture = default;
    }
}
