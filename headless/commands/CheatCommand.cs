using System.ComponentModel;
using Draskel.Lockstep;
using Draskel.Simulation;
using Draskel.Trials.Cheating;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Lets a player send everything that a changed client could send, and checks that he harms nobody and gains nothing.")]
internal sealed class CheatCommand : Command<CheatCommand.Settings>
{
    public sealed class Settings : CommandSettings
    {
        [CommandOption("--seed <N>")]
        [Description("The same seed sends the same orders.")]
        public int Seed { get; init; } = 1;

        [CommandOption("--count <N>")]
        [Description("How many orders are sent.")]
        public int Count { get; init; } = 10_000;
    }

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        var trial = new CheatTrial(GameContent.Read(GameContent.Folder, new DraskelGame()).Assets, settings.Seed);
        trial.Run(settings.Count);
        foreach (var (order, change) in trial.Harm) Console.WriteLine($"{order}\n    {change}");
        Console.WriteLine($"{trial.Sent} orders, {trial.Harmful} harmed anybody");
        return trial.Harmful == 0 ? 0 : 1;
    }
}
