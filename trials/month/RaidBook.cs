using Draskel.Generation;
using Draskel.Trials.Raids;

namespace Draskel.Trials.Month;

/// Results of raids that were really played, to draw from.
public sealed class RaidBook(IEnumerable<Outcome> outcomes)
{
    private readonly Dictionary<(string Map, Fate Fate), Outcome[]> _outcomes =
        outcomes.GroupBy(outcome => (outcome.Map, outcome.Fate)).ToDictionary(group => group.Key, group => group.ToArray());

    public static RaidBook Read(string file) => new(File.ReadLines(file).Skip(1).Select(Outcome.FromLine));

    /// Of somebody who got out of there, or who didn't.
    public Outcome Draw(string map, bool isOut, ClientRandom random) => _outcomes.TryGetValue((map, isOut ? Fate.Out : Fate.Dead), out var known)
        ? random.Pick(known)
        : throw new InvalidOperationException($"Nobody in the table {(isOut ? "has come out of" : "has died in")} {map}. Play more raids for it.");
}
