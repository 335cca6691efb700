namespace Draskel.Backend;

/// <summary>The boards on which players are ranked.</summary>
public sealed class Scores(Store store)
{
    public const string Rating = "leaderboard_elo";

    /// <summary>Stores a change's id. Each player's last 50 ids stand in one text, one behind the other. If this one is already among them, no row is written.</summary>
    private const string Note = """
        INSERT INTO counted (owner, changes) VALUES (@owner, @id) ON CONFLICT (owner) DO UPDATE SET changes = substr(@id || counted.changes, 1, 50 * 32)
        WHERE counted.changes NOT LIKE '%' || @id || '%'
        """;

    public async Task<long?> Read(string board, string owner)
    {
        const string select = "SELECT value FROM score WHERE board = @board AND owner = @owner";
        return await store.Read(select, row => row.GetInt64(0), ("board", board), ("owner", owner)) is [var value] ? value : null;
    }

    /// <summary>Changes a score, which stays between zero and the highest number that clients can read. A change with an <c>id</c> counts once: a client
    /// that has lost the answer sends it again.</summary>
    public Task Add(string board, string owner, long change, string id) => store.Change(async sql =>
    {
        if (id != "" && await sql.Write(Note, ("owner", owner), ("id", id)) == 0) return 0;
        return await sql.Write("""
            INSERT INTO score (board, owner, value) VALUES (@board, @owner, CASE WHEN @change < 0 THEN 0 ELSE @change END)
            ON CONFLICT (board, owner) DO UPDATE SET value =
            CASE WHEN score.value + @change < 0 THEN 0 WHEN score.value + @change > 2147483647 THEN 2147483647 ELSE score.value + @change END
            """, ("board", board), ("owner", owner), ("change", change));
    });
}
