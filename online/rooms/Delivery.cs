using System.Runtime.InteropServices;
using Draskel.Lockstep;

namespace Draskel.Online;

/// A frame that somebody was asked for, on its way to the relay.
internal sealed class Delivery(SessionMember from, Verdict verdict, int since)
{
    private readonly List<byte> _arrived = [];

    public SessionMember From => from;
    public Verdict Verdict => verdict;

    /// The tick in which he was asked.
    public int Since => since;

    /// As much of it as is here.
    public ReadOnlySpan<byte> Arrived => CollectionsMarshal.AsSpan(_arrived);

    /// Of the whole frame. None before its end is here.
    public Task<ulong?>? Hash { get; private set; }

    public void Add(ReadOnlySpan<byte> slice) => _arrived.AddRange(slice);

    public void End(Func<Func<ulong?>, Task<ulong?>> hashing) => Hash = hashing(() => SnapshotHash.OfPacked(Arrived));
}
