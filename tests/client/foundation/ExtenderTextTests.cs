namespace Draskel.Client.Tests;

/// <summary>Times, numbers and prices, as players read them.</summary>
public sealed class ExtenderTextTests
{
    [Theory]
    [InlineData(90000, "01d01h00m00s", "01h00m00s", "01:00:00")]
    [InlineData(3600, "01h00m00s", "01h00m00s", "01:00:00")]
    [InlineData(61.2f, "01m01s", "01m01s", "01:01")]
    [InlineData(59.9996f, "01m00s", "01m00s", "01:00")]
    [InlineData(59.6f, "59s", "59s", "00:59")]
    [InlineData(-5.3f, "-05s", "-05s", "00:-05")]
    public void Times(float seconds, string asLong, string asShort, string clock) =>
        Assert.Equal((asLong, asShort, clock), (Extender.ToDHMS(seconds), Extender.ToHMS(seconds), Extender.ToSimpleTimer(seconds)));

    [Theory]
    [InlineData("999", 3, "999")]
    [InlineData("1000", 3, "1K")]
    [InlineData("1234567", 3, "1.23M")]
    [InlineData("-1500", 3, "-1.5K")]
    [InlineData("100000", 1, "100K")]
    public void Long_numbers(string number, int digits, string shown) => Assert.Equal(shown, Extender.ShortNumber(number, digits));

    [Theory]
    [InlineData(500, "500")]
    [InlineData(1234, "1.2k")]
    [InlineData(999, "0.9k")]
    [InlineData(999999, "0.9M")]
    public void Scores(float score, string shown) => Assert.Equal(shown, Extender.ConvertFloat(score));

    [Fact]
    public void Suffixes_count_like_columns()
    {
        string[] letters = [.. Enumerable.Range('A', 26).Select(letter => $"{(char)letter}")];
        Assert.Equal(["A", "Z", "AA", "BA"], new[] { 0, 25, 26, 52 }.Select(index => Extender.SuffixBuilder(letters, index)));
    }

    [Theory]
    [InlineData(7.9f, 7)]
    [InlineData(13, 25)]
    [InlineData(99, 100)]
    [InlineData(1250, 1200)]
    [InlineData(123456, 125000)]
    public void Prices_are_round(float price, int shown) => Assert.Equal(shown, ExtenderEnumerable.StepRounder(price));

    [Theory]
    [InlineData("1.9", "2.0", true)]
    [InlineData("2.0", "1.9", false)]
    [InlineData("1.2", "1.2.0", true)]
    [InlineData("1.10", "1.9", false)]
    public void Versions(string one, string other, bool isLower) => Assert.Equal(isLower, Extender.IsVersionLower(one, other));
}
