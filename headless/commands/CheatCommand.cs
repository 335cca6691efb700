/*
 * Runs five trials of cheating one after another: a member's orders, the leader's orders, the
 * beginning of a raid, raids among rivals, and altered frames. Each keeps its own count of
 * attempts and of harm, and gets its own share of the time from Begin. The reports are printed
 * only after the last trial has run. Execute returns 0 only if none of the five found any harm.
 */
using System.ComponentModel;
using Draskel.Accounts;
using Draskel.Lockstep;
using Draskel.Simulation;
using Draskel.Trials.Cheating;
using Draskel.Trials.Frames;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Lets a member, the leader and whoever hands on a frame send all that a changed client could, and checks that nobody is harmed.")]
internal sealed class CheatCommand : Command<CheatCommand.Settings>
{
    public sealed class Settings : TimedCommandSettings
    {
        [CommandOption("--seed <N>")]
        [Description("The same seed sends the same orders.")]
        public int Seed { get; init; } = 1;

        [CommandOption("--count <N>"), Between(1)]
        [Description("How many orders are sent.")]
        public int Count { get; init; } = 10_000;
    }

    /// <summary>How many raids between rivals are played with each trick of a cheating player, whose game was changed.</summary>
    private const int RaidsBetweenRivals = 3;

    /// <summary>
    /// The trials share the time limit, so this has to equal the number of calls to Begin in
    /// Execute.
    /// </summary>
    private const int Parts = 5;

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        var content = RuleContext.ReadContent().Assets;
        var member = new CheatTrial(content, settings.Seed);
        var leader = new LeaderCheatTrial(content, settings.Seed);
        // Only this trial and the leader's take --count; the others go by their own measure.
        member.Run(settings.Count, settings.Begin(Parts));
        leader.Run(settings.Count, settings.Begin(Parts));
        var start = new FirstPlayerCheatTrial(content, settings.Seed);
        start.Run(settings.Begin(Parts));
        var rivals = new RivalCheatTrial(settings.Seed);
        rivals.Run(RaidsBetweenRivals, settings.Begin(Parts));
        var raid = CrowdedRaid.Start(content, settings.Seed);
        // The tampering starts from the verified state of a raid that was begun just before with
        // the same content and seed, so Game has to be set by then.
        var frames = new FrameTamperingTrial(raid.Game!.Verified, content, settings.Seed);
        frames.Run(end: settings.Begin(Parts));
        var isFair = Report("a member's orders", member.Sent, member.Harmful, member.Harm);
        // Unlike &&, the operator &= still calls Report after an earlier one has failed, so all
        // five results are printed.
        isFair &= Report("the leader's orders", leader.Sent, leader.Harmful, leader.Harm);
        isFair &= Report("raids that a changed client begins", start.Played, start.Harm.Count, start.Harm);
        isFair &= Report("raids with a changed client among rivals", rivals.Played, rivals.Harm.Count, rivals.Harm);
        isFair &= Report("frames with odd values", frames.Played, frames.Harm.Count, frames.Harm);
        return isFair ? 0 : 1;
    }

    /// <summary>
    /// The number of harmful attempts decides, not the dictionary, which only supplies the details
    /// to print: the order as key, and what it changed as value.
    /// </summary>
    private static bool Report(string whose, int sent, int harmful, IReadOnlyDictionary<string, string> harm)
    {
        foreach (var (order, change) in harm) Console.WriteLine($"{order}\n    {change}");
        Console.WriteLine($"{sent} of {whose}, {harmful} harmed anybody");
        return harmful == 0;
    }
}
