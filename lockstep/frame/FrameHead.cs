using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// The beginning of every frame's block. All places in it are offsets from the block's start, so that a copy is a frame too.
[StructLayout(LayoutKind.Sequential)]
internal unsafe struct FrameHead
{
    public int Number;

    /// How many bytes from the block's start are in use. This only ever grows.
    public int Used;

    /// Counts created entities. Each gets the count as its stamp, and a pass skips those that were created after it began.
    public int Creations;

    /// Set when a component was taken away in this tick, so that its bytes are cleared at the start of the next.
    public int AnyReleased;

    public int HeapSlots;
    public int FreeHeapSlot;

    /// Storage that lists have let go in this tick: pairs of offset and size class.
    public int ReleasedStorage;
    public int ReleasedStorageCount;
    public int ReleasedStorageClass;
    private readonly int _gap;

    public fixed int FreeStorage[FrameHeap.SizeClasses];
    public fixed int HeapChunks[FrameHeap.MaxChunks];

    public FrameworkState State;
}

/// The values that the framework itself keeps in every frame.
[Record, NotInPrototype]
public partial struct FrameworkState
{
    /// Seconds a tick. Zero while the raid is paused.
    public Fixed DeltaTime;
    public AssetGuid Map;
    public RandomGenerator Random;

    /// A bit for each slot whose player was there in this tick.
    public int PresentPlayers;

    /// A bit for each slot whose player is connected, as systems were last notified.
    public int ConnectedPlayers;
    public int DisabledSystemCount;

    /// How many ticks there were without those of pauses.
    public int Clock;

    public SystemFlags DisabledSystems;
    public PhysicsState Physics;
    public NavigationState Navigation;
}

/// A bit for each system of the list.
[InlineArray(16)]
public struct SystemFlags
{
    private ulong _word;

    public readonly bool IsSet(int system) => (((ReadOnlySpan<ulong>)this)[system >> 6] & (1UL << (system & 63))) != 0;

    public void Set(int system, bool on)
    {
        ref var word = ref ((Span<ulong>)this)[system >> 6];
        word = on ? word | (1UL << (system & 63)) : word & ~(1UL << (system & 63));
    }
}
