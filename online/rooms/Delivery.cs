using System.Runtime.InteropServices;
using Draskel.Lockstep;

namespace Draskel.Online;

/// A frame that somebody was asked for, on its way to the relay.
internal sealed class Delivery(SessionMember from, ChecksumPoll poll, ulong checksum, int since)
{
    private readonly List<byte> _arrived = [];

    public SessionMember From => from;
    public ChecksumPoll Poll => poll;

    /// What he has said that it hashes to.
    public ulong Checksum => checksum;

    /// Most have seen the same.
    public bool IsCommon => poll.Result?.Sight.Checksum == checksum;

    /// The tick in which he was asked.
    public int Since => since;

    /// As much of it as is here.
    public ReadOnlySpan<byte> Arrived => CollectionsMarshal.AsSpan(_arrived);

    /// Of the whole frame. None before its end is here.
    public Task<ulong?>? Hash { get; private set; }

    /// He has seen the same, or hasn't said yet what he has seen.
    public bool MayBeOf(Slot slot) => (poll.SeenBy(slot) ?? checksum) == checksum;

    public void Add(ReadOnlySpan<byte> slice) => _arrived.AddRange(slice);

    public void End(Func<Func<ulong?>, Task<ulong?>> hashing) => Hash = hashing(() => SnapshotHash.OfPacked(Arrived));
}
