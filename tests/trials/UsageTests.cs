namespace Draskel.Trials.Tests;

public sealed class UsageTests
{
    /// The game would start without what was asked for.
    [Theory]
    [InlineData("play --server ws://127.0.0.1:1 moments hold FOLDER")]
    [InlineData("play --profile")]
    [InlineData("play moment")]
    public async Task Words_that_make_no_command_print_the_usage(string words)
    {
        var (code, told) = await ShortRound.Start(words.Split(' '), Path.GetTempPath());
        Assert.Equal(1, code);
        Assert.Contains("--server HOST[:PORT]", told);
    }
}
