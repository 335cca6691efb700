using Draskel.Engine.Pictures;
using Raylib_cs;

namespace Draskel.Engine;

/// <summary>A picture from <c>content/pictures/</c> that is too large for the <c>PictureSheet</c>. It is read when it is first drawn, and has no transparent
/// parts.</summary>
public sealed class FileTexture(string name, int width, int height) : Texture(width, height)
{
    private Texture2D _texture;
    private bool _isRead;

    public override void Dispose()
    {
        if (_texture.Id != 0) Raylib.UnloadTexture(_texture);
        _texture = default;
        _isRead = false;
        base.Dispose();
    }

    /// <summary>Returns the picture as a texture on the graphics card, and reads its file at the first call. Null: the file is missing.</summary>
    internal Texture2D? OnCard()
    {
        if (!_isRead && PictureFiles.Exists(name))
        {
            var picture = PictureFiles.Take(name);
            _texture = Raylib.LoadTextureFromImage(picture);
            Raylib.UnloadImage(picture);
            Raylib.SetTextureFilter(_texture, TextureFilter.Bilinear);
        }
        _isRead = true;
        return _texture.Id != 0 ? _texture : null;
    }
}
