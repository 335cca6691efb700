namespace Draskel.Backend;

/// Who is whose friend, or would like to be.
public sealed class Friendships(Store store, TimeProvider clock)
{
    public const int MostFriends = 30, MostRequests = 40;

    /// So many people can ask one player in a minute.
    public const int MostNewRequests = 10;

    /// So many become his friends in a minute by his link, which anybody may have spread. Further ones ask him.
    public const int MostNewFriends = 10;

    /// So many may live in one home and ask the same player. More are a crowd, or somebody with many accounts.
    private const int Household = 4;

    private const int Friends = 0, Sent = 1, Received = 2, Nothing = 3;

    /// The other has asked and has taken it back, or has been his friend.
    private const int NoLonger = 4;

    /// In place of the minute in which somebody has refused: long ago. He still doesn't become a friend unasked.
    private const int Once = 1;

    private const int MinutesOfPeace = 24 * 60;

    /// What became of a request. Linked: they are friends, and the other has neither asked nor agreed just now. Again: he has heard of this one today.
    public enum Outcome { Unchanged, Asked, AskedAgain, Withdrawn, Befriended, Linked, LinkedAgain, Parted }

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
    {
        if (pair.Mine is Friends or Received || pair.Refused != 0 || await pair.CountNewFriends() >= MostNewFriends) return await Ask(pair);
        await Befriend(pair);
        return pair.HasHeardToday ? Outcome.LinkedAgain : Outcome.Linked;
    });

    public Task<Outcome> End(string me, string other) => Change(me, other, async pair =>
    {
        if (pair.Mine == Nothing) return Outcome.Unchanged;
        await pair.Set(Nothing, pair.Mine is Sent or Friends ? NoLonger : Nothing);
        // Taking back one's own request refuses nobody. Whoever says no to one that was taken back means it all the same.
        if (pair.Mine != Sent) await pair.Refuse(pair.Mine == Friends ? Once : pair.Minute);
        // Whoever has his link may have passed it on: the next one would come in his place.
        if (pair.Mine == Friends) await pair.ForgetInviteCode();
        return pair.Mine switch { Friends => Outcome.Parted, Sent => Outcome.Withdrawn, _ => Outcome.Unchanged };
    });

    private static async Task<Outcome> Ask(Pair pair)
    {
        if (pair.Mine is Friends or Sent) return Outcome.Unchanged;
        if (pair.Mine == Received) return await Befriend(pair);
        if (Math.Abs(pair.Minute - pair.Refused) < MinutesOfPeace) throw new Refused(409, "This player has said no. You can ask again tomorrow.");
        if (!pair.HasHeardToday && await pair.CountNewRequests() >= MostNewRequests) throw Refused.TooFast;
        await pair.Set(Sent, Received);
        // Else forty accounts could keep everybody away from him.
        if (await pair.Count(pair.Other, Received) > MostRequests && !await pair.DropRequest())
            throw new Refused(409, "This player has too many open friend requests.");
        return pair.HasHeardToday ? Outcome.AskedAgain : Outcome.Asked;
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

    /// One player on another's list. Refused: the minute in which its owner has refused him. 0: never.
    private readonly record struct Entry(int State, int Refused, long Since);

    /// Somebody who asks, the minute in which he has made his account, and from where. 0, and a network of his own: long ago.
    private readonly record struct Asker(string Id, string Network, int Minute);

    /// Two players, as each of them has the other on his list.
    private sealed record Pair(Sql Sql, string Me, string Other, int Mine, Entry Others, long Now)
    {
        public int Minute => (int)(Now / 60_000);
        public int Refused => Others.Refused;

        public bool HasHeardToday => Others.State == NoLonger && Math.Abs(Now - Others.Since) < MinutesOfPeace * 60_000L;

        public static async Task<Pair> Read(Sql sql, string me, string other, long now) =>
            new(sql, me, other, (await Read(sql, me, other)).State, await Read(sql, other, me), now);

        private static async Task<Entry> Read(Sql sql, string owner, string other) => await sql.Read(
            "SELECT state, refused, since FROM friend WHERE owner = @owner AND other = @other",
            row => new Entry(row.GetInt32(0), row.GetInt32(1), row.GetInt64(2)), ("owner", owner), ("other", other)) is [var entry] ? entry : new(Nothing, 0, 0);

        public async Task<long> Count(string owner, int state) =>
            (await Sql.Read("SELECT count(*) FROM friend WHERE owner = @owner AND state = @state", row => row.GetInt64(0), ("owner", owner), ("state", state)))[0];

        /// Also those that were taken back: the other has heard of them all the same. Anybody can make ten accounts a minute: newer ones than this
        /// don't count, and a foreign network counts once.
        public async Task<int> CountNewRequests()
        {
            var me = await Sql.Read("SELECT network, minute FROM origin WHERE player = @me", row => new Asker(Me, row.GetString(0), row.GetInt32(1)), ("me", Me))
                is [var known] ? known : new(Me, Me, 0);
            var older = (await ReadAskers(NoLonger, Now - 60_000)).FindAll(asker => asker.Minute <= me.Minute);
            return older.Count(asker => asker.Network == me.Network) + older.Select(asker => asker.Network).Where(network => network != me.Network).Distinct().Count();
        }

        /// The oldest request first. Also: those in this state, too.
        private Task<List<Asker>> ReadAskers(int also, long since) => Sql.Read("""
            SELECT other, coalesce(network, other), coalesce(minute, 0) FROM friend LEFT JOIN origin ON player = other
            WHERE owner = @owner AND state IN (@received, @also) AND since > @since ORDER BY since, other
            """, row => new Asker(row.GetString(0), row.GetString(1), row.GetInt32(2)), ("owner", Other), ("received", Received), ("also", also), ("since", since));

        public async Task<long> CountNewFriends() => (await Sql.Read("SELECT count(*) FROM friend WHERE owner = @owner AND state = @friends AND since > @since",
            row => row.GetInt64(0), ("owner", Other), ("friends", Friends), ("since", Now - 60_000)))[0];

        /// As if its sender had taken it back: out of the largest crowd, the newest account's. Among equals it is the oldest. False: it is the one that
        /// was just made.
        public async Task<bool> DropRequest()
        {
            var open = await ReadAskers(Received, since: 0);
            var crowds = open.CountBy(asker => asker.Network).ToDictionary();
            var last = open.OrderByDescending(asker => Math.Max(crowds[asker.Network], Household)).ThenByDescending(asker => asker.Minute).First().Id;
            if (last == Me) return false;
            const string change = "UPDATE friend SET state = @state WHERE owner = @owner AND other = @other";
            await Sql.Write(change, ("state", NoLonger), ("owner", Other), ("other", last));
            await Sql.Write(change, ("state", Nothing), ("owner", last), ("other", Other));
            return true;
        }

        public Task ForgetInviteCode() => Sql.Write("DELETE FROM invite WHERE owner = @me", ("me", Me));

        /// Friends have forgiven each other. The other's entry says when he has first heard of this one: asking again doesn't count against others.
        public Task Set(int mine, int others) => Sql.Write("""
            INSERT INTO friend (owner, other, state, refused, since) VALUES (@me, @other, @mine, 0, @now), (@other, @me, @others, 0, @heard)
            ON CONFLICT (owner, other) DO UPDATE SET state = excluded.state, since = excluded.since,
            refused = CASE WHEN excluded.state = 0 THEN 0 ELSE friend.refused END
            """, ("me", Me), ("other", Other), ("mine", mine), ("others", others), ("now", Now),
            ("heard", others == NoLonger || HasHeardToday ? Others.Since : Now));

        public Task Refuse(int minute) =>
            Sql.Write("UPDATE friend SET refused = @minute WHERE owner = @me AND other = @other", ("minute", minute), ("me", Me), ("other", Other));
    }
}
