/*
 * Drives an ItemStressTrial one step at a time until it reports a fault, has sent enough commands
 * or runs out of time. Then it prints the trial's ledger, with a row for each item, and how often
 * each kind of thing was counted. The tables appear after a fault too, where they help to find it.
 */
using System.ComponentModel;
using Draskel.Trials.Items;
using Draskel.Lockstep;
using Draskel.Simulation;
using Spectre.Console;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Lets players do anything with their things, and counts whether any is lost or doubled.")]
internal sealed class ItemsCommand : Command<ItemsCommand.Settings>
{
    /// <summary>
    /// These are both the headings of columns and the keys by which the ledger is asked for its
    /// sums, so they have to be spelled as the ledger spells them.
    /// </summary>
    private static readonly string[] Reasons = ["at first", "brought in", "taken out", "used up", "faded"];

    public sealed class Settings : TimedCommandSettings
    {
        [CommandOption("--commands <N>"), Between(1)]
        public int Commands { get; init; } = 100_000;

        [CommandOption("--seed <N>")]
        [Description("The same seed gives the same traffic.")]
        public int Seed { get; init; } = 1;
    }

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        using var traffic = new ItemStressTrial(GameContent.Read(GameContent.Folder, new DraskelGame()).Assets, settings.Seed);
        // The time starts only now, after the content has been read and the trial built. The loop
        // below still takes a first step if the time is already up.
        var end = settings.Begin();
        string? fault = null;
        while (fault == null && traffic.Sent < settings.Commands && (traffic.Sent == 0 || !end.IsCancellationRequested)) fault = traffic.Step();

        var units = new Table().Border(TableBorder.Simple).AddColumn("units").AddColumns([.. Reasons, "now"]);
        var books = traffic.Ledger;
        foreach (var item in books.Items)
            units.AddRow([books.NameOf(item), .. Reasons.Select(reason => $"{books.Sum(item, reason)}"), $"{books.Due(item)}"]);
        AnsiConsole.Write(units);
        Console.WriteLine(string.Join(", ", traffic.Counts.Select(count => $"{count.Value} {count.Key}")));
        // A fault takes the place of the closing line, which holds only if no step reported one.
        Console.WriteLine(fault
            ?? $"{traffic.Sent} commands in {traffic.Frame.Number} ticks: after each of them every unit was accounted for.");
        return fault == null ? 0 : 1;
    }
}
