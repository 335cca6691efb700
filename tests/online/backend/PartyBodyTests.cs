/*
 * Pins the JSON that PartyBody writes and reads for squad messages, down to the order of fields
 * and the look of numbers.
 */
using System.Text.Json.Serialization;

namespace Draskel.Online.Tests;

public class PartyBodyTests
{
    /// <summary>
    /// Has public fields, not properties, so writing and reading must both include fields, which
    /// System.Text.Json skips by default.
    /// </summary>
    private sealed class Start
    {
        [JsonPropertyName("MatchID")] public string? MatchId;
        [JsonPropertyName("playID")] public string? PlayId;
        [JsonPropertyName("solo")] public bool Solo;
        [JsonPropertyName("duration")] public float Duration;
    }

    [Theory]
    [InlineData(5, """{"MatchID":"a","solo":true,"duration":5.0}""")]    // a whole number has a decimal point, too
    [InlineData(0.00001f, """{"MatchID":"a","solo":true,"duration":0.00001}""")]
    [InlineData(1.5f, """{"MatchID":"a","solo":true,"duration":1.5}""")]
    public void A_body_holds_the_fields_in_their_order(float duration, string text)
    {
        // PlayId is null and therefore missing from the text, not written as null.
        Assert.Equal(text, PartyBody.Write(new Start { MatchId = "a", PlayId = null, Solo = true, Duration = duration }));
        Assert.Equal(duration, PartyBody.Read<Start>(System.Text.Encoding.UTF8.GetBytes(text)).Duration);
    }

    [Fact]
    public void Unknown_and_missing_members_do_no_harm()
    {
        var start = PartyBody.Read<Start>("""{"later":[1],"duration":2}"""u8.ToArray());
        Assert.Equal((null, 2f), (start.MatchId, start.Duration));
    }
}
