using System.Runtime;
using System.Runtime.InteropServices;

namespace Draskel.Engine;

/// <summary>Chooses when .NET collects garbage, and when memory that the program no longer uses goes back to the system.</summary>
public static unsafe class MemoryTrimmer
{
    /// <summary>In bytes. A smaller heap isn't collected: the gain wouldn't be worth the pause.</summary>
    private const long LargeHeap = 32 << 20;

    /// <summary>In bytes. A raid leaves eight million a minute.</summary>
    private const long MostGarbage = 64 << 20;

    /// <summary>How many bytes of objects may come that .NET keeps apart, since each is larger than 85,000.</summary>
    private const long LargeObjects = 16 << 20;

    /// <summary>Keeps .NET from collecting garbage until there is <c>MostGarbage</c> more, or until <c>GiveBack</c> is called: each collection makes a frame
    /// late. Call it when a short pause does no harm.</summary>
    public static void PutOffCollections()
    {
        try
        {
            if (GCSettings.LatencyMode == GCLatencyMode.NoGCRegion) GC.EndNoGCRegion();
            GC.TryStartNoGCRegion(MostGarbage + LargeObjects, LargeObjects);
        }
        catch (InvalidOperationException)
        {
            // Another thread has just used up the room for garbage. .NET collects it as usual.
        }
    }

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
