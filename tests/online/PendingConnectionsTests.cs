using System.Net;

namespace Draskel.Online.Tests;

public sealed class PendingConnectionsTests
{
    private readonly PendingConnections<string> _strangers = new(
        static who => who.StartsWith("idle", StringComparison.Ordinal), static who => who.StartsWith("waits", StringComparison.Ordinal))
    {
        MostOfOneNetwork = 16,
    };

    [Theory]
    [InlineData("10.0.0.1", "10.0.0.1", false)]
    [InlineData("10.0.0.1", "::ffff:10.0.0.1", false)]
    [InlineData("10.0.0.1", "10.0.0.2", true)]
    [InlineData("2001:db8:0:1::1", "2001:db8:0:1:ffff::2", false)]
    [InlineData("2001:db8:0:1::1", "2001:db8:0:2::1", false)]    // one home may have all of these
    [InlineData("2001:db8:0:1::1", "2001:db8:1:1::1", true)]
    public void One_home_has_few_places(string crowd, string other, bool hasRoom)
    {
        for (var i = 0; i < _strangers.MostOfOneNetwork; i++)
        {
            Assert.True(_strangers.HasRoomFor(IPAddress.Parse(crowd), default));
            _strangers.Add($"{i}", IPAddress.Parse(crowd), default);
        }

        Assert.Equal(hasRoom, _strangers.HasRoomFor(IPAddress.Parse(other), default));
    }

    /// <summary>When a network has too many connections, its oldest idle one is ended. A connection that asks for a room stays, and one that waits for its
    /// squad's leader is ended only if no other is idle.</summary>
    [Fact]
    public void The_oldest_idle_one_of_a_network_goes_for_the_next_player()
    {
        var (home, other) = (IPAddress.Parse("10.0.0.1"), IPAddress.Parse("10.0.0.2"));
        _strangers.Add("idle elsewhere", other, default);
        _strangers.Add("asks", home, default);
        _strangers.Add("waits", home, default);
        for (var i = 2; i < _strangers.MostOfOneNetwork; i++) Assert.Empty(_strangers.Add($"idle {i}", home, default));
        Assert.False(_strangers.HasRoomFor(home, Subnet.TimeToSpeak / 2));    // each has time to say whose it is
        Assert.True(_strangers.HasRoomFor(home, Subnet.TimeToSpeak));
        for (var i = 2; i < _strangers.MostOfOneNetwork; i++) Assert.Equal([$"idle {i}"], _strangers.Add($"player {i}", home, Subnet.TimeToSpeak));
        Assert.Equal(["waits"], _strangers.Add("another player", home, Subnet.TimeToSpeak));
        Assert.False(_strangers.HasRoomFor(home, Subnet.TimeToSpeak));
    }

    [Fact]
    public void A_crowd_pushes_out_its_own_and_never_a_single_player()
    {
        _strangers.Add("player", IPAddress.Parse("10.1.0.1"), default);
        var gone = new List<string>();
        for (var i = 0; i < 3 * PendingConnections<string>.Most; i++)
            gone.AddRange(_strangers.Add($"{i}", new IPAddress([10, 0, 0, (byte)(i % 200)]), TimeSpan.FromSeconds(1)));

        Assert.Equal(PendingConnections<string>.Most, _strangers.Count);
        Assert.Equal((2 * PendingConnections<string>.Most) + 1, gone.Distinct().Count());
        Assert.True(_strangers.Contains("player"));
        Assert.Equal(["player"], _strangers.TakeOlder(TimeSpan.FromSeconds(1)));
    }
}
