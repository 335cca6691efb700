using Draskel.Generation;
using Draskel.Trials.Raids;

namespace Draskel.Trials.Month;

/// <summary>Results of raids that were really played, to draw from.</summary>
public sealed class RaidResultPool
{
    private readonly Dictionary<(string Map, Fate Fate), Outcome[]> _outcomes;

    /// <summary><c>maps</c>: in the order in which players open them.</summary>
    public RaidResultPool(IEnumerable<Outcome> outcomes, string[] maps)
    {
        _outcomes = outcomes.GroupBy(outcome => (outcome.Map, outcome.Fate)).ToDictionary(group => group.Key, group => group.ToArray());
        string[] known = [.. maps.Where(map => _outcomes.ContainsKey((map, Fate.Out)) && _outcomes.ContainsKey((map, Fate.Dead)))];
        if (known.Length == 0)
            throw new InvalidOperationException($"The table needs a map, such as {maps[0]}, where somebody has come out and somebody has died. "
                + "Write another one: raid --mode all --raids 50 --table FILE");
        Sources = maps.ToDictionary(map => map, map => known.MinBy(other => Distance(map, other))!);

        int Distance(string map, string other) => Math.Abs(Array.IndexOf(maps, other) - Array.IndexOf(maps, map));
    }

    /// <summary>For each map, the map whose results are used for it: the map itself or, if its own results are too few, the nearest map that has enough. Raids
    /// grow harder and richer from map to map.</summary>
    public IReadOnlyDictionary<string, string> Sources { get; }

    public static RaidResultPool Read(string file, string[] maps) => new(File.ReadLines(file).Skip(1).Select(Outcome.FromLine), maps);

    /// <summary>A random result of a character that got out of a raid, or that died there. The raid was played on the map that <c>Sources</c> names for
    /// <c>map</c>.</summary>
    public Outcome Draw(string map, bool isOut, ClientRandom random) =>
        random.Pick(_outcomes[(Sources[map], isOut ? Fate.Out : Fate.Dead)]);
}
