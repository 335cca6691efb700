using System.Runtime.InteropServices;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>Hears each press and release of the mouse on Windows and macOS, in order. The graphics library only knows what is down at the moment, so presses that end
/// before the next frame would be lost, as those of a touchpad do. On Windows, also hears the fingers on a touch screen.</summary>
internal static unsafe partial class ShortPresses
{
    private const string User = "user32.dll";
    private const int Procedure = -4;
    private const uint LeftDown = 0x201, LeftUp = 0x202, RightDown = 0x204, RightUp = 0x205;
    private const uint PointerMoved = 0x245, PointerDown = 0x246, PointerUp = 0x247, PointerLost = 0x24C;
    private const int Touch = 2;

    private static readonly Queue<bool> Left = [], Right = [];
    private static nint _library;

    /// <summary>What macOS tells the library of the mouse, by the message's name, and the library's method for it.</summary>
    private static readonly Dictionary<nint, (Queue<bool> Button, bool IsDown, nint Library)> OnMac = [];

    /// <summary>What fingers do on a touch screen. Windows reports it here, and the X server to <c>X11MouseEvents</c>.</summary>
    public static FingerQueue Fingers { get; } = new();

    /// <summary>Listens to the open window, on the thread that draws. Before the library gets a message, it passes through <c>Hear</c>.</summary>
    public static void Listen()
    {
        if (OperatingSystem.IsWindows())
            _library = SetWindowLong((nint)Raylib.GetWindowHandle(), Procedure, (nint)(delegate* unmanaged<nint, uint, nint, nint, nint>)&Hear);

        // On macOS, this holds for all later windows, too.
        if (!OperatingSystem.IsMacOS() || OnMac.Count > 0) return;
        foreach (var (message, button, isDown) in new[]
            { ("mouseDown:", Left, true), ("mouseUp:", Left, false), ("rightMouseDown:", Right, true), ("rightMouseUp:", Right, false) })
        {
            var name = MacWindow.Name(message);
            OnMac[name] = (button, isDown, MacWindow.Replace(name, (nint)(delegate* unmanaged<nint, nint, nint, void>)&HearOnMac));
        }
    }

    /// <summary>Whether the left or right button is down in this frame. A frame gets only one press or release of each, so that two quick clicks don't become
    /// one. After the last that was heard, the library's own state counts: Windows doesn't report a release if another window has come to the front.</summary>
    public static bool IsDown(MouseButton button) =>
        (button == MouseButton.Left ? Left : Right).TryDequeue(out var isDown) ? isDown : Raylib.IsMouseButtonDown(button);

    [UnmanagedCallersOnly]
    private static nint Hear(nint window, uint message, nint word, nint place)
    {
        if (message is PointerMoved or PointerDown or PointerUp or PointerLost && HearFinger(window, message, (ushort)word, (int)place)) return 0;
        if (message is LeftDown or LeftUp) Left.Enqueue(message == LeftDown);
        else if (message is RightDown or RightUp) Right.Enqueue(message == RightDown);
        return CallWindowProcedure(_library, window, message, word, place);
    }

    /// <summary>Takes what a finger does. Windows would otherwise turn the first finger into a mouse, often only when it is lifted, and ignore the others. False: it
    /// is a pen, which stays a mouse.</summary>
    private static bool HearFinger(nint window, uint message, uint finger, int place)
    {
        var isFinger = GetPointerType(finger, out var kind) != 0 && kind == Touch;

        // A finger that is gone is heard in any case, or it would press for ever.
        if (message is PointerUp or PointerLost) Fingers.Hear((int)finger, false, default);
        else if (isFinger)
        {
            var at = stackalloc int[] { (short)place, place >> 16 };
            _ = ScreenToClient(window, at);
            Fingers.Hear((int)finger, message == PointerDown ? true : null, new(at[0], at[1]));
        }
        return isFinger;
    }

    [UnmanagedCallersOnly]
    private static void HearOnMac(nint view, nint message, nint about)
    {
        var (button, isDown, library) = OnMac[message];
        button.Enqueue(isDown);
        ((delegate* unmanaged<nint, nint, nint, void>)library)(view, message, about);
    }

    [LibraryImport(User, EntryPoint = "SetWindowLongPtrW")]
    private static partial nint SetWindowLong(nint window, int which, nint value);

    [LibraryImport(User, EntryPoint = "CallWindowProcW")]
    private static partial nint CallWindowProcedure(nint procedure, nint window, uint message, nint word, nint place);

    [LibraryImport(User)]
    private static partial int GetPointerType(uint pointer, out int kind);

    [LibraryImport(User)]
    private static partial int ScreenToClient(nint window, int* place);
}
