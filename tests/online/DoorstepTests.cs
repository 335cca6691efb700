using System.Net;

namespace Draskel.Online.Tests;

/// What reaches the relay from the net, before anybody reads it.
public sealed class DoorstepTests
{
    private static readonly IPEndPoint Player = new(IPAddress.Parse("10.0.0.1"), 4000);
    private static readonly Hello Hello = new("a", Guid.NewGuid(), "1", Time: 1);

    private readonly List<(IPEndPoint To, byte[] Number)> _answers = [];
    private readonly Caller _caller = new(Seal.SecretOf(Hello.UserId, Hello.Key, "of the relays"), Hello.Time);
    private readonly Doorstep _door;
    private TimeSpan _now;

    public DoorstepTests() => _door = new Doorstep(() => _now, (to, number) => _answers.Add((to, number))) { Secret = "of the relays" };

    [Theory]
    [InlineData("10.0.0.1", 4000, 0, true)]
    [InlineData("10.0.0.1", 4000, 9, true)]
    [InlineData("10.0.0.1", 4000, 20, false)]
    [InlineData("10.0.0.1", 4001, 0, false)]
    [InlineData("10.0.0.2", 4000, 0, false)]
    public void A_number_opens_only_to_the_address_that_was_told_it_and_not_for_long(string address, int port, int secondsLater, bool isLetIn)
    {
        Assert.Empty(Arrive(Player, Hello.ToBytes()));
        byte[] answer = [0, .. _answers[^1].Number];
        var (from, length) = (Player, answer.Length);
        _caller.ProcessInboundPacket(ref from, ref answer, ref length);
        _now += TimeSpan.FromSeconds(secondsLater);
        Assert.Equal(isLetIn, Arrive(new IPEndPoint(IPAddress.Parse(address), port), Hello.ToBytes()).Length > 0);
        Assert.Single(_answers);
    }

    [Fact]
    public void Who_asks_gets_one_answer_no_longer_than_the_question()
    {
        // The sockets' library puts one byte before the number.
        Assert.Empty(Arrive(Player, 1));
        Assert.Equal(Player, Assert.Single(_answers).To);
        Assert.Equal(Seal.Size, _answers[0].Number.Length);
    }

    private byte[] Arrive(IPEndPoint from, params byte[] packet)
    {
        var (offset, length) = (0, packet.Length);
        byte[] bytes = [.. packet, .. new byte[Seal.Size]];
        _caller.ProcessOutBoundPacket(ref from, ref bytes, ref offset, ref length);
        _door.ProcessInboundPacket(ref from, ref bytes, ref length);
        return bytes[..length];
    }
}
