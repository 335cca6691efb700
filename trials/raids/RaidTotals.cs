using System.Text.Json;

namespace Draskel.Trials.Raids;

/// <summary>The figures of all raids of a mode together.</summary>
public sealed record RaidTotals(string Mode, IReadOnlyCollection<PlayedRaid> Raids)
{
    /// <summary>Weapons that were held for less than this are left out: their figures would say nothing.</summary>
    private const double LeastSecondsHeld = 600;

    /// <summary>Adds up the raids of a mode. Raids that were cancelled count only if no raid was finished.</summary>
    public static RaidTotals Of(string mode, IReadOnlyCollection<PlayedRaid> raids)
    {
        PlayedRaid[] finished = [.. raids.Where(raid => !raid.IsBrokenOff)];
        return new(mode, finished.Length > 0 ? finished : raids);
    }

    /// <summary>How many raids ended while a character still played.</summary>
    private int CutShort => Raids.Count(raid => raid.IsBrokenOff || raid.End == "still playing");

    /// <summary>The figures by which raids are balanced, in one line.</summary>
    public string ToJson() => JsonSerializer.Serialize(new
    {
        Mode,
        Raids = Raids.Count,
        CutShort,
        Fallen = Sum(raid => raid.Casualties.Fallen),
        FelledBy = new
        {
            Enemies = Sum(raid => raid.Casualties.FelledBy.Enemies),
            Players = Sum(raid => raid.Casualties.FelledBy.Players),
            World = Sum(raid => raid.Casualties.FelledBy.World),
        },
        // How many players a weapon felled for each minute in which it was carried, and how many minutes those were.
        Weapons = Weapons.ToDictionary(weapon => weapon.Name, weapon => Math.Round(60 * weapon.Felled / weapon.Seconds, 2)),
        WeaponMinutes = Weapons.ToDictionary(weapon => weapon.Name, weapon => Math.Round(weapon.Seconds / 60)),
        MedianLifeOfTheDead = Math.Round(Median(Raids.SelectMany(raid => raid.Casualties.SecondsLived))),
        WayOutOpensAfter = Math.Round(Median(Raids.SelectMany(raid => raid.WaysOutOpenedAfter).Select(seconds => (double)seconds))),
        Left = Share(raid => raid.Extracted, raid => raid.Characters),
        LeftWithNothing = Share(raid => raid.LeftWithNothing, raid => raid.Extracted),
        Stuck = Sum(raid => raid.Complaints.Count),
    }, JsonSerializerOptions.Web);

    public override string ToString()
    {
        var characters = Sum(raid => raid.Characters);
        var teams = Sum(raid => raid.Teams);
        var seconds = Raids.Average(raid => raid.Seconds);
        var untilTheEnd = Raids.Count(raid => raid.End == "time is up");
        return $"""
            {Mode}, {Raids.Count} raids of {seconds:0} s on average, {untilTheEnd} until time was up, {CutShort} cut short
            teams:       {teams}, {Part(Sum(raid => raid.TeamsWithExit), teams)} opened their way out
            characters:  {characters}, {Part(Sum(raid => raid.Extracted), characters)} left, {Part(Sum(raid => raid.Dead), characters)} died
            went down:   {Sum(raid => raid.Downed)}, {Sum(raid => raid.Revived)} were helped up
            boxes:       {Sum(raid => raid.BoxesOpened)} opened, {Sum(raid => raid.BoxesEmptied)} emptied
            they held:   {Kinds(raid => raid.Loot)}
            carried out: {Sum(raid => raid.CarriedOut.Values.Sum())} items, {Sum(raid => raid.GoldCarriedOut)} gold
            killed:      {Kinds(raid => raid.Kills)}
            killed by:   {Kinds(raid => raid.Casualties.Killers)}
            hung:        {Sum(raid => raid.Complaints.Count)}
            """;
    }

    private IEnumerable<(string Name, int Felled, double Seconds)> Weapons => Raids.SelectMany(raid => raid.Casualties.Weapons)
        .GroupBy(weapon => weapon.Key, weapon => weapon.Value)
        .Select(uses => (Name: uses.Key, Felled: uses.Sum(use => use.Felled), Seconds: uses.Sum(use => use.SecondsHeld)))
        .Where(weapon => weapon.Seconds >= LeastSecondsHeld)
        .OrderByDescending(weapon => weapon.Felled / weapon.Seconds);

    private double Share(Func<PlayedRaid, int> part, Func<PlayedRaid, int> whole) =>
        Math.Round((double)Sum(part) / Math.Max(1, Sum(whole)), 3);

    private static double Median(IEnumerable<double> values)
    {
        double[] sorted = [.. values.Order()];
        return sorted.Length == 0 ? 0 : (sorted[(sorted.Length - 1) / 2] + sorted[sorted.Length / 2]) / 2;
    }

    private int Sum(Func<PlayedRaid, int> figure) => Raids.Sum(figure);

    private string Kinds(Func<PlayedRaid, IEnumerable<KeyValuePair<string, int>>> counts) => string.Join(", ", Raids.SelectMany(counts)
        .GroupBy(count => count.Key, count => count.Value).OrderByDescending(kind => kind.Sum())
        .Select(kind => $"{kind.Key} {kind.Sum()}"));

    private static string Part(int part, int whole) => $"{100.0 * part / Math.Max(1, whole):0} %";
}
