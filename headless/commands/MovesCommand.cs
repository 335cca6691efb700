using System.ComponentModel;
using Draskel.Accounts;
using Draskel.Trials.Moves;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Lets a player move his things at home and in raids, kills his program now and then, and counts everything after each move.")]
internal sealed class MovesCommand : Command<MovesCommand.Settings>
{
    public sealed class Settings : TimedCommandSettings
    {
        [CommandOption("--count <N>"), Between(1)]
        public int Count { get; init; } = 100_000;

        [CommandOption("--seed <N>")]
        [Description("The same seed gives the same moves.")]
        public int Seed { get; init; } = 1;
    }

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        var content = RuleContext.ReadContent();
        using var trial = new ItemMoveTrial(content.Assets, settings.Seed);
        var end = settings.Begin();
        string? fault = null;
        while (fault == null && trial.Moves < settings.Count && (trial.Moves == 0 || !end.IsCancellationRequested)) fault = trial.Move();

        Console.WriteLine(string.Join(", ", trial.Counts.Select(count => $"{count.Key} {count.Value}")));
        if (fault != null) Console.WriteLine(fault);
        Console.WriteLine($"{trial.Moves} moves, {trial.Restarts} restarts, {trial.Lost} lost, {trial.Doubled} doubled");
        return fault == null ? 0 : 1;
    }
}
