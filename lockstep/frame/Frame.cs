using System.IO.Hashing;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>The whole state of a raid at one tick, in one block of native memory that never moves. Only the simulation changes it. All other code just reads
/// it.</summary>
public sealed unsafe partial class Frame
{
    public const int MaxEntities = 4096;
    private const int Words = MaxEntities / 64;

    private readonly int _globalsOffset;
    private readonly int _size;

    /// <summary>A bit for each word of <c>_alive</c> that may have a living entity, then the same for each component's owners. Loops skip the words whose bit
    /// isn't set. A set bit may be wrong, an unset one never is. This isn't part of the raid's state.</summary>
    private readonly ulong* _wordsInUse;
    private readonly ulong[] _wordsInUseMemory;

    private byte* _block;
    private FrameHeader* _head;
    private int* _versions;
    private int* _stamps;
    private ulong* _alive;
    private ulong* _reserved;
    private ulong* _dying;
    private int* _pages;
    private ulong* _owners;
    private ulong* _released;

    internal Frame(SessionContext context, bool verified)
    {
        Context = context;
        IsVerified = verified;
        _commands = new Command?[context.PlayerCount];
        Colliders = new ColliderIndex(this);

        var types = context.Schema.ComponentCount;
        _wordsInUseMemory = GC.AllocateArray<ulong>(types + 3, pinned: true);
        _wordsInUse = (ulong*)System.Runtime.CompilerServices.Unsafe.AsPointer(ref _wordsInUseMemory[0]);
        _globalsOffset = Align(sizeof(FrameHeader) + (MaxEntities * 8) + (Words * 8 * 3) + (types * Words * (4 + 8 + 8)));
        _size = Align(_globalsOffset + context.Schema.GlobalsSize);
        Attach(FrameMemory.Take());
        _head->Used = _size;
        _head->State.DeltaTime = context.TickLength;
        _head->State.Random = new RandomGenerator(unchecked((ulong)context.Config.Seed));
    }

    public SessionContext Context { get; }

    /// <summary>The tick that the frame shows. 0: the session's start. Times are measured with <c>Clock</c>.</summary>
    public int Number => _head->Number;

    /// <summary>The raid's own clock, in ticks. It stops while the raid is paused, so rules and views measure times with it.
    /// <para><c>Number</c> also counts the ticks of a pause. It is for everything that a pause doesn't stop: the pause itself, players' inputs, commands and
    /// the answers to them, connections and their time-outs, and recordings.</para></summary>
    public int Clock => _head->State.Clock;

    /// <summary>True: all peers have this very state. False: it is predicted, and may still turn out wrong.</summary>
    public bool IsVerified { get; internal set; }
    public bool IsPredicted => !IsVerified;

    /// <summary>True: the session has ended, and the frame is empty.</summary>
    public bool IsGone { get; private set; }

    public int UpdateRate => Context.UpdateRate;

    /// <summary>How many player slots there are, taken or not.</summary>
    public int PlayerCount => Context.PlayerCount;

    public ref Fixed DeltaTime => ref _head->State.DeltaTime;
    public ref RandomGenerator RNG => ref _head->State.Random;

    /// <summary>The lists that components and globals hold.</summary>
    public FrameHeap Heap => new(this);

    /// <summary>The values that the framework itself keeps in the frame, such as the map and the random generator.</summary>
    public ref FrameworkState State => ref _head->State;

    public ref T Globals<T>() where T : unmanaged => ref *(T*)(_block + _globalsOffset);

    /// <summary>How many words of 64 entities there are, up to the last one that may have a living entity.</summary>
    internal int WordsWithEntities => 64 - BitOperations.LeadingZeroCount(*_wordsInUse);

    /// <summary>How many bytes a copy of the frame takes.</summary>
    public int UsedBytes => _head->Used;

    /// <summary>The frame's whole state as bytes. All peers have to agree on them.</summary>
    public ReadOnlySpan<byte> Bytes => new(_block, _head->Used);

    public ulong Checksum() => XxHash3.HashToUInt64(Bytes);

    /// <summary>Takes over another frame's state. References into this frame show the new values from then on.</summary>
    public void CopyFrom(Frame other)
    {
        Take(other.Bytes);
        other._wordsInUseMemory.CopyTo(_wordsInUseMemory, 0);
    }

    public void CopyFrom(ReadOnlySpan<byte> bytes)
    {
        Take(bytes);
        for (var set = 0; set < _wordsInUseMemory.Length; set++)
        {
            var words = 0UL;
            for (var word = 0; word < Words; word++) words |= _alive[(set * Words) + word] != 0 ? 1UL << word : 0;
            _wordsInUse[set] = words;
        }
    }

    private void Take(ReadOnlySpan<byte> bytes)
    {
        var before = _head->Used;
        bytes.CopyTo(new Span<byte>(_block, FrameMemory.BlockSize));
        if (before > bytes.Length) NativeMemory.Clear(_block + bytes.Length, (nuint)(before - bytes.Length));
        Colliders.Forget();
    }

    /// <summary>The systems that implement an interface, in list order.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T[] Handlers<T>() where T : class => Context.Handlers<T>();

    public bool IsEnabled(object system) =>
        _head->State.DisabledSystemCount == 0 || !_head->State.DisabledSystems.IsSet(((SystemBase)system).Index);

    public void SetEnabled(SystemBase system, bool enabled)
    {
        if (IsEnabled(system) == enabled) return;
        _head->State.DisabledSystems.Set(system.Index, !enabled);
        _head->State.DisabledSystemCount += enabled ? -1 : 1;
        if (enabled) system.OnEnabled(this);
    }

    /// <summary>Starts the next tick. It clears the memory that the last tick released. Until now, code could still write there through old references without
    /// doing harm.</summary>
    internal void BeginTick()
    {
        _head->Number++;
        if (_head->State.DeltaTime != 0) _head->State.Clock++;
        if (_head->AnyReleased != 0) ClearReleased();
        Heap.ClearReleased();
        new ReadOnlySpan<ulong>(_alive, Words).CopyTo(new Span<ulong>(_reserved, Words));
    }

    /// <summary>Frees the frame's memory. From now on, the frame reads as one without entities.</summary>
    internal void Dispose()
    {
        if (IsGone) return;
        var block = _block;
        Attach(FrameMemory.Empty);
        IsGone = true;
        FrameMemory.Return(block, ((FrameHeader*)block)->Used);
    }

    internal byte* At(int offset) => _block + offset;

    internal ref FrameHeader Head => ref *_head;

    /// <summary>Reserves zeroed bytes at the end of the used memory, and returns their offset. 0: the frame is full. That happens on all peers in the same
    /// tick.</summary>
    internal int Grow(int bytes)
    {
        var offset = _head->Used;
        var end = Align(offset + bytes);
        if (end > FrameMemory.BlockSize)
        {
            Context.Log.Error("The frame is full: nothing more can be created in this raid.");
            return 0;
        }

        _head->Used = end;
        return offset;
    }

    private static int Align(int offset) => (offset + 63) & ~63;

    private void Attach(byte* block)
    {
        var types = Context.Schema.ComponentCount;
        _block = block;
        _head = (FrameHeader*)block;
        var at = block + ((sizeof(FrameHeader) + 7) & ~7);
        _versions = Take<int>(ref at, MaxEntities);
        _stamps = Take<int>(ref at, MaxEntities);
        _alive = Take<ulong>(ref at, Words);
        _reserved = Take<ulong>(ref at, Words);
        _dying = Take<ulong>(ref at, Words);
        _owners = Take<ulong>(ref at, types * Words);
        _released = Take<ulong>(ref at, types * Words);
        _pages = Take<int>(ref at, types * Words);
    }

    private static T* Take<T>(ref byte* at, int count) where T : unmanaged
    {
        var result = (T*)at;
        at += count * sizeof(T);
        return result;
    }

    private void ClearReleased()
    {
        _head->AnyReleased = 0;
        var components = Context.Schema.Components;
        for (var type = 0; type < components.Length; type++)
        {
            for (var word = 0; word < Words; word++)
            {
                var place = (type * Words) + word;
                var bits = _released[place];
                if (bits == 0) continue;
                _released[place] = 0;

                // Only a damaged frame has released what it never had. The relay's frame will replace it.
                if (_pages[place] == 0) continue;

                var size = components[type]!.Size;
                for (bits &= ~_owners[place]; bits != 0; bits &= bits - 1)
                    NativeMemory.Clear(_block + _pages[place] + (BitOperations.TrailingZeroCount(bits) * size), (nuint)size);
            }
        }
    }
}
