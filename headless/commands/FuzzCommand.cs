/*
 * Lets a MessageFuzzer damage messages until --count or the time limit ends the run, then prints
 * how many were refused and how many still made sense. Harm shows as an InvalidDataException that
 * leaves Run: Execute prints it and returns 1, without the summary.
 */
using System.ComponentModel;
using System.Diagnostics;
using Draskel.Trials.Wire;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Damages commands and players' data at random and checks that peers refuse them in peace.")]
internal sealed class FuzzCommand : Command<FuzzCommand.Settings>
{
    public sealed class Settings : TimedCommandSettings
    {
        [CommandOption("--seed <N>")]
        [Description("The same seed does the same damage.")]
        public int Seed { get; init; } = 1;

        [CommandOption("--count <N>"), Between(1)]
        [Description("How many messages are damaged.")]
        public int Count { get; init; } = 100_000;
    }

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        var clock = Stopwatch.StartNew();
        var mutations = new MessageFuzzer(settings.Seed);
        try
        {
            mutations.Run(settings.Count, settings.Begin());
        }
        catch (InvalidDataException harm)
        {
            Console.Error.WriteLine(harm);
            return 1;
        }

        // The total is the sum of both outcomes and not --count, because the time limit may end
        // the run earlier.
        Console.WriteLine(
            $"{mutations.Refused + mutations.Understood:n0} damaged messages in {clock.Elapsed.TotalSeconds:n1} s: "
            + $"{mutations.Refused:n0} refused, {mutations.Understood:n0} still made sense.");
        return 0;
    }
}
