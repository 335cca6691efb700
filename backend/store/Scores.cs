namespace Draskel.Backend;

/// The boards on which players are ranked.
public sealed class Scores(Store store)
{
    public const string Rating = "leaderboard_elo";

    /// The ids of each player's last 50 changes, one behind the other. Changes nothing where this one is among them.
    private const string Note = """
        INSERT INTO counted VALUES (@owner, @id) ON CONFLICT (owner) DO UPDATE SET changes = substr(@id || counted.changes, 1, 50 * 32)
        WHERE counted.changes NOT LIKE '%' || @id || '%'
        """;

    public async Task<long?> Read(string board, string owner) =>
        await store.Read("SELECT value FROM score WHERE board = @board AND owner = @owner", row => row.GetInt64(0), ("board", board), ("owner", owner)) is [var value]
            ? value : null;

    /// Never below zero, nor above what clients can count. What has an id counts once, though the player says it again because he has lost the answer.
    public Task Add(string board, string owner, long change, string id) => store.Change(async sql =>
    {
        if (id != "" && await sql.Write(Note, ("owner", owner), ("id", id)) == 0) return 0;
        return await sql.Write("""
            INSERT INTO score VALUES (@board, @owner, CASE WHEN @change < 0 THEN 0 ELSE @change END) ON CONFLICT (board, owner) DO UPDATE SET value =
            CASE WHEN score.value + @change < 0 THEN 0 WHEN score.value + @change > 2147483647 THEN 2147483647 ELSE score.value + @change END
            """, ("board", board), ("owner", owner), ("change", change));
    });
}
