using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// The beginning of every frame's block. All places in it are offsets from the block's start, so that a copy is a frame too.
[StructLayout(LayoutKind.Sequential)]
internal unsafe struct FrameHead
{
    public int Number;

    /// The bytes from the block's start that mean something. They only ever grow.
    public int Used;

    /// Counts created entities: a pass over entities skips those with a higher stamp than it began with.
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

    /// A bit for each slot as the connection system last told it.
    public int ConnectedPlayers;
    public int DisabledSystemCount;

    /// The ticks in which time passed.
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
