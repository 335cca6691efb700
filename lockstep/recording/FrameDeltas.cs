using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>The bytes of a frame from tick to tick, written as what has changed. A frame's length is a multiple of 64.</summary>
internal sealed class FrameDeltas
{
    private ulong[] _words = [];
    private int _count;

    public ReadOnlySpan<byte> Bytes => MemoryMarshal.AsBytes(_words.AsSpan(0, _count));

    public void Write(BinaryWriter to, ReadOnlySpan<byte> frame)
    {
        var next = MemoryMarshal.Cast<byte, ulong>(frame);
        Resize(next.Length);
        to.Write7BitEncodedInt(next.Length);
        for (var at = 0; at < next.Length;)
        {
            var same = next[at..].CommonPrefixLength(_words.AsSpan(at, _count - at));
            at += same;
            var changed = 0;
            while (at + changed < next.Length && next[at + changed] != _words[at + changed]) changed++;
            to.Write7BitEncodedInt(same);
            to.Write7BitEncodedInt(changed);
            for (; changed > 0; changed--, at++)
            {
                // Stores the old value XOR the new one. It is mostly zeros, for example for a counter that went up by one, and so compresses well.
                to.Write(next[at] ^ _words[at]);
                _words[at] = next[at];
            }
        }
    }

    public void Read(BinaryReader from)
    {
        Resize(RecordingReader.ReadLength(from, most: FrameMemory.BlockSize / sizeof(ulong)));
        for (var at = 0; at < _count;)
        {
            var same = RecordingReader.ReadLength(from, most: _count - at);
            at += same;
            var changed = RecordingReader.ReadLength(from, most: _count - at);
            RecordingReader.Demand(same + changed > 0);
            for (; changed > 0; changed--) _words[at++] ^= from.ReadUInt64();
        }
    }

    private void Resize(int count)
    {
        if (count > _words.Length) Array.Resize(ref _words, count + (count / 4));
        if (count < _count) _words.AsSpan(count, _count - count).Clear();
        _count = count;
    }
}
