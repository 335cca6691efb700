using System.Net;

namespace Draskel.Online.Tests;

/// What reaches the relay from the net, before anybody reads it.
public sealed class DoorstepTests
{
    private static readonly IPEndPoint Player = new(IPAddress.Parse("10.0.0.1"), 4000);

    private readonly List<(IPEndPoint To, byte[] Number)> _answers = [];
    private readonly Doorstep _door;

    public DoorstepTests() => _door = new Doorstep((to, number) => _answers.Add((to, number)));

    [Theory]
    [InlineData("10.0.0.1", 4000, true)]
    [InlineData("10.0.0.1", 4001, false)]
    [InlineData("10.0.0.2", 4000, false)]
    public void A_number_opens_only_to_the_address_that_was_told_it(string address, int port, bool isLetIn)
    {
        var number = new OwnNumber { Value = Ask(Player) };
        Assert.Equal(isLetIn ? [7, 8, 9] : [], Arrive(number, new IPEndPoint(IPAddress.Parse(address), port), 7, 8, 9));
        Assert.Single(_answers);
    }

    [Fact]
    public void Who_asks_gets_one_answer_no_longer_than_the_question()
    {
        // The sockets' library puts one byte before the number.
        Assert.Empty(Arrive(new OwnNumber(), Player, 1));
        Assert.Equal(Player, Assert.Single(_answers).To);
        Assert.Equal(OwnNumber.Size, _answers[0].Number.Length);
        Assert.Empty(Arrive(new OwnNumber { Value = 1 }, Player, 1));
        Assert.Single(_answers);
    }

    private ulong Ask(IPEndPoint from)
    {
        Arrive(new OwnNumber(), from, 1);
        return BitConverter.ToUInt64(_answers[^1].Number);
    }

    private byte[] Arrive(OwnNumber sender, IPEndPoint from, params byte[] packet)
    {
        var (offset, length) = (0, packet.Length);
        var bytes = new byte[length + OwnNumber.Size];
        packet.CopyTo(bytes, 0);
        sender.ProcessOutBoundPacket(ref from, ref bytes, ref offset, ref length);
        _door.ProcessInboundPacket(ref from, ref bytes, ref length);
        return bytes[..length];
    }
}
