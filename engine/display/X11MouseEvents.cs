using System.Runtime.InteropServices;

namespace Draskel.Engine.Display;

/// <summary>Hears each press and release of the mouse from the X server, in order. The window only knows what is down at the moment,
/// so that a quick click between two frames would be lost. Also hears the fingers on a touch screen: the window knows only the first of them, as a
/// cursor.</summary>
internal sealed unsafe partial class X11MouseEvents : IDisposable
{
    private const string Input = "libXi.so.6";
    private const int AllMasterDevices = 1, GenericEvent = 35, Cardinal = 6;
    private const int RawPress = 15, RawRelease = 16, TouchBegin = 18, TouchUpdate = 19, TouchEnd = 20, MovesCursor = 1 << 17;

    private readonly nint _display;
    private readonly int _extension;
    private bool _hearsFingers;

    /// <summary>The touch screen: the device on which the first finger moves the cursor to where it lands. Some touchpads report fingers, too, but at the cursor's
    /// place.</summary>
    private int _screen;

    private X11MouseEvents(nint display, int extension) => (_display, _extension) = (display, extension);

    /// <summary>Null: there is no X server, it is too old, or a library is missing.</summary>
    public static X11MouseEvents? TryOpen()
    {
        if (!OperatingSystem.IsLinux()) return null;
        try
        {
            var display = X11.Open();
            if (display == 0) return null;
            int major = 2, minor = 2;
            if (XQueryExtension(display, "XInputExtension", out var extension, out _, out _) != 0
                && XIQueryVersion(display, ref major, ref minor) == 0 && (major, minor).CompareTo((2, 2)) >= 0)
            {
                Select(display, XDefaultRootWindow(display), RawPress, RawRelease);
                return new(display, extension);
            }
            _ = X11.Close(display);
        }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException)
        {
            // Without the library, the window's own state of the mouse buttons is used.
        }
        return null;
    }

    /// <summary>Begins to hear the fingers on the game's window. Call it when the window has come to the front: the graphics library doesn't tell the window's
    /// number, but it is the one that gets the keys. Another window may have come to the front and vanished since, or another program may hear the fingers on this
    /// one already. For such errors, Xlib would end the program.</summary>
    public void HearFingers()
    {
        if (_hearsFingers) return;
        var usual = XSetErrorHandler(&Ignore);
        _ = XGetInputFocus(_display, out var window, out _);
        _hearsFingers = window > 1 && ProcessOf(window) == Environment.ProcessId;
        if (_hearsFingers) Select(_display, window, TouchBegin, TouchUpdate, TouchEnd);

        // Waits for the server's answers.
        _ = XSync(_display, 0);
        _ = XSetErrorHandler(usual);
    }

    /// <summary>The next press or release of the mouse since the last call. False: there is none. <c>button</c>: 1 is the left one, 3 the right one.
    /// <c>fingers</c> hears what fingers have done until then.</summary>
    public bool Next(FingerQueue fingers, out int button, out bool isDown)
    {
        button = 0;
        isDown = false;
        var place = stackalloc long[24];
        while (XPending(_display) > 0)
        {
            _ = XNextEvent(_display, place);
            var heard = (Cookie*)place;
            if (heard->Type != GenericEvent || heard->Extension != _extension || XGetEventData(_display, heard) == 0) continue;
            var about = (InputEvent*)heard->Data;
            var kind = heard->Kind;
            button = about->Detail;
            isDown = kind is RawPress or TouchBegin;
            var isFinger = kind is not (RawPress or RawRelease);
            if (isFinger && (about->Flags & MovesCursor) != 0) _screen = about->Source;
            if (isFinger && about->Source == _screen) fingers.Hear(button, kind == TouchUpdate ? null : isDown, new((int)about->X, (int)about->Y));
            XFreeEventData(_display, heard);
            if (!isFinger) return true;
        }
        return false;
    }

    public void Dispose() => _ = X11.Close(_display);

    [UnmanagedCallersOnly]
    private static int Ignore(nint display, nint error) => 0;

    private nint ProcessOf(nuint window)
    {
        var name = XInternAtom(_display, "_NET_WM_PID", 0);
        _ = XGetWindowProperty(_display, window, name, 0, 1, 0, Cardinal, out _, out _, out var count, out _, out var value);
        var process = count == 1 ? *value : 0;
        if (value != null) _ = XFree(value);
        return process;
    }

    private static void Select(nint display, nuint window, params ReadOnlySpan<int> kinds)
    {
        var wanted = stackalloc byte[4];
        foreach (var kind in kinds) wanted[kind / 8] |= (byte)(1 << (kind % 8));
        var mask = new EventMask(AllMasterDevices, 4, (nint)wanted);
        _ = XISelectEvents(display, window, &mask, 1);
    }

    /// <summary>Which events the server reports: one bit for each kind.</summary>
    private readonly record struct EventMask(int Device, int Length, nint Bits);

    private readonly record struct Cookie(
        int Type, nuint Serial, int WasSent, nint Display, int Extension, int Kind, uint Number, nint Data);

    /// <summary><c>Detail</c>: the button or the finger. Only fingers have what follows it. <c>X</c> and <c>Y</c>: from the window's top left.</summary>
    private readonly record struct InputEvent(
        int Type, nuint Serial, int WasSent, nint Display, int Extension, int Kind, nuint Time, int Device, int Source, int Detail,
        nuint Root, nuint Window, nuint Child, double RootX, double RootY, double X, double Y, int Flags);

    [LibraryImport(X11.Library)]
    private static partial nuint XDefaultRootWindow(nint display);

    [LibraryImport(X11.Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int XQueryExtension(nint display, string name, out int opcode, out int firstEvent, out int firstError);

    [LibraryImport(X11.Library)]
    private static partial int XPending(nint display);

    [LibraryImport(X11.Library)]
    private static partial int XNextEvent(nint display, void* place);

    [LibraryImport(X11.Library)]
    private static partial int XGetEventData(nint display, Cookie* cookie);

    [LibraryImport(X11.Library)]
    private static partial void XFreeEventData(nint display, Cookie* cookie);

    [LibraryImport(X11.Library)]
    private static partial delegate* unmanaged<nint, nint, int> XSetErrorHandler(delegate* unmanaged<nint, nint, int> handler);

    [LibraryImport(X11.Library)]
    private static partial int XSync(nint display, int discards);

    [LibraryImport(X11.Library)]
    private static partial int XGetInputFocus(nint display, out nuint window, out int revertsTo);

    [LibraryImport(X11.Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nuint XInternAtom(nint display, string name, int onlyIfExists);

    [LibraryImport(X11.Library)]
    private static partial int XGetWindowProperty(nint display, nuint window, nuint property, nint offset, nint length, int deletes, nuint type,
        out nuint actualType, out int bits, out nuint count, out nuint left, out nint* value);

    [LibraryImport(X11.Library)]
    private static partial int XFree(void* data);

    [LibraryImport(Input)]
    private static partial int XIQueryVersion(nint display, ref int major, ref int minor);

    [LibraryImport(Input)]
    private static partial int XISelectEvents(nint display, nuint window, EventMask* masks, int count);
}
