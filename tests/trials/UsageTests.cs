/*
 * Starts the built programs with faulty command lines, and checks their exit code and what they
 * print. Words that form no command have to end with 1 and the usage. Bad options have to end with
 * an answer that helps, and leave an existing file alone.
 */
namespace Draskel.Trials.Tests;

public sealed class UsageTests
{
    /// <summary>Mistyped words print the program's usage. Otherwise, the game would start and ignore them.</summary>
    [Theory]
    [InlineData("play --server ws://127.0.0.1:1 moments hold FOLDER")]
    [InlineData("play --profile")]
    [InlineData("play moment")]
    public async Task Words_that_make_no_command_print_the_usage(string words)
    {
        // FOLDER stays as it is here: only ShortRound.Run replaces it, and Start passes words on
        // unchanged.
        var (code, output) = await ShortRound.Start(words.Split(' '), Path.GetTempPath());
        Assert.Equal(1, code);
        Assert.Contains("--server HOST[:PORT]", output);
    }

    /// <summary>Impossible options are refused before the command overwrites a file with earlier results.</summary>
    [Theory]
    [InlineData("raid --bots 99 --table FILE", "--bots has to be 0 to 8.")]
    [InlineData("raid --at-once 1000 --record FILE", "--at-once has to be 1 to 64.")]
    [InlineData("raid --seed 2147483647 --raids 2 --table FILE", "--seed has to be 2147483646 at most")]
    [InlineData("sync --loss 100", "--loss has to be 0 to 90.")]
    [InlineData("sync --mode desert --peers 5 --bots 5", "--bots has to be 4 at most")]
    [InlineData("sync --nonsense", "belong to --mode NAME")]
    public async Task Numbers_out_of_bounds_are_refused_with_the_bounds(string words, string answer)
    {
        var file = Path.GetTempFileName();
        try
        {
            // A known text shows whether the command has touched the file before it refused.
            await File.WriteAllTextAsync(file, "kept");
            // Splits first and puts the path in afterwards, so that a path with blanks stays one
            // argument.
            var (code, output) = await ShortRound.Start(["headless", .. words.Split(' ').Select(word => word.Replace("FILE", file))], Path.GetTempPath());
            Assert.NotEqual(0, code);
            // Bounds differ between commands: --bots may be 8 for the raid, but 4 for the sync
            // with five peers.
            Assert.Contains(answer, output);
            Assert.Equal("kept", await File.ReadAllTextAsync(file));
        }
        finally { File.Delete(file); }
    }
}
