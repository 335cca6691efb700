using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>The blocks of native memory for frames. The operating system provides real memory only for the parts of a block that are used.</summary>
internal static unsafe class FrameMemory
{
    public const int BlockSize = 32 << 20;

    private static readonly TimeSpan FreeInterval = TimeSpan.FromMinutes(2);

    private static readonly Stack<nint> Free = new();

    private static readonly Timer FreeTimer = new(static _ => FreeUnused(), null, FreeInterval, FreeInterval);

    /// <summary>How many of the free blocks haven't been used since <c>FreeUnused</c> last ran.</summary>
    private static int _unused;

    /// <summary>The memory that all frames of ended sessions share: zeros, which read as no entities, no lists and no map.</summary>
    private static readonly nint Nothing = (nint)NativeMemory.AllocZeroed(1 << 20);

    public static byte* Empty => (byte*)Nothing;

    /// <summary>A block of zeros.</summary>
    public static byte* Take()
    {
        lock (Free)
        {
            if (Free.TryPop(out var block))
            {
                _unused = Math.Min(_unused, Free.Count);
                return (byte*)block;
            }
        }

        return (byte*)NativeMemory.AllocZeroed(BlockSize);
    }

    public static void Return(byte* block, int used)
    {
        NativeMemory.Clear(block, (nuint)used);
        lock (Free) Free.Push((nint)block);
    }

    /// <summary>Frees blocks that weren't needed for a while. Otherwise, a server would keep what its busiest evening took.</summary>
    private static void FreeUnused()
    {
        lock (Free)
        {
            for (; _unused > 0; _unused--) NativeMemory.Free((void*)Free.Pop());
            _unused = Free.Count;
        }
    }
}
