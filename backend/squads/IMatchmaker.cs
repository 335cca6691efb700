namespace Draskel.Backend;

/// <summary>What a squad searches for, and what it offers to others: one property on each line. Squads that search for others like themselves have the same text in both.</summary>
[GenerateSerializer, Immutable]
public sealed record Wish(
    [property: Id(0)] string Wanted, [property: Id(1)] string Offered, [property: Id(2)] int MinCount, [property: Id(3)] int MaxCount)
{
    private const string Mark = "+properties.";

    /// <summary>The key of the matchmaker where squads that fit each other meet. The least and the most players are a part of it. All squads that search for
    /// the same mode ask for the same numbers, and a squad with other numbers must not split them up.</summary>
    public string Matchmaker => $"{BothSides}\n for {MinCount} to {MaxCount}";

    /// <summary>The wanted and the offered properties, in an order that is the same for both of two squads that fit each other.</summary>
    private string BothSides => string.CompareOrdinal(Wanted, Offered) < 0 ? $"{Wanted}\n and\n{Offered}" : $"{Offered}\n and\n{Wanted}";

    /// <summary>Reads what a client searches for. In <c>query</c>, each property follows a <c>Mark</c>, and its value ends at the next one.</summary>
    public static Wish Read(string query, IReadOnlyDictionary<string, string> properties, int minCount, int maxCount) => new(
        Write(query.Split(Mark).Skip(1).Select(term => term.Split(':', 2)).Select(term => (term[0], term.ElementAtOrDefault(1) ?? ""))),
        Write(properties.Select(property => (property.Key, property.Value))), minCount, maxCount);

    /// <summary>The region where the raid is to be played. Empty: anywhere.</summary>
    public string Region => Read("region:");

    /// <summary>The raid that the squad wants to play.</summary>
    public string PlayDataId => Read("playDataID:");

    public bool Fits(Wish other) => Wanted == other.Offered && Offered == other.Wanted;

    private string Read(string name) => Array.Find(Offered.Split('\n'), term => term.StartsWith(name, StringComparison.Ordinal))?[name.Length..] ?? "";

    private static string Write(IEnumerable<(string Name, string Value)> terms) =>
        string.Join('\n', terms.Select(term => $"{term.Name}:{term.Value.Trim()}").Order(StringComparer.Ordinal));
}

/// <summary>A squad that searches for opponents. <c>IsDoubtful</c>: its leader may not come to the raid.</summary>
[GenerateSerializer, Immutable]
public sealed record Ticket(
    [property: Id(0)] string Id, [property: Id(1)] Wish Wish, [property: Id(2)] Member[] Members, [property: Id(3)] bool IsDoubtful);

/// <summary><c>Squads</c>: the members of each squad by its ticket, the leader first.</summary>
[GenerateSerializer, Immutable]
public sealed record FoundMatch(
    [property: Id(0)] string Id, [property: Id(1)] string Token, [property: Id(2)] Wish Wish, [property: Id(3)] Dictionary<string, Member[]> Squads)
{
    public IEnumerable<Member> Users => Squads.Values.SelectMany(squad => squad);
}

/// <summary>Brings squads together that look for each other.</summary>
public interface IMatchmaker : IGrainWithStringKey
{
    Task Add(Ticket ticket);

    /// <summary>Ends a search. Returns the match if it was found before.</summary>
    Task<FoundMatch?> Withdraw(string ticket);
}
