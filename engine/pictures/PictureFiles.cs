using System.Collections.Concurrent;
using Raylib_cs;

namespace Draskel.Engine.Pictures;

/// <summary>The finished pictures of the content folder.</summary>
public static class PictureFiles
{
    private static readonly ConcurrentDictionary<string, Task<Pixels>> Coming = [];

    /// <summary>Unpacks the picture on another thread, for the next <c>Take</c>.</summary>
    public static void ReadAhead(string name)
    {
        // Keeps the library from logging every file. Opening the window does so, too, but may come later.
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        if (Exists(name)) Coming.GetOrAdd(name, static name => Task.Run(() => Read(name)));
    }

    public static bool Exists(string name) => File.Exists(PathOf(name));

    /// <summary>The picture with its alpha multiplied in. The caller unloads it.</summary>
    internal static Pixels Take(string name) => Coming.TryRemove(name, out var read) ? read.Result : Read(name);

    private static Pixels Read(string name)
    {
        // By a path, the library finds no file on Windows if its folder's name has letters of another language than the system's.
        var picture = Raylib.LoadImageFromMemory(".png", File.ReadAllBytes(PathOf(name)));

        // On pictures without alpha the library would work long and change nothing.
        if (picture.Format == PixelFormat.UncompressedR8G8B8A8) Raylib.ImageAlphaPremultiply(ref picture);
        return picture;
    }

    private static string PathOf(string name) => Path.Combine(Content.Folder, "pictures", $"{name}.png");
}
