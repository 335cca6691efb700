using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// The native blocks that frames live in. The system gives real memory only where a block is touched.
internal static unsafe class FrameMemory
{
    public const int BlockSize = 32 << 20;

    private static readonly Stack<nint> Free = new();

    /// What a frame reads after its session has ended: no entity, no list, no map.
    private static readonly nint Nothing = (nint)NativeMemory.AllocZeroed(1 << 20);

    public static byte* Empty => (byte*)Nothing;

    /// A block of zeros.
    public static byte* Take()
    {
        lock (Free)
        {
            if (Free.TryPop(out var block)) return (byte*)block;
        }

        return (byte*)NativeMemory.AllocZeroed(BlockSize);
    }

    public static void Return(byte* block, int used)
    {
        NativeMemory.Clear(block, (nuint)used);
        lock (Free) Free.Push((nint)block);
    }
}
