namespace Draskel.Backend;

/// The boards on which players are ranked.
public sealed class Scores(Store store)
{
    public const string Rating = "leaderboard_elo";

    public async Task<long?> Read(string board, string owner) =>
        await store.Read("SELECT value FROM score WHERE board = @board AND owner = @owner", row => row.GetInt64(0), ("board", board), ("owner", owner)) is [var value]
            ? value : null;

    /// Never below zero, nor above what clients can count.
    public Task Add(string board, string owner, long change) => store.Write("""
        INSERT INTO score VALUES (@board, @owner, CASE WHEN @change < 0 THEN 0 ELSE @change END) ON CONFLICT (board, owner) DO UPDATE SET value =
        CASE WHEN score.value + @change < 0 THEN 0 WHEN score.value + @change > 2147483647 THEN 2147483647 ELSE score.value + @change END
        """, ("board", board), ("owner", owner), ("change", change));
}
