using System.Collections.Concurrent;
using System.ComponentModel;
using System.Text.Json;
using Draskel.Accounts;
using Draskel.Generation;
using Draskel.Trials.Raids;
using Draskel.Lockstep;
using Draskel.Simulation;
using Spectre.Console;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Plays raids without a window, measures them and tells how they went.")]
internal sealed class RaidCommand : Command<RaidCommand.Settings>
{
    public sealed class Settings : TimedCommandSettings
    {
        [CommandOption("--mode|--map <NAME>")]
        [Description("The id of a raid, such as desert; 'all' for each of them.")]
        public string Mode { get; init; } = "desert";

        [CommandOption("--seed <N>")]
        [Description("The same seed gives the same raid.")]
        public int Seed { get; init; } = 1;

        [CommandOption("--raids <N>"), Between(1, 100_000)]
        [Description("So many raids of a mode, each with the next seed.")]
        public int Raids { get; init; } = 1;

        [CommandOption("--bots <N>"), Between(0, RuntimeConfig.MostPlayers - 1)]
        [Description("So many characters besides the host's. Without it, as many as the raid has room for.")]
        public int? Bots { get; init; }

        [CommandOption("--minutes <N>"), Between(1, 60)]
        [Description("Ends each raid after so many minutes of its own time.")]
        public int Minutes { get; init; } = PlayedRaid.LongestMinutes;

        [CommandOption("--record <FILE>")]
        [Description("Writes down every tick of a single raid, for 'replay'.")]
        public string? Record { get; init; }

        [CommandOption("--frames")]
        [Description("Records whole frames too, so that a replay can name the field that differs.")]
        public bool Frames { get; init; }

        [CommandOption("--json")]
        [Description("A line of JSON for each raid, and at the end one for all raids of the mode.")]
        public bool Json { get; init; }

        [CommandOption("--table <FILE>")]
        [Description("Writes a line for each character: what it took home, learnt and for how long it lived.")]
        public string? Table { get; init; }

        [CommandOption("--at-once <N>"), Between(1, 64)]
        [Description("So many raids run side by side. What happens in them doesn't depend on it.")]
        public int AtOnce { get; init; } = Math.Clamp(Environment.ProcessorCount / 2, 1, 3);

        [CommandOption("--diary")]
        [Description("Tells what happens to the characters.")]
        public bool Diary { get; init; }

        public override ValidationResult Validate() =>
            Seed > int.MaxValue - Raids + 1 ? ValidationResult.Error($"--seed has to be {int.MaxValue - Raids + 1} at most for so many raids.")
            : Diary && Raids > 1 ? ValidationResult.Error("--diary tells of one raid only.")
            : Frames && Record == null ? ValidationResult.Error("--frames belongs to --record FILE.")
            : Record != null && (Raids > 1 || Mode == "all") ? ValidationResult.Error("--record writes down one raid only.")
            : ValidationResult.Success();
    }

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        var assets = RuleContext.ReadContent().Assets;
        PlayData[] modes =
        [
            .. assets.All.OfType<PlayData>().Where(mode => settings.Mode == "all"
                ? mode is { GameMode: GameMode.Raid, TotalTeams: > 1 }
                : mode.RaidId == settings.Mode),
        ];
        if (modes.Length == 0)
        {
            var known = assets.All.OfType<PlayData>().Select(mode => mode.RaidId);
            Console.WriteLine($"There is no mode \"{settings.Mode}\". It can be {string.Join(", ", known)}.");
            return 1;
        }

        using var recorder = settings.Record == null ? null : new TickRecorder(File.Create(settings.Record), settings.Frames);
        using var outcomes = settings.Table == null ? null : File.CreateText(settings.Table);
        outcomes?.WriteLine(Outcome.Header);
        var loot = new Table().Border(TableBorder.Simple).AddColumn("carried out").AddColumns(Enum.GetNames<Rarity>()).AddColumn("gold");
        var all = new List<PlayedRaid>();
        var end = settings.Begin();
        foreach (var mode in modes.TakeWhile(mode => mode == modes[0] || !end.IsCancellationRequested))
        {
            var raids = new List<PlayedRaid>();
            var seeds = Enumerable.Range(settings.Seed, settings.Raids).TakeWhile(seed => seed == settings.Seed || !end.IsCancellationRequested);
            var bots = settings.Bots ?? mode.GetMaxPlayers() - 1;
            Action<string>? diary = settings.Diary ? Console.WriteLine : null;
            var playedInOrder = Partitioner.Create(seeds, EnumerablePartitionerOptions.NoBuffering)
                .AsParallel().AsOrdered().WithDegreeOfParallelism(settings.AtOnce).WithMergeOptions(ParallelMergeOptions.NotBuffered)
                .Select(seed => PlayedRaid.Play(assets, mode, seed, bots, settings.Minutes, recorder, diary, end));
            foreach (var played in playedInOrder)
            {
                if (settings.Json) Console.WriteLine(JsonSerializer.Serialize(played, JsonSerializerOptions.Web));
                loot.AddRow(
                    [$"{mode.RaidId} {played.Seed}", .. played.CarriedOut.Values.Select(count => $"{count}"), $"{played.GoldCarriedOut}"]);
                foreach (var outcome in played.Outcomes) outcomes?.WriteLine(outcome.ToLine());
                outcomes?.Flush();
                raids.Add(played);
            }

            Print(RaidTotals.Of(mode.RaidId, raids));
            all.AddRange(raids);
        }

        if (modes.Length > 1) Print(RaidTotals.Of("all", all));

        if (!settings.Json) AnsiConsole.Write(loot);
        return 0;

        void Print(RaidTotals totals) => Console.WriteLine(settings.Json ? totals.ToJson() : totals);
    }
}
