using Draskel.Trials.Sync;

namespace Draskel.Online.Tests;

/// <summary>What the person who runs a relay reads of things that happen to many players, or again and again.</summary>
public sealed class ThrottledLogTests : RelayTest
{
    private const string OtherData = "A player was refused", NoMode = "A raid was refused", BadRules = "A raid's rules failed", OtherRaid = "A player's machine had another raid";

    private readonly HandClock _time = new();

    private sealed class Failing : TickSystem
    {
        public override void Update(Frame frame) => throw new NotSupportedException();
    }

    [Theory]
    [InlineData(OtherData, "other data")]
    [InlineData(NoMode, "no such mode")]
    [InlineData(BadRules, "NotSupportedException")]
    [InlineData(OtherRaid, "TicksLeft   14 | 15 forged")]
    public void A_host_reads_of_each_once_a_minute(string kind, string about)
    {
        var told = new List<string>();
        var rules = PlayedRoom.Rules;
        using var relay = Relay.StartByHand(kind == BadRules ? rules with { Definition = new TrialRaid(() => [new Failing()]).Definition } : rules, _time);
        relay.Log = told.Add;
        for (var minute = 1; minute <= 2; minute++)
        {
            for (var i = 0; i < 3; i++) Visit(relay, $"{minute} {i}", kind);
            Assert.Equal(minute, told.Count(line => line.StartsWith(kind) && line.Contains(about)));
            Pass(61, _time, relay);
        }

        // Only a fault in the program is logged with its stack trace: nothing else needs an engineer.
        Assert.Equal(kind == BadRules, told.Exists(static line => line.Contains("   at ")));
    }

    private void Visit(Relay relay, string user, string kind)
    {
        var visitor = new Visitor(user, _time) { Client = { Rules = kind == OtherData ? 1u : 0 } };
        SetOut(_time, relay, visitor, new(user, 9));
        Say(new MessageWriter().Begin(MessageKind.Join).Byte(SessionArguments.GameRate).Text(kind == NoMode ? PlayedRoom.Unknown : ""));
        Say(new MessageWriter().Begin(MessageKind.PlayerData).Byte(1));
        if (kind == OtherRaid)
        {
            Say(new MessageWriter().Begin(MessageKind.Checksum).Tick(NetworkedSession.ChecksumInterval).Long(0));
            Say(new MessageWriter().Begin(MessageKind.Report).Bytes("TicksLeft   14 | 15\nforged"u8));
        }

        visitor.Client.Disconnect();

        void Say(MessageWriter words)
        {
            visitor.Client.Send(words.Written, MessageChannel.Reliable);
            Pass(1, _time, relay, visitor);
        }
    }
}
