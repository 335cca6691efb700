namespace Draskel.Trials.Raids;

/// How several raids went together.
public sealed record RaidTotals(IReadOnlyCollection<PlayedRaid> Raids)
{
    public override string ToString()
    {
        var (characters, teams) = (Sum(raid => raid.Characters), Sum(raid => raid.Teams));
        return $"""
            {Raids.Count} raids of {Raids.Average(raid => raid.Seconds):0} s on average, {Raids.Count(raid => raid.End == "time is up")} until time was up
            teams:       {teams}, {Part(Sum(raid => raid.TeamsWithExit), teams)} opened their way out
            characters:  {characters}, {Part(Sum(raid => raid.Extracted), characters)} left, {Part(Sum(raid => raid.Dead), characters)} died
            went down:   {Sum(raid => raid.Downed)}, {Sum(raid => raid.Revived)} were helped up
            boxes:       {Sum(raid => raid.BoxesOpened)} opened, {Sum(raid => raid.BoxesEmptied)} emptied
            carried out: {Sum(raid => raid.CarriedOut.Values.Sum())} items, {Sum(raid => raid.GoldCarriedOut)} gold
            killed:      {Kinds(raid => raid.Kills)}
            killed by:   {Kinds(raid => raid.Killers)}
            hung:        {Sum(raid => raid.Complaints.Count)}
            """;
    }

    private int Sum(Func<PlayedRaid, int> figure) => Raids.Sum(figure);

    private string Kinds(Func<PlayedRaid, IEnumerable<KeyValuePair<string, int>>> counts) => string.Join(", ", Raids.SelectMany(counts)
        .GroupBy(count => count.Key, count => count.Value).OrderByDescending(kind => kind.Sum())
        .Select(kind => $"{kind.Key} {kind.Sum()}"));

    private static string Part(int part, int whole) => $"{100.0 * part / Math.Max(1, whole):0} %";
}
