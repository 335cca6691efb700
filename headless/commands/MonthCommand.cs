/*
 * Simulates thirty days of play for one or several players and prints what became of each. Execute
 * reads the rules, the client's start content and a table of raid results, and gives them to a new
 * MonthSimulation for each player. The players differ only in their seed. Results go to the
 * standard output, while complaints and notes about thin data go to the error output, so the two
 * can be separated.
 */
using System.ComponentModel;
using System.Text.Json;
using Draskel.Accounts;
using Draskel.Generation;
using Draskel.Lockstep;
using Draskel.Trials.Month;
using Spectre.Console;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Lets somebody play for thirty days, and tells what he could afford.")]
internal sealed class MonthCommand : Command<MonthCommand.Settings>
{
    private const int Days = 30;

    public sealed class Settings : CommandSettings
    {
        [CommandOption("--seed <N>")]
        [Description("The same seed gives the same month.")]
        public int Seed { get; init; } = 1;

        [CommandOption("--months <N>"), Between(1)]
        [Description("So many players, each with the next seed. Only their last lines are told.")]
        public int Months { get; init; } = 1;

        [CommandOption("--raids-a-day <N>"), Between(0)]
        public int RaidsADay { get; init; } = 6;

        [CommandOption("--skill <SHARE>"), Between(0, 1)]
        [Description("The share of raids that he gets out of.")]
        public double Skill { get; init; } = .5;

        [CommandOption("--table <FILE>")]
        [Description("Results of raids, as 'raid --mode all --raids 50 --table FILE' writes them.")]
        public string Table { get; init; } = Path.Combine(AppContext.BaseDirectory, "month", "raids.csv");

        /// <summary>
        /// The table is looked for before Execute begins, and the message names the command that
        /// writes it.
        /// </summary>
        public override ValidationResult Validate() =>
            !File.Exists(Table) ? ValidationResult.Error($"There is no {Table}. Write it with: raid --mode all --raids 50 --table {Table}")
            : ValidationResult.Success();
    }

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        var assets = RuleContext.ReadContent().Assets;
        // This file belongs to content/client, which the rule content above doesn't include, so it
        // is read separately.
        var startFile = File.ReadAllText(Path.Combine(GameContent.Folder, "client", "start.json"));
        var start = JsonSerializer.Deserialize<StartContent>(startFile, JsonSerializerOptions.Web)!;
        // Each raid named in start.json has to exist as PlayData in the rules; an unknown name
        // ends the command with an exception here.
        var raids = RaidResultPool.Read(settings.Table, [.. start.Raids.Select(name => assets.Find<PlayData>(name)!.RaidId)]);
        // A map whose source is another map has too few results of its own and borrows the
        // other's.
        foreach (var (map, source) in raids.Sources.Where(static pair => pair.Key != pair.Value))
            Console.Error.WriteLine($"Too few have played {map} yet, so raids there bring what they bring in {source}. "
                + "For its own results write a new table: raid --mode all --raids 50 --table trials/month/raids.csv");
        // With seed 3 and 2 months, the players get the seeds 3 and 4, so a single one of them can
        // be repeated alone with --seed.
        for (var seed = settings.Seed; seed < settings.Seed + settings.Months; seed++)
        {
            var month = new MonthSimulation(assets, start, raids, seed, settings.RaidsADay, settings.Skill);
            // The days have to be played in order and to the end before ToJson sums them up.
            for (var day = 1; day <= Days; day++)
            {
                var line = month.PlayDay();
                if (settings.Months == 1) Console.WriteLine(line);
            }

            // The same complaint may come up again on many days, so each is told once for each
            // player.
            foreach (var complaint in month.Complaints.Distinct()) Console.Error.WriteLine(complaint);
            Console.WriteLine(month.ToJson(Days));
        }

        return 0;
    }
}
