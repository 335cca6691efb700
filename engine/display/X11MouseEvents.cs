using System.Runtime.InteropServices;

namespace Draskel.Engine.Display;

/// <summary>Hears each press and release of the mouse from the X server, in order. The window only knows what is down at the moment,
/// so that a quick click between two frames would be lost. Also hears the finger on a touch screen that moves the cursor.</summary>
internal sealed unsafe partial class X11MouseEvents : IDisposable
{
    private const string Input = "libXi.so.6";
    private const int AllMasterDevices = 1, RawPress = 15, RawRelease = 16, RawTouchBegin = 22, RawTouchEnd = 24, GenericEvent = 35;

    /// <summary>The number that <c>Next</c> returns for a finger.</summary>
    public const int Finger = 0;

    private readonly nint _display;
    private readonly int _extension;

    /// <summary>The server's number for the finger that moves the cursor. Null: no finger does.</summary>
    private int? _finger;

    /// <summary>How many fingers touch the screen.</summary>
    private int _fingerCount;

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
                var wanted = stackalloc byte[4];
                foreach (var kind in (ReadOnlySpan<int>)[RawPress, RawRelease, RawTouchBegin, RawTouchEnd])
                    wanted[kind / 8] |= (byte)(1 << (kind % 8));
                var mask = new EventMask(AllMasterDevices, 4, (nint)wanted);
                _ = XISelectEvents(display, XDefaultRootWindow(display), &mask, 1);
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

    /// <summary>The next press or release since the last call. False: there is none. <c>button</c>: 1 is the left one, 3 the right one, 0 a finger.</summary>
    public bool Next(out int button, out bool isDown)
    {
        button = 0;
        isDown = false;
        var place = stackalloc long[24];
        while (XPending(_display) > 0)
        {
            _ = XNextEvent(_display, place);
            var heard = (Cookie*)place;
            if (heard->Type != GenericEvent || heard->Extension != _extension || XGetEventData(_display, heard) == 0) continue;
            var number = ((RawEvent*)heard->Data)->Button;
            var kind = heard->Kind;
            XFreeEventData(_display, heard);
            isDown = kind is RawPress or RawTouchBegin;
            button = kind is RawPress or RawRelease ? number : Finger;
            if (button != Finger) return true;

            // Only a finger that lands alone moves the cursor. Any other would press what lies under the cursor, not what it touches.
            _fingerCount = Math.Max(0, _fingerCount + (isDown ? 1 : -1));
            if (isDown ? _fingerCount > 1 : _finger != number) continue;
            _finger = isDown ? number : null;
            return true;
        }
        return false;
    }

    public void Dispose() => _ = X11.Close(_display);

    /// <summary>Which events the server reports: one bit for each kind.</summary>
    private readonly record struct EventMask(int Device, int Length, nint Bits);

    private readonly record struct Cookie(
        int Type, nuint Serial, int WasSent, nint Display, int Extension, int Kind, uint Number, nint Data);

    private readonly record struct RawEvent(
        int Type, nuint Serial, int WasSent, nint Display, int Extension, int Kind, nuint Time, int Device, int Source, int Button);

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

    [LibraryImport(Input)]
    private static partial int XIQueryVersion(nint display, ref int major, ref int minor);

    [LibraryImport(Input)]
    private static partial int XISelectEvents(nint display, nuint window, EventMask* masks, int count);
}
