using System.Runtime.InteropServices;

namespace Draskel.Engine.Display;

/// Lines to the screen of a Linux machine beside the window's own.
static partial class X11
{
    public const string Library = "libX11.so.6";

    /// A `DISPLAY` may be left over from a screen that is long gone. This line stays open as long as the program:
    /// a virtual screen starts anew when its last one closes, and cuts off whoever comes meanwhile, such as the window.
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

    /// When the screen goes away, as at a logout or a crash of the desktop, Xlib calls this and then ends the program.
    public static unsafe void OnLoss(delegate* unmanaged<nint, int> last)
    {
        try
        {
            _ = XSetIOErrorHandler(last);
        }
        catch (DllNotFoundException)
        {
            // Then nothing else here uses it either.
        }
    }

    /// 0: there is none. By default the one that `DISPLAY` names.
    [LibraryImport(Library, EntryPoint = "XOpenDisplay", StringMarshalling = StringMarshalling.Utf8)]
    public static partial nint Open(string? name = null);

    [LibraryImport(Library, EntryPoint = "XCloseDisplay")]
    public static partial int Close(nint display);

    [LibraryImport(Library)]
    private static unsafe partial nint XSetIOErrorHandler(delegate* unmanaged<nint, int> handler);
}
