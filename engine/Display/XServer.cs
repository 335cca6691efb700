using System.Runtime.InteropServices;

namespace Draskel.Engine.Display;

/// Lines to the screen of a Linux machine beside the window's own.
static partial class XServer
{
    public const string Library = "libX11.so.6";

    /// A `DISPLAY` may be left over from a screen that is long gone.
    public static bool IsThere()
    {
        try
        {
            var display = Open();
            if (display == 0) return false;
            _ = Close(display);
            return true;
        }
        catch (DllNotFoundException)
        {
            return false;
        }
    }

    /// 0: there is none. By default the one that `DISPLAY` names.
    [LibraryImport(Library, EntryPoint = "XOpenDisplay", StringMarshalling = StringMarshalling.Utf8)]
    public static partial nint Open(string? name = null);

    [LibraryImport(Library, EntryPoint = "XCloseDisplay")]
    public static partial int Close(nint display);
}
