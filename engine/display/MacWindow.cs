using System.Runtime.InteropServices;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>Speaks with macOS about the open window, on the thread that draws.</summary>
internal static partial class MacWindow
{
    private const string Library = "/usr/lib/libobjc.A.dylib";

    /// <summary>The bit of a window's style that tells that it fills the screen.</summary>
    private const nint FullScreen = 1 << 14;

    private static bool _wasFull;

    private static nint Window
    {
        get { unsafe { return (nint)Raylib.GetWindowHandle(); } }
    }

    private static bool IsFull => (Send(Window, Name("styleMask")) & FullScreen) != 0;

    /// <summary>Fills the screen as the window's green button does: the system's bars give way, and nothing lies under the camera. The graphics library would
    /// only put a large window below the bars.</summary>
    public static void Fill(bool screen)
    {
        if (IsFull != screen) _ = Send(Window, Name("toggleFullScreen:"), 0);
    }

    /// <summary>Whether the window has begun or ceased to fill the screen since the last call, also by its green button.</summary>
    public static bool HasChanged(out bool isFull)
    {
        isFull = IsFull;
        var hasChanged = isFull != _wasFull;
        _wasFull = isFull;
        return hasChanged;
    }

    /// <summary>Makes all windows call <c>method</c> for a kind of event, which <c>Name</c> has returned. Returns what they called before.</summary>
    public static nint Replace(nint kind, nint method) => ReplaceMethod(FindMethod(ClassOf(Send(Window, Name("contentView"))), kind), method);

    /// <summary>How macOS calls a message, such as "mouseDown:".</summary>
    [LibraryImport(Library, EntryPoint = "sel_registerName", StringMarshalling = StringMarshalling.Utf8)]
    public static partial nint Name(string message);

    [LibraryImport(Library, EntryPoint = "objc_msgSend")]
    private static partial nint Send(nint target, nint message);

    [LibraryImport(Library, EntryPoint = "objc_msgSend")]
    private static partial nint Send(nint target, nint message, nint value);

    [LibraryImport(Library, EntryPoint = "object_getClass")]
    private static partial nint ClassOf(nint target);

    [LibraryImport(Library, EntryPoint = "class_getInstanceMethod")]
    private static partial nint FindMethod(nint type, nint message);

    [LibraryImport(Library, EntryPoint = "method_setImplementation")]
    private static partial nint ReplaceMethod(nint method, nint by);
}
