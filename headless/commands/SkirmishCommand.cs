using System.ComponentModel;
using Draskel.Trials.Arena;
using Draskel.Lockstep;
using Draskel.Simulation;
using Spectre.Console;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Lets five armed teams of two fight on an empty floor until one is left.")]
internal sealed class SkirmishCommand : Command<SkirmishCommand.Settings>
{
    private const int MostTicks = 10 * 60 * EmptyArena.TicksPerSecond;

    public sealed class Settings : CommandSettings
    {
        [CommandOption("--seed <N>")]
        [Description("The same seed gives the same fight.")]
        public int Seed { get; init; } = 1;
    }

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        using var skirmish = new Skirmish(GameContent.Read(GameContent.Folder, new DraskelGame()).Assets, settings.Seed);
        while (skirmish.TeamsLeft > 1 && skirmish.Frame.Number < MostTicks) skirmish.Step();

        var table = new Table().Border(TableBorder.Simple).AddColumns("", "").HideHeaders();
        foreach (var (name, count) in skirmish.Counts) table.AddRow(name, $"{count}");
        table.AddRow("seconds", $"{skirmish.Frame.Number / EmptyArena.TicksPerSecond}");
        table.AddRow("teams left", $"{skirmish.TeamsLeft}");
        table.AddRow("checksum", $"{skirmish.Frame.Checksum():x16}");
        AnsiConsole.Write(table);
        return 0;
    }
}
