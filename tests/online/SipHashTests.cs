namespace Draskel.Online.Tests;

public sealed class SipHashTests
{
    /// <summary>The first hash is the example in the authors' paper. The second one is the hash of an empty message.</summary>
    [Theory]
    [InlineData(15, 0xa129ca6149be45e5)]
    [InlineData(0, 0x726fdb47dd0e0e31)]
    public void It_gives_what_its_authors_have_published(int length, ulong hash)
    {
        var bytes = Enumerable.Range(0, 16).Select(static i => (byte)i).ToArray();
        Assert.Equal(hash, SipHash.Of(new(BitConverter.ToUInt64(bytes, 8), BitConverter.ToUInt64(bytes, 0)), bytes.AsSpan(0, length)));
    }
}
