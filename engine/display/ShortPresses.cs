using System.Runtime.InteropServices;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>Hears presses of the mouse on Windows that end before the next frame, as those of a touchpad or a touch screen do. The graphics library only knows
/// what is down at the moment, so they would be lost.</summary>
internal static unsafe partial class ShortPresses
{
    private const string User = "user32.dll";
    private const int Procedure = -4;
    private const uint LeftDown = 0x201, RightDown = 0x204;

    private static bool _left, _right;
    private static nint _library;

    /// <summary>Listens to the open window, on the thread that draws. Before the library gets a message, it passes through <c>Hear</c>.</summary>
    public static void Listen()
    {
        if (!OperatingSystem.IsWindows()) return;
        _library = SetWindowLong((nint)Raylib.GetWindowHandle(), Procedure, (nint)(delegate* unmanaged<nint, uint, nint, nint, nint>)&Hear);
    }

    /// <summary>Which buttons were pressed since the last call.</summary>
    public static (bool Left, bool Right) Take()
    {
        var pressed = (_left, _right);
        _left = _right = false;
        return pressed;
    }

    [UnmanagedCallersOnly]
    private static nint Hear(nint window, uint message, nint word, nint place)
    {
        _left |= message == LeftDown;
        _right |= message == RightDown;
        return CallWindowProcedure(_library, window, message, word, place);
    }

    [LibraryImport(User, EntryPoint = "SetWindowLongPtrW")]
    private static partial nint SetWindowLong(nint window, int which, nint value);

    [LibraryImport(User, EntryPoint = "CallWindowProcW")]
    private static partial nint CallWindowProcedure(nint procedure, nint window, uint message, nint word, nint place);
}
