using Raylib_cs;

namespace Draskel.Engine.Pictures;

/// <summary>Takes pictures that exist as files, and all others from the next source.</summary>
public sealed class PrerenderedPictures(IPictureSource next) : IPictureSource, IDisposable
{
    Texture2D texture;

    public Texture2D Picture(string id, int width, int height)
    {
        if (!PictureFiles.Exists(id)) return next.Picture(id, width, height);

        Raylib.UnloadTexture(texture);
        var picture = PictureFiles.Take(id);
        Widen(ref picture, (float)width / height);
        Raylib.ImageFlipVertical(ref picture);
        texture = Raylib.LoadTextureFromImage(picture);
        Raylib.UnloadImage(picture);
        Raylib.GenTextureMipmaps(ref texture);
        Raylib.SetTextureFilter(texture, TextureFilter.Trilinear);
        return texture;
    }

    public void Dispose() => Raylib.UnloadTexture(texture);

    /// <summary>Adds room at the sides or above and below, until it has the wanted shape.</summary>
    static void Widen(ref Pixels picture, float shape)
    {
        int width = Math.Max(picture.Width, (int)(picture.Height * shape)), height = Math.Max(picture.Height, (int)(picture.Width / shape));
        Raylib.ImageResizeCanvas(ref picture, width, height, (width - picture.Width) / 2, (height - picture.Height) / 2, Color.Blank);
    }
}
