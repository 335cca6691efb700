/*
 * Runs one seeded hunt after another, prints each result as soon as the hunt ends, and closes with
 * two tables that sum up all the hunts. Show first looks up the enemy and the weapon and returns 1
 * with a message if either is missing; otherwise it returns 0, however the hunts went. The hunts
 * share only the two counters, which Add fills.
 */
using Draskel.Headless.Commands;
using Draskel.Lockstep;
using Draskel.Simulation;
using Draskel.Trials.Agents;
using Spectre.Console;

namespace Draskel.Headless.Reports;

/// <summary>Lets enemies hunt a squad of bots, or a single player, several times. Prints how each hunt ended, which agents got stuck, how all of them spent the
/// time and what they did.</summary>
internal static class EnemyHuntTrial
{
    public static int Show(AssetDatabase content, string enemy, ArenaCommand.Settings settings)
    {
        if (content.Find<EntityPrototype>(enemy)?.Find<EnemyPrototype>() == null)
        {
            var names = content.All.OfType<EntityPrototype>().Where(prototype => prototype.Find<EnemyPrototype>() != null);
            Console.Error.WriteLine($"There is no enemy \"{enemy}\". There are {string.Join<EntityPrototype>(", ", names)}.");
            return 1;
        }

        if (content.Find<WeaponConfig>(settings.Weapon ?? "rifle") is not { } weapon)
        {
            Console.Error.WriteLine($"There is no weapon \"{settings.Weapon}\".");
            return 1;
        }

        var states = new SortedDictionary<string, int>();
        var deeds = new SortedDictionary<string, int>();
        var end = settings.Begin();
        // The first hunt starts even if the token is already cancelled. From the second on, the
        // token is checked before each hunt, never during one.
        for (var seed = 1; seed <= settings.Tries && (seed == 1 || !end.IsCancellationRequested); seed++)
        {
            using var hunt = new Hunt(content, AssetGuid.Of(enemy), settings.Count, settings.Against, weapon, seed);
            hunt.Run(settings.Longest, settings.Endless);
            Console.WriteLine($"{hunt.Seconds,4} s  {hunt.Outcome}");
            foreach (var complaint in hunt.Watch.Complaints) Console.WriteLine($"        {complaint}");
            foreach (var (kind, looks) in hunt.Watch.Looks)
            {
                // The kind is part of the key, so the same state gets a separate row for each
                // kind.
                foreach (var (state, count) in looks) Add(states, $"{kind} {state}", count);
            }

            foreach (var (deed, count) in hunt.Deeds) Add(deeds, deed, count);
        }

        var table = new Table().Border(TableBorder.Simple).AddColumns("state", "seconds");
        // Looks are samples: their count times the ticks between two of them gives the time. With
        // looks 30 ticks apart and 60 ticks a second, 5 looks would be 2.5 seconds; the cast keeps
        // the half.
        foreach (var (state, looks) in states)
            table.AddRow(state, $"{(double)looks * AgentWatch.TicksBetweenLooks / Hunt.TicksPerSecond:0.0}");
        AnsiConsole.Write(table);
        table = new Table().Border(TableBorder.Simple).AddColumns("deed", "times");
        foreach (var (deed, count) in deeds) table.AddRow(deed, $"{count}");
        AnsiConsole.Write(table);
        return 0;
    }

    private static void Add(SortedDictionary<string, int> counts, string name, int count) =>
        counts[name] = counts.GetValueOrDefault(name) + count;
}
