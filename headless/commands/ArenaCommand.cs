/*
 * Plays simulated fights for balancing and prints the outcome. When an enemy is named, Execute
 * hands everything over to EnemyHuntTrial and returns its result. Otherwise it narrows the weapons
 * to the chosen ones, prints how fast each of them kills, and then how each fares against all
 * weapons. Both tables use the same distances and the same number of tries, and each gets its own
 * token from Begin, as one of two parts. The exit code is 1 for an unknown weapon or when the
 * matchups bring complaints.
 */
using Draskel.Headless.Reports;
using Draskel.Lockstep;
using Draskel.Simulation;
using Draskel.Trials.Arena;
using Spectre.Console.Cli;
using Spectre.Console;
using System.ComponentModel;

namespace Draskel.Headless.Commands;

[Description("Tries the players' weapons against each other, or enemies against bots, for balancing.")]
internal sealed class ArenaCommand : Command<ArenaCommand.Settings>
{
    /// <summary>
    /// Each distance gives two columns in the first table, one for a standing and one for a running
    /// target. Headers and cells walk this array in the same order, so they stay aligned when a
    /// distance is added.
    /// </summary>
    private static readonly int[] Distances = [2, 4, 8, 12];

    public sealed class Settings : TimedCommandSettings
    {
        [CommandOption("--weapon <NAME>")]
        [Description("Only this weapon, against all.")]
        public string? Weapon { get; init; }

        [CommandOption("--tries <N>"), Between(1)]
        [Description("How often each fight is repeated, with other luck.")]
        public int Tries { get; init; } = 5;

        [CommandOption("--enemy <NAME>")]
        [Description("Shows how enemies of this kind hunt, and how they spend their time.")]
        public string? Enemy { get; init; }

        [CommandOption("--count <N>"), Between(1, 500)]
        [Description("So many enemies.")]
        public int Count { get; init; } = 1;

        [CommandOption("--against <N>"), Between(0, TeamMembers.Seats)]
        [Description("So many bots, two at most. With 0 the enemies hunt a player who stands, then runs in circles.")]
        public int Against { get; init; } = 1;

        [CommandOption("--longest <SECONDS>"), Between(1, 3600)]
        [Description("How long enemies hunt at most, in the raid's own time.")]
        public int Longest { get; init; } = 120;

        [CommandOption("--endless")]
        [Description("Nobody dies in the hunt.")]
        public bool Endless { get; init; }
    }

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        var assets = GameContent.Read(GameContent.Folder, new DraskelGame()).Assets;
        if (settings.Enemy != null) return EnemyHuntTrial.Show(assets, settings.Enemy, settings);

        var weapons = assets.All.OfType<WeaponConfig>().Where(weapon => weapon.IsDroppable || weapon.IsFree).ToArray();
        // The name has to match exactly, capitals included. Only the attacking side is narrowed:
        // the opponents in the matchups remain all droppable or free weapons.
        var chosen = weapons.Where(weapon => settings.Weapon == null || weapon.Name == settings.Weapon).ToArray();
        if (chosen.Length == 0)
        {
            Console.Error.WriteLine($"There is no weapon \"{settings.Weapon}\". There are {string.Join<WeaponConfig>(", ", weapons)}.");
            return 1;
        }

        // Makes tables as wide as they need. A narrow terminal then wraps whole lines, which stay readable. Otherwise, names would be wrapped within their
        // columns.
        AnsiConsole.Profile.Width = 1000;
        Console.WriteLine("Seconds to kill a player, hits, damage a second: of one who stands, and of one who runs aside and shoots.");
        AnsiConsole.Write(TimesToKill(assets, chosen, settings.Tries, settings.Begin(parts: 2)));
        Console.WriteLine($"Who beats whom: # wins, . loses, = neither, nothing: not tried, at {string.Join(", ", Distances)} units.");
        var victories = new WeaponMatchups(assets, chosen, weapons, Distances, settings.Tries, settings.Begin(parts: 2));
        AnsiConsole.Write(victories.ToTable());
        foreach (var line in victories.Complaints) Console.WriteLine(line);
        return victories.Complaints.Any() ? 1 : 0;
    }

    private static Table TimesToKill(AssetDatabase assets, WeaponConfig[] weapons, int tries, CancellationToken end)
    {
        var table = new Table().Border(TableBorder.Simple).AddColumn("");
        foreach (var distance in Distances) table.AddColumn($"at {distance}");
        foreach (var distance in Distances) table.AddColumn($"run, {distance}");
        // The first weapon gets its row even if the time is already up, so the table isn't left
        // empty. For the later ones the token is looked at before a row begins, and a row once
        // begun is finished.
        foreach (var weapon in weapons.TakeWhile(weapon => weapon == weapons[0] || !end.IsCancellationRequested))
        {
            table.AddRow([weapon.Name, .. Distances.Select(at => Cell(at, false)), .. Distances.Select(at => Cell(at, true))]);

            string Cell(int distance, bool isRunning)
            {
                // Each cell uses the same seeds, 1 to tries, so weapons and distances are compared
                // on equal terms. The query is lazy: the fights are played once, by ToArray below.
                var all = Enumerable.Range(1, tries).Select(seed => Duel.Shoot(assets, weapon, distance, seed, isRunning));
                var duels = all.Where(duel => duel.SecondDied).ToArray();
                // At least half of the tries have to end with a death. Of 5 tries, 2 deaths give 4
                // < 5 and so a dash, while 3 give 6 and so numbers. This also keeps Average from
                // an empty array, on which it would throw.
                if (duels.Length * 2 < tries) return "-";
                // Tries in which the target survived are left out of the mean, so they don't
                // lengthen it.
                var seconds = duels.Average(duel => duel.SecondLived) / EmptyArena.TicksPerSecond;
                // The last number is derived from the mean time and not measured: 2.5 seconds give
                // 100 / 2.5 = 40.
                return $"{seconds:0.0}  {duels.Average(duel => duel.Hits):0}  {100 / seconds:0}";
            }
        }

        return table;
    }
}
