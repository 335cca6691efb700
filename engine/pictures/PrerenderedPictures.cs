using Raylib_cs;

namespace Draskel.Engine.Pictures;

/// <summary>Takes pictures that exist as files, and all others from the next source.</summary>
public sealed class PrerenderedPictures(IPictureSource next) : IPictureSource, IDisposable
{
    private Texture2D _texture;

    public Texture2D Picture(string id, int width, int height)
    {
        if (!PictureFiles.Exists(id)) return next.Picture(id, width, height);

        Raylib.UnloadTexture(_texture);
        var picture = PictureFiles.Take(id);
        Widen(ref picture, (float)width / height);
        Raylib.ImageFlipVertical(ref picture);
        _texture = Raylib.LoadTextureFromImage(picture);
        Raylib.UnloadImage(picture);
        Raylib.GenTextureMipmaps(ref _texture);
        Raylib.SetTextureFilter(_texture, TextureFilter.Trilinear);
        return _texture;
    }

    public void Dispose() => Raylib.UnloadTexture(_texture);

    /// <summary>Adds room at the sides or above and below, until it has the wanted shape.</summary>
    private static void Widen(ref Pixels picture, float shape)
    {
        int width = Math.Max(picture.Width, (int)(picture.Height * shape)), height = Math.Max(picture.Height, (int)(picture.Width / shape));
        Raylib.ImageResizeCanvas(ref picture, width, height, (width - picture.Width) / 2, (height - picture.Height) / 2, Color.Blank);
    }
}
