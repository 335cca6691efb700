using System.Runtime.InteropServices;

namespace Draskel.Engine.Display;

/// <summary>The hardware that draws: a graphics card or, without one, the processor. It is known once a window is open.</summary>
internal static unsafe class GraphicsCard
{
    // OpenGL's number for the renderer's name.
    private const int Renderer = 0x1F01;

    private static readonly string[] Libraries = ["libGL.so.1", "opengl32.dll", "/System/Library/Frameworks/OpenGL.framework/OpenGL"];

    // Renderers that draw on the processor.
    private static readonly string[] SoftwareRenderers = ["llvmpipe", "softpipe", "swrast", "SwiftShader", "GDI Generic", "Microsoft Basic Render", "Apple Software"];

    // One of these files exists where there is a graphics card.
    private static readonly string[] Devices = ["/dev/dri", "/dev/nvidiactl", "/dev/dxg"];

    /// <summary>Whether there is certainly no graphics card. Can be asked before a window is open. Always false on systems other than Linux.</summary>
    public static bool IsSurelyMissing => OperatingSystem.IsLinux() && !Array.Exists(Devices, Path.Exists);

    /// <summary>Whether the processor draws: everything beyond the plainest picture takes too long then.</summary>
    public static bool IsMissing => SoftwareRenderers.Any(name => Name.Contains(name, StringComparison.OrdinalIgnoreCase));

    /// <summary>The renderer's name. Empty: the driver doesn't say.</summary>
    public static string Name =>
        Has("glGetString") ? Marshal.PtrToStringUTF8(((delegate* unmanaged<int, nint>)Function("glGetString"))(Renderer)) ?? "" : "";

    public static bool Has(params ReadOnlySpan<string> functions)
    {
        foreach (var name in functions)
            if (Function(name) == 0) return false;
        return true;
    }

    /// <summary>The address of an OpenGL function that the graphics library doesn't offer itself. 0: the driver doesn't have it.</summary>
    public static nint Function(string name)
    {
        foreach (var library in Libraries)
        {
            if (!NativeLibrary.TryLoad(library, out var handle)) continue;
            if (NativeLibrary.TryGetExport(handle, name, out var address)) return address;

            // Windows itself knows the oldest functions only, and asks the driver for all others.
            if (!NativeLibrary.TryGetExport(handle, "wglGetProcAddress", out var getAddress)) continue;
            var text = Marshal.StringToCoTaskMemUTF8(name);
            address = ((delegate* unmanaged<nint, nint>)getAddress)(text);
            Marshal.FreeCoTaskMem(text);
            return address;
        }
        return 0;
    }
}
