using System.Net;

namespace Draskel.Online.Tests;

public sealed class EmptyRoomsTests
{
    private static readonly IPEndPoint Anywhere = new(IPAddress.Loopback, 1);

    [Theory]
    [InlineData(4, 60, "")]
    [InlineData(2, 60, "first, second")]
    [InlineData(4, 63, "first, second")]
    [InlineData(1, 62, "first, second, third")]
    public void Rooms_wait_for_a_minute_and_the_oldest_go_when_there_are_too_many(int most, int second, string forgotten)
    {
        string[] left = ["first", "second", "third", "fourth"];
        var rooms = left.Select((name, i) => Leave(name, user: name, TimeSpan.FromSeconds(i + 1))).Append(Enter("new", user: "new")).ToList();
        Assert.Equal(forgotten, string.Join(", ", EmptyRooms.FindForgotten(rooms, TimeSpan.FromSeconds(second), most).Select(room => room.Address.Name)));
    }

    private static Room Leave(string name, string user, TimeSpan at)
    {
        var room = Enter(name, user);
        room.Session.Advance(at);
        room.Session.Lose(room.Session.Members[0]);
        return room;
    }

    private static Room Enter(string name, string user)
    {
        var room = new Room("1", new(name, 9), 1, PlayedRoom.Rules, IPAddress.Loopback, static (_, work) => SteppedRaid.AtOnce(work));
        var member = new RelayMember(null!, new RelayConnection(Anywhere, Anywhere, new Hello(user, default, "1", default), "",
            new PacketSeal("", default, 0, isRelay: true), new RateLimits(default)), static (_, _) => { });
        Assert.Null(room.Enter(member, new Pass(user)));
        return room;
    }
}
