using Raylib_cs;

namespace Draskel.Engine;

/// <summary>A picture that the graphics card holds.</summary>
public class Texture(int width, int height) : IDisposable
{
    public int Width => width;
    public int Height => height;

    public virtual void Dispose() => GC.SuppressFinalize(this);
}

/// <summary>A picture that cameras draw into. It takes room on the graphics card from its first drawing on.</summary>
public class RenderTexture(int width, int height) : Texture(width, height)
{
    private RenderTexture2D _target;

    public override void Dispose()
    {
        if (_target.Id != 0) Raylib.UnloadRenderTexture(_target);
        _target = default;
        base.Dispose();
    }

    /// <summary>Its pixels from the top left, as they were drawn last.</summary>
    public Color[,] Read() => Read(OnCard());

    internal static Color[,] Read(RenderTexture2D target)
    {
        var image = Raylib.LoadImageFromTexture(target.Texture);
        var pixels = new Color[image.Width, image.Height];
        for (var x = 0; x < image.Width; x++)
            for (var y = 0; y < image.Height; y++) pixels[x, y] = Raylib.GetImageColor(image, x, image.Height - 1 - y);
        Raylib.UnloadImage(image);
        return pixels;
    }

    internal RenderTexture2D OnCard() => _target.Id != 0 ? _target : _target = Raylib.LoadRenderTexture(Width, Height);
}
