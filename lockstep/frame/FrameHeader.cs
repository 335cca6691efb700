using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>The beginning of every frame's memory. It refers to everything else by offsets from the beginning, so that a copy of the bytes is a working
/// frame.</summary>
[StructLayout(LayoutKind.Sequential)]
internal unsafe struct FrameHeader
{
    public int Number;

    /// <summary>How many bytes from the block's start are in use. No tick makes this number smaller.</summary>
    public int Used;

    /// <summary>How many entities have been created so far. Each new entity gets this number as its stamp. By the stamps, a loop over entities skips those that
    /// were created after it began.</summary>
    public int Creations;

    /// <summary>Set when a component was taken away in this tick, so that its bytes are cleared at the start of the next.</summary>
    public int AnyReleased;

    public int HeapSlots;
    public int FreeHeapSlot;

    /// <summary>The offset of a list that says which storage was released in this tick, so that it can be cleared at the start of the next. Each entry is the
    /// offset of a piece of storage, then its size class.</summary>
    public int ReleasedStorage;
    public int ReleasedStorageCount;
    public int ReleasedStorageClass;
    private readonly int _gap;

    public fixed int FreeStorage[FrameHeap.SizeClasses];
    public fixed int HeapChunks[FrameHeap.MaxChunks];

    public FrameworkState State;
}

/// <summary>The values that the framework itself keeps in every frame.</summary>
[Record, NotInPrototype]
public partial struct FrameworkState
{
    /// <summary>How many seconds a tick lasts. Zero while the raid is paused.</summary>
    public Fixed DeltaTime;
    public AssetGuid Map;
    public RandomGenerator Random;

    /// <summary>A bit for each slot whose player was there in this tick.</summary>
    public int PresentPlayers;

    /// <summary>A bit for each slot whose player was connected when <c>PlayerConnectionSystem</c> last notified the other systems.</summary>
    public int ConnectedPlayers;
    public int DisabledSystemCount;

    /// <summary>How many ticks have run, without those during pauses.</summary>
    public int Clock;

    public SystemFlags DisabledSystems;
    public PhysicsState Physics;
    public NavigationState Navigation;
}

/// <summary>A bit for each of the game's systems, by its <c>SystemBase.Index</c>.</summary>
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
