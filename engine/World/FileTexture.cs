using Draskel.Engine.Pictures;
using Raylib_cs;

namespace Draskel.Engine;

/// <summary>A picture from <c>content/pictures/</c> that is too large for the <c>PictureSheet</c>. It is read when it is first drawn, and has no transparent
/// parts.</summary>
public sealed class FileTexture(string name, int width, int height) : Texture(width, height)
{
    Texture2D texture;
    bool isRead;

    public override void Dispose()
    {
        if (texture.Id != 0) Raylib.UnloadTexture(texture);
        texture = default;
        isRead = false;
        base.Dispose();
    }

    /// <summary>Returns the picture as a texture on the graphics card, and reads its file at the first call. Null: the file is missing.</summary>
    internal Texture2D? OnCard()
    {
        if (!isRead && PictureFiles.Exists(name))
        {
            var picture = PictureFiles.Take(name);
            texture = Raylib.LoadTextureFromImage(picture);
            Raylib.UnloadImage(picture);
            Raylib.SetTextureFilter(texture, TextureFilter.Bilinear);
        }
        isRead = true;
        return texture.Id != 0 ? texture : null;
    }
}
