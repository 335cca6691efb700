using System.ComponentModel;
using System.Diagnostics;
using Draskel.Accounts;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Reads all designers' data and tells every problem, with its place and its cure.")]
internal sealed class CheckCommand : Command<EmptyCommandSettings>
{
    public override int Execute(CommandContext context, EmptyCommandSettings settings, CancellationToken cancellation)
    {
        var clock = Stopwatch.StartNew();
        var content = Rulebook.ReadContent();
        foreach (var problem in content.Problems) Console.WriteLine($"content/{problem}");
        foreach (var folder in content.Unread.Where(file => !file.StartsWith("client/", StringComparison.Ordinal)).GroupBy(Path.GetDirectoryName))
            Console.WriteLine($"content/{folder.Key}/ holds {folder.Count()} files that nothing reads.");
        Console.WriteLine($"{content.Readable.All.Count} assets, {content.Problems.Count} problems, {clock.ElapsedMilliseconds} ms");
        return content.Problems.Count == 0 ? 0 : 1;
    }
}
