/*
 * Lets the chosen weapons duel with all others at several distances and keeps who won where. The
 * constructor does all the fighting, through Fight, and stops early when cancelled; Complaints and
 * ToTable only read what it left in _won. There, a missing pair hasn't been fought, while an empty
 * list belongs to a weapon that has won at no distance.
 */
using Draskel.Lockstep;
using Draskel.Simulation;
using Draskel.Trials.Arena;
using Spectre.Console;

namespace Draskel.Headless.Reports;

/// <summary>Which weapon beats which, and at what distances.</summary>
internal sealed class WeaponMatchups
{
    private readonly int[] _distances;
    /// <summary>
    /// Holds the distances at which Winner beat Loser. Both orders of a pair are entered together,
    /// so finding one key proves that the other exists; Mark relies on this.
    /// </summary>
    private readonly Dictionary<(WeaponConfig Winner, WeaponConfig Loser), List<int>> _won = [];
    private readonly WeaponConfig[] _chosen;
    private readonly WeaponConfig[] _all;

    public WeaponMatchups(AssetDatabase assets, WeaponConfig[] chosen, WeaponConfig[] all, int[] distances, int tries, CancellationToken end)
    {
        (_chosen, _all, _distances) = (chosen, all, distances);
        foreach (var first in chosen)
        {
            foreach (var second in all)
            {
                // Two chosen weapons meet twice in these loops, and the key entered in the other
                // order skips the second time. Cancelling is noticed between pairs only, so a pair
                // once begun is fought at every distance.
                if (first == second || _won.ContainsKey((first, second)) || end.IsCancellationRequested) continue;
                _won[(first, second)] = [];
                _won[(second, first)] = [];
                foreach (var distance in distances) Fight(assets, first, second, distance, tries);
            }
        }
    }

    /// <summary>What is wrong with the balance: each weapon should win somewhere, unless it is free, and none should win everywhere.</summary>
    public IEnumerable<string> Complaints
    {
        get
        {
            // Weapons with unfought pairs are left out, because after a cancelled run their
            // missing wins would count as defeats.
            foreach (var weapon in _chosen.Where(weapon => Others(weapon).All(other => _won.ContainsKey((weapon, other)))))
            {
                var places = Places(weapon);
                if (places == 0 && !weapon.IsFree) yield return $"{weapon.Name} beats nobody anywhere.";
                if (places == Others(weapon).Count() * _distances.Length) yield return $"{weapon.Name} beats everybody everywhere.";
            }
        }
    }

    /// <summary>A table of who beats whom. Each cell has a mark for each distance, from the nearest to the farthest.</summary>
    public Table ToTable()
    {
        var table = new Table().Border(TableBorder.Simple).AddColumn("");
        for (var i = 0; i < _all.Length; i++) table.AddColumn($"{i + 1}", static column => column.PadLeft(0).PadRight(0));
        table.AddColumn("won");
        foreach (var weapon in _chosen)
        {
            table.AddRow([
                $"{Array.IndexOf(_all, weapon) + 1} {weapon.Name}",
                .. _all.Select(other => other == weapon ? "" : string.Concat(_distances.Select(distance => Mark(weapon, other, distance)))),
                $"{Places(weapon)}"]);
        }

        return table;
    }

    private char Mark(WeaponConfig weapon, WeaponConfig other, int distance)
    {
        if (!_won.TryGetValue((weapon, other), out var won)) return ' ';
        if (won.Contains(distance)) return '#';
        return _won[(other, weapon)].Contains(distance) ? '.' : '=';
    }

    private int Places(WeaponConfig weapon) => Others(weapon).Sum(other => _won.GetValueOrDefault((weapon, other))?.Count ?? 0);

    private IEnumerable<WeaponConfig> Others(WeaponConfig weapon) => _all.Where(other => other != weapon);

    /// <summary>
    /// Sums the comparisons over all seeds: 1, -1 and 1 leave a lead of 1, so the first weapon gets
    /// the distance. At 0 neither list gets it, which Mark shows as '='.
    /// </summary>
    private void Fight(AssetDatabase assets, WeaponConfig first, WeaponConfig second, int distance, int tries)
    {
        var lead = 0;
        for (var seed = 1; seed <= tries; seed++)
        {
            var duel = Duel.Fight(assets, first, second, distance, seed);
            lead += duel.FirstLived.CompareTo(duel.SecondLived);
        }

        if (lead > 0) _won[(first, second)].Add(distance);
        if (lead < 0) _won[(second, first)].Add(distance);
    }
}
