/*
 * Reports each short round as a test of its own, and compares the list of rounds with the
 * programs' help. The fixture starts all rounds once for the class, and a test only awaits the
 * result of its round.
 */
using System.Text.RegularExpressions;

namespace Draskel.Trials.Tests;

/// <summary>Commands that play or measure by themselves are seldom started, and would break unnoticed.</summary>
public sealed class ShortRoundTests(ShortRounds rounds) : IClassFixture<ShortRounds>
{
    public static TheoryData<string> Words => [.. ShortRounds.All.Select(static round => round.Words)];

    [Theory, MemberData(nameof(Words))]
    public async Task Gets_past_its_start(string words)
    {
        // The command line is the key, so no two rounds may have the same one.
        var fault = await rounds.ResultOf(ShortRounds.All.Single(round => round.Words == words));
        Assert.True(fault == null, fault);
    }

    /// <summary>Each command that a program's help lists has a short round.</summary>
    [Theory]
    [InlineData("headless --help", "^    ([a-z]+)")]
    [InlineData("play help", "^((?:--)?[a-z]+)")]
    public async Task No_command_is_forgotten(string help, string listed)
    {
        var (_, output) = await ShortRound.Start(help.Split(' '), Path.GetTempPath());
        var program = help.Split(' ')[0];
        // Rounds joined by && count for each of their commands: the one that records a raid covers
        // both "raid" and "replay".
        var tried = ShortRounds.All.SelectMany(static round => round.Words.Split(" && "))
            .Where(words => words.StartsWith(program)).SelectMany(static words => words.Split(' '));
        var commands = Regex.Matches(output, listed, RegexOptions.Multiline).Select(static match => match.Groups[1].Value).ToArray();

        // If the pattern no longer fitted the help, nothing would be found, and the check below
        // would pass without checking anything.
        Assert.True(commands.Length > 5, output);
        Assert.Empty(commands.Except(tried));
    }
}
