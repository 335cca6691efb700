namespace Draskel.Backend;

/// Who is whose friend, or would like to be.
public sealed class Friendships(Store store, TimeProvider clock)
{
    public const int MostFriends = 30, MostRequests = 40;

    private const int Friends = 0, Sent = 1, Received = 2, Nothing = 3;

    /// What became of a request.
    public enum Outcome { Unchanged, Asked, Befriended, Parted }

    public Task<List<string>> Of(string owner) => store.Read("SELECT other FROM friend WHERE owner = @owner AND state = 0", row => row.GetString(0), ("owner", owner));

    /// The oldest first, beginning after the user `cursor`.
    public Task<List<string>> List(string owner, int state, int limit, string cursor) => store.Read("""
        SELECT other FROM friend WHERE owner = @owner AND state = @state
        AND (since, other) > (coalesce((SELECT since FROM friend WHERE owner = @owner AND other = @cursor), 0), @cursor) ORDER BY since, other LIMIT @limit
        """, row => row.GetString(0), ("owner", owner), ("state", state), ("limit", limit), ("cursor", cursor));

    public Task<Outcome> Ask(string me, string other) => Change(me, other, pair => Ask(pair));

    /// Only what the other has asked for.
    public Task<Outcome> Accept(string me, string other) => Change(me, other, async pair => pair.Mine switch
    {
        Friends => Outcome.Unchanged,
        Received => await Befriend(pair),
        _ => throw new Refused(404, "This friend request no longer exists."),
    });

    /// For who has followed an invitation: without asking, unless the other once wanted to be rid of him.
    public Task<Outcome> Force(string me, string other) => Change(me, other, async pair =>
        pair.Mine == Friends ? Outcome.Unchanged : pair.HasRefused ? await Ask(pair) : await Befriend(pair));

    public Task<Outcome> End(string me, string other) => Change(me, other, async pair =>
    {
        if (pair.Mine == Nothing) return Outcome.Unchanged;
        await pair.Set(Nothing, Nothing);
        // Taking back one's own request refuses nobody.
        if (pair.Mine != Sent) await pair.Refuse();
        return pair.Mine == Friends ? Outcome.Parted : Outcome.Unchanged;
    });

    private static async Task<Outcome> Ask(Pair pair)
    {
        if (pair.Mine is Friends or Sent) return Outcome.Unchanged;
        if (pair.Mine == Received) return await Befriend(pair);
        if (await pair.Count(pair.Other, Received) >= MostRequests) throw new Refused(409, "This player has too many open friend requests.");
        await pair.Set(Sent, Received);
        return Outcome.Asked;
    }

    private static async Task<Outcome> Befriend(Pair pair)
    {
        if (await pair.Count(pair.Me, Friends) >= MostFriends) throw new Refused(409, $"You can't have more than {MostFriends} friends.");
        if (await pair.Count(pair.Other, Friends) >= MostFriends) throw new Refused(409, "This player can't have any more friends.");
        await pair.Set(Friends, Friends);
        return Outcome.Befriended;
    }

    private Task<Outcome> Change(string me, string other, Func<Pair, Task<Outcome>> change) => store.Change(async sql =>
    {
        if (me == other) throw new Refused(400, "You can't add yourself.");
        await sql.Lock(me, other);
        return await change(await Pair.Read(sql, me, other, clock.GetUtcNow().ToUnixTimeMilliseconds()));
    });

    /// Two players, as each of them has the other on his list.
    private sealed record Pair(Sql Sql, string Me, string Other, int Mine, bool HasRefused, long Now)
    {
        public static async Task<Pair> Read(Sql sql, string me, string other, long now)
        {
            var mine = await sql.Read("SELECT state FROM friend WHERE owner = @me AND other = @other", row => row.GetInt32(0), ("me", me), ("other", other));
            var refused = await sql.Read("SELECT refused FROM friend WHERE owner = @other AND other = @me", row => row.GetInt32(0), ("me", me), ("other", other));
            return new(sql, me, other, mine is [var state] ? state : Nothing, refused is [1], now);
        }

        public async Task<long> Count(string owner, int state) =>
            (await Sql.Read("SELECT count(*) FROM friend WHERE owner = @owner AND state = @state", row => row.GetInt64(0), ("owner", owner), ("state", state)))[0];

        /// Friends have forgiven each other.
        public Task Set(int mine, int others) => Sql.Write("""
            INSERT INTO friend (owner, other, state, refused, since) VALUES (@me, @other, @mine, 0, @now), (@other, @me, @others, 0, @now)
            ON CONFLICT (owner, other) DO UPDATE SET state = excluded.state, since = excluded.since,
            refused = CASE WHEN excluded.state = 0 THEN 0 ELSE friend.refused END
            """, ("me", Me), ("other", Other), ("mine", mine), ("others", others), ("now", Now));

        public Task Refuse() => Sql.Write("UPDATE friend SET refused = 1 WHERE owner = @me AND other = @other", ("me", Me), ("other", Other));
    }
}
