using System.Collections.Concurrent;
using Raylib_cs;

namespace Draskel.Engine.Pictures;

/// The finished pictures of the content folder.
public static class PictureFiles
{
    static readonly ConcurrentDictionary<string, Task<Pixels>> coming = [];

    /// Unpacks it on another thread, for the next one who takes it.
    public static void ReadAhead(string name)
    {
        // It may happen before there is a window, which says the same: else the library tells of every file.
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        if (Exists(name)) coming.GetOrAdd(name, static name => Task.Run(() => Read(name)));
    }

    public static bool Exists(string name) => File.Exists(PathOf(name));

    /// With its alpha multiplied in. The caller unloads it.
    internal static Pixels Take(string name) => coming.TryRemove(name, out var read) ? read.Result : Read(name);

    static Pixels Read(string name)
    {
        var picture = Raylib.LoadImage(PathOf(name));

        // The library would take long to change nothing.
        if (picture.Format == PixelFormat.UncompressedR8G8B8A8) Raylib.ImageAlphaPremultiply(ref picture);
        return picture;
    }

    static string PathOf(string name) => Path.Combine(Content.Folder, "pictures", $"{name}.png");
}
