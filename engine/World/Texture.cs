namespace Draskel.Engine;

/// A picture that the graphics card holds.
public class Texture(int width, int height) : IDisposable
{
    public int Width => width;
    public int Height => height;

    public virtual void Dispose() => GC.SuppressFinalize(this);
}

/// A picture that cameras draw into.
public class RenderTexture(int width, int height) : Texture(width, height);
