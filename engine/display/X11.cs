using System.Runtime.InteropServices;

namespace Draskel.Engine.Display;

/// <summary>Connections to the X server of a Linux machine, beside the window's own.</summary>
internal static partial class X11
{
    public const string Library = "libX11.so.6";

    /// <summary>Whether an X server answers: <c>DISPLAY</c> may be left over from one that is long gone. The connection stays open until the program ends:
    /// a virtual screen restarts when its last connection closes, which would cut off the window if it opens at that moment.</summary>
    public static bool IsThere()
    {
        try
        {
            return Open() != 0;
        }
        catch (DllNotFoundException)
        {
            return false;
        }
    }

    /// <summary>When the X server goes away, as at a logout or a crash of the desktop, Xlib calls <c>last</c> and then ends the program.</summary>
    public static unsafe void OnLoss(delegate* unmanaged<nint, int> last)
    {
        try
        {
            _ = XSetIOErrorHandler(last);
        }
        catch (DllNotFoundException)
        {
            // Without Xlib, there is no connection that could be lost.
        }
    }

    /// <summary>Opens a connection to the X server with this name. Null: to the one that <c>DISPLAY</c> names. Returns 0 if there is no such server.</summary>
    [LibraryImport(Library, EntryPoint = "XOpenDisplay", StringMarshalling = StringMarshalling.Utf8)]
    public static partial nint Open(string? name = null);

    [LibraryImport(Library, EntryPoint = "XCloseDisplay")]
    public static partial int Close(nint display);

    [LibraryImport(Library)]
    private static unsafe partial nint XSetIOErrorHandler(delegate* unmanaged<nint, int> handler);
}
