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
    public static string Name
    {
        get
        {
            foreach (var library in libraries)
                if (NativeLibrary.TryLoad(library, out var handle) && NativeLibrary.TryGetExport(handle, "glGetString", out var address))
                    return Marshal.PtrToStringUTF8(((delegate* unmanaged<int, nint>)address)(Renderer)) ?? "";
            return "";
        }
    }
}
