using System.Text.Json;
using System.Text.Json.Serialization;

namespace Draskel.Online.Tests;

/// <summary>What a player writes to another one is drawn on the other player's screen. Nothing in it may count as a tag, which could make letters
/// huge.</summary>
public class PlainTextTests
{
    private const string Huge = "<size=1500>W", Harmless = "size=1500>W";

    private sealed record Worn([property: JsonPropertyName("userID")] string? UserId);

    [Fact]
    public void No_message_from_elsewhere_brings_a_tag()
    {
        using var refusal = JsonDocument.Parse(BackendProtocol.Answer(1, new Refusal(400, Huge)));
        Assert.Equal(Harmless, BackendProtocol.Read<Refusal>(refusal.RootElement.GetProperty("e")).Message);

        using var party = JsonDocument.Parse(BackendProtocol.Event(new PresenceChange(null, [new("ben", Huge, "1")], null)));
        Assert.Equal(Harmless, Assert.Single(BackendProtocol.Read<PresenceChange>(party.RootElement.GetProperty("d")).Joins!).Username);

        Assert.Equal(Harmless, PartyBody.Read<Worn>(JsonSerializer.SerializeToUtf8Bytes(new Worn(Huge))).UserId);
        Assert.Equal(Harmless, new MessageReader(new MessageWriter().Begin(0).Text(Huge).Written).Text());
    }

    /// <summary>The game once ended because it read the name of a player that was null.</summary>
    [Fact]
    public void No_message_from_elsewhere_leaves_a_gap()
    {
        using var nothing = JsonDocument.Parse("null");
        Assert.Throws<JsonException>(() => BackendProtocol.Read<Account>(nothing.RootElement));
        Assert.Null(BackendProtocol.Read<Pass?>(nothing.RootElement));    // the player may not enter

        using var gap = JsonDocument.Parse("""{ "PartyId": null, "Joins": [null], "Leaves": null }""");
        Assert.Throws<JsonException>(() => BackendProtocol.Read<PresenceChange>(gap.RootElement));
    }

    /// <summary>Each letter of a text is work for the window, and each region is pinged. So a message with too many of them is cut or refused.</summary>
    [Fact]
    public void No_message_from_elsewhere_brings_more_than_the_game_can_take()
    {
        using var account = JsonDocument.Parse(BackendProtocol.Answer(1, new Account(new("anna", "ANNA", new('W', 240_000), true))));
        Assert.InRange(BackendProtocol.Read<Account>(account.RootElement.GetProperty("r")).DisplayName.Length, 100, 1000);

        using var regions = JsonDocument.Parse(BackendProtocol.Answer(1, Enumerable.Repeat(new Region("eu", "127.0.0.1", 1), 4500).ToArray()));
        Assert.Throws<JsonException>(() => BackendProtocol.Read<Region[]>(regions.RootElement.GetProperty("r")));

        var crowd = Enumerable.Repeat(new Presence("ben", "BEN", "1"), 4500).ToArray();
        using var party = JsonDocument.Parse(BackendProtocol.Event(new PresenceChange("squad", crowd, null)));
        Assert.Throws<JsonException>(() => BackendProtocol.Read<PresenceChange>(party.RootElement.GetProperty("d")));
    }
}
