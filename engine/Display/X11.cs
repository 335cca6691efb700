using System.Runtime.InteropServices;

namespace Draskel.Engine.Display;

/// Connections to the X server of a Linux machine, beside the window's own.
static partial class X11
{
    public const string Library = "libX11.so.6";

    /// Whether an X server answers: `DISPLAY` may be left over from one that is long gone. The connection stays open until the program ends:
    /// a virtual screen restarts when its last connection closes, which would cut off the window if it opens at that moment.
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

    /// When the X server goes away, as at a logout or a crash of the desktop, Xlib calls `last` and then ends the program.
    public static unsafe void OnLoss(delegate* unmanaged<nint, int> last)
    {
        try
        {
            _ = XSetIOErrorHandler(last);
        }
        catch (DllNotFoundException)
        {
            // Then nothing else here uses Xlib either.
        }
    }

    /// Opens a connection to the X server that `DISPLAY` names, or to another one. 0: there is none.
    [LibraryImport(Library, EntryPoint = "XOpenDisplay", StringMarshalling = StringMarshalling.Utf8)]
    public static partial nint Open(string? name = null);

    [LibraryImport(Library, EntryPoint = "XCloseDisplay")]
    public static partial int Close(nint display);

    [LibraryImport(Library)]
    private static unsafe partial nint XSetIOErrorHandler(delegate* unmanaged<nint, int> handler);
}
