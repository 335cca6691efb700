namespace Draskel.Backend;

/// What a squad looks for, and what it is to others. Both are the same text when like looks for like.
[GenerateSerializer, Immutable]
public sealed record Wish([property: Id(0)] string Wanted, [property: Id(1)] string Offered, [property: Id(2)] int MinCount, [property: Id(3)] int MaxCount)
{
    private const string Mark = "+properties.";

    /// Those who fit meet at the same one. All who play a mode search with its counts: whoever comes with others would take them apart.
    public string Matchmaker =>
        (string.CompareOrdinal(Wanted, Offered) < 0 ? $"{Wanted}\n and\n{Offered}" : $"{Offered}\n and\n{Wanted}") + $"\n for {MinCount} to {MaxCount}";

    /// The query names each property after a mark; a value ends where the next mark begins.
    public static Wish Read(string query, IReadOnlyDictionary<string, string> properties, int minCount, int maxCount) => new(
        Write(query.Split(Mark).Skip(1).Select(term => term.Split(':', 2)).Select(term => (term[0], term.ElementAtOrDefault(1) ?? ""))),
        Write(properties.Select(property => (property.Key, property.Value))), minCount, maxCount);

    /// Where it is to be played. Empty: anywhere.
    public string Region => Read("region:");

    /// Which raid it is to be.
    public string PlayDataID => Read("playDataID:");

    public bool Fits(Wish other) => Wanted == other.Offered && Offered == other.Wanted;

    private string Read(string name) => Array.Find(Offered.Split('\n'), term => term.StartsWith(name, StringComparison.Ordinal))?[name.Length..] ?? "";

    private static string Write(IEnumerable<(string Name, string Value)> terms) =>
        string.Join('\n', terms.Select(term => $"{term.Name}:{term.Value.Trim()}").Order(StringComparer.Ordinal));
}

/// IsDoubtful: whoever leads the squad may not come to the raid.
[GenerateSerializer, Immutable]
public sealed record Ticket([property: Id(0)] string Id, [property: Id(1)] Wish Wish, [property: Id(2)] Member[] Members, [property: Id(3)] bool IsDoubtful);

/// Squads: who searched together, by their ticket, and the leader first.
[GenerateSerializer, Immutable]
public sealed record FoundMatch([property: Id(0)] string Id, [property: Id(1)] string Token, [property: Id(2)] Wish Wish, [property: Id(3)] Dictionary<string, Member[]> Squads)
{
    public IEnumerable<Member> Users => Squads.Values.SelectMany(squad => squad);
}

/// Brings squads together that look for each other.
public interface IMatchmaker : IGrainWithStringKey
{
    Task Add(Ticket ticket);

    /// Answers with the match if it was found before.
    Task<FoundMatch?> Withdraw(string ticket);
}
