using System.Net;

namespace Draskel.Backend.Tests;

public class EntranceTests
{
    [Theory]
    [InlineData("203.0.113.7", "203.0.113.7", "203.0.113.8", 200)]
    [InlineData("2001:db8::1", "2001:db8::2", "2001:db8:0:1::1", 200)]    // one customer has them all
    [InlineData("127.0.0.1", "127.0.0.1", null, 300)]    // only the whole house is full
    public void Nobody_takes_all_lines(string one, string alike, string? other, int expected)
    {
        var entrance = new Entrance(most: 300);
        Assert.Equal(expected, Enumerable.Range(0, 500).Count(i => entrance.Enter(IPAddress.Parse(i % 2 == 0 ? one : alike))));
        if (other != null) Assert.Equal(100, Enumerable.Range(0, 500).Count(_ => entrance.Enter(IPAddress.Parse(other))));
        entrance.Leave(IPAddress.Parse(one));
        Assert.True(entrance.Enter(IPAddress.Parse(alike)));
        Assert.False(entrance.Enter(IPAddress.Parse(alike)));
    }
}
