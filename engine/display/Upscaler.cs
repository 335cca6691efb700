using Draskel.Engine.Rendering;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>Stretches a picture over the whole render target that is being drawn into. Without a graphics card that takes as long as drawing the ground, so it
/// neither tints the picture nor blends it with what was there before.</summary>
internal sealed class Upscaler : IDisposable
{
    private const string Fragment = """
        #version 330
        in vec2 fragTexCoord;
        uniform sampler2D texture0;
        out vec4 color;

        void main()
        {
            color = texture(texture0, fragTexCoord);
        }
        """;

    private readonly Shader _shader = Raylib.LoadShaderFromMemory(null, Fragment);

    public void Draw(Texture2D picture)
    {
        // Setting the shader makes the library draw the shapes that it has collected so far. They need blending, so blending is switched off only afterwards.
        Raylib.BeginShaderMode(_shader);
        Rlgl.DisableColorBlend();
        Raylib.DrawTexturePro(picture, new(0, 0, picture.Width, -picture.Height), new(0, 0, Framebuffers.OpenSize), default, 0, Color.White);
        Raylib.EndShaderMode();
        Rlgl.EnableColorBlend();
    }

    public void Dispose() => Raylib.UnloadShader(_shader);
}
