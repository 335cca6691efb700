using System.Runtime.InteropServices;

namespace Draskel.Engine.Display;

/// Tells what draws. Ask when a window is open.
static unsafe class GraphicsCard
{
    // What OpenGL calls the name of the thing that draws.
    const int Renderer = 0x1F01;

    static readonly string[] libraries = ["libGL.so.1", "opengl32.dll", "/System/Library/Frameworks/OpenGL.framework/OpenGL"];

    // Names of what draws on the processor.
    static readonly string[] imitations = ["llvmpipe", "softpipe", "swrast", "SwiftShader", "GDI Generic", "Microsoft Basic Render"];

    // One of these is there where a card is.
    static readonly string[] devices = ["/dev/dri", "/dev/nvidiactl", "/dev/dxg"];

    /// Known before a window is open, on Linux only.
    public static bool IsSurelyMissing => OperatingSystem.IsLinux() && !Array.Exists(devices, Path.Exists);

    /// The processor does it all: everything beyond the plainest picture takes too long.
    public static bool IsMissing => imitations.Any(name => Name.Contains(name, StringComparison.OrdinalIgnoreCase));

    /// Empty when nobody knows.
    public static string Name =>
        Has("glGetString") ? Marshal.PtrToStringUTF8(((delegate* unmanaged<int, nint>)Function("glGetString"))(Renderer)) ?? "" : "";

    public static bool Has(params ReadOnlySpan<string> functions)
    {
        foreach (var name in functions)
            if (Function(name) == 0) return false;
        return true;
    }

    /// What the graphics library doesn't offer itself. 0: the driver hasn't it.
    public static nint Function(string name)
    {
        foreach (var library in libraries)
        {
            if (!NativeLibrary.TryLoad(library, out var handle)) continue;
            if (NativeLibrary.TryGetExport(handle, name, out var address)) return address;

            // Windows itself knows the oldest functions only, and asks the driver for all others.
            if (!NativeLibrary.TryGetExport(handle, "wglGetProcAddress", out var ask)) continue;
            var text = Marshal.StringToCoTaskMemUTF8(name);
            address = ((delegate* unmanaged<nint, nint>)ask)(text);
            Marshal.FreeCoTaskMem(text);
            return address;
        }
        return 0;
    }
}
