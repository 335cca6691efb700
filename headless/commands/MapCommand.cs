/*
 * Examines one map of the content: it prints the map's problems, measures the ways from its
 * landings, and draws it if asked to. The ways are measured only if the map has loot and its file
 * has no problem. The picture depends on neither, so a map with problems can be drawn too. The
 * exit code is 1 for an unknown map or for problems in the map's file.
 */
using System.ComponentModel;
using Draskel.Headless.Maps;
using Draskel.Lockstep;
using Draskel.Simulation;
using Spectre.Console;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Shows how a map plays, and draws it from above.")]
internal sealed class MapCommand : Command<MapCommand.Settings>
{
    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        var content = GameContent.Read(GameContent.Folder, new DraskelGame());
        if (content.Readable.Find<MapDefinition>(settings.Map) is not { } map)
        {
            var known = content.Readable.All.OfType<MapDefinition>().Select(static other => other.Name);
            Console.Error.WriteLine($"There is no map \"{settings.Map}\". There are {string.Join(", ", known)}.");
            return 1;
        }

        // Only problems of this map's own file count, for desert those of maps/desert.map.json.
        // Mistakes elsewhere in the content don't fail the command.
        var problems = content.Problems.Where(problem => problem.File == $"maps/{map.Name}.map.json").ToArray();
        foreach (var problem in problems) Console.WriteLine($"content/{problem}");
        if (map.Loot.Length > 0 && problems.Length == 0)
        {
            var survey = new MapSurvey(map);
            foreach (var problem in survey.Problems) Console.WriteLine(problem);
            Print("to the exit", landing => landing.ToExit);
            Print("to good loot", landing => landing.ToLoot);
            Print("to the boss", landing => landing.ToBoss);
            Print("to other squads", landing => landing.ToSquads);

            void Print(string way, Func<SpawnDistances, Fixed> distance)
            {
                // Each distance is rounded to a whole number before the mean is taken, while the
                // spread is worked out from the unrounded ones. Average throws if there is no
                // landing at all.
                var average = survey.Landings.Average(landing => distance(landing).RoundToInt());
                // The padding to 16 characters aligns the numbers, as the longest label has 15.
                Console.WriteLine($"{way,-16} {average:f0}, best and worst landing {survey.SpreadOf(distance)} % apart");
            }
        }
        else if (problems.Length == 0) Console.WriteLine("It can be played. Once it has loot, its ways are measured too.");

        if (settings.Picture is { } picture)
        {
            // A file that already exists at this path is overwritten.
            File.WriteAllText(picture, MapPicture.Draw(map));
            Console.WriteLine($"Drawn to {picture}.");
        }

        return problems.Length == 0 ? 0 : 1;
    }

    internal sealed class Settings : CommandSettings
    {
        [CommandArgument(0, "<map>"), Description("Such as desert.")]
        public string Map { get; init; } = "";

        [CommandOption("--picture <file>"), Description("Where to write the map, such as desert.svg.")]
        public string? Picture { get; init; }

        /// <summary>
        /// Without --picture the left side is null and counts as valid. Capitals don't matter, so
        /// desert.SVG passes as well.
        /// </summary>
        public override ValidationResult Validate() => Picture?.EndsWith(".svg", StringComparison.OrdinalIgnoreCase) ?? true
            ? ValidationResult.Success()
            : ValidationResult.Error("The map is drawn as SVG: let the file's name end with .svg.");
    }
}
