using System.Runtime.InteropServices;

namespace Draskel.Engine;

/// <summary>Gives memory back to the system if the program no longer uses it.</summary>
internal static unsafe class MemoryTrimmer
{
    /// <summary>In bytes. A smaller heap isn't collected: the gain wouldn't be worth the pause.</summary>
    private const long LargeHeap = 32 << 20;

    /// <summary>Call it after large work, when a short pause does no harm.</summary>
    public static void GiveBack()
    {
        if (GC.GetTotalMemory(forceFullCollection: false) > LargeHeap)
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);

        // Returns memory that the graphics library has freed. Systems other than Linux take it back by themselves.
        if (OperatingSystem.IsLinux() && NativeLibrary.TryLoad("libc.so.6", out var library)
            && NativeLibrary.TryGetExport(library, "malloc_trim", out var trim)) ((delegate* unmanaged<nuint, int>)trim)(0);
    }
}
