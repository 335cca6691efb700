using System.Data.Common;

namespace Draskel.Backend;

/// Who is whose friend, or would like to be.
public sealed class Friendships(Store store, TimeProvider clock)
{
    public const int MostFriends = 30, MostRequests = 40;

    /// So many become his friends in a minute by his link, which anybody may have spread. Further ones ask him.
    public const int MostNewFriends = 5;

    /// With so many friends he chooses the others himself, or a crowd with his link would leave no place for them.
    public const int MostByLink = MostFriends / 2;

    /// So many may live in one home and ask the same player. More are a crowd, or somebody with many accounts: they stand on his list, and he hears
    /// nothing of them.
    private const int Household = 4;

    private const int Friends = 0, Sent = 1, Received = 2, Nothing = 3;

    /// The other has asked and has taken it back, or has been his friend.
    private const int NoLonger = 4;

    /// In place of the minute in which somebody has refused: long ago. He still doesn't become a friend unasked.
    private const int Once = 1;

    private const int MinutesOfPeace = 24 * 60;

    /// What became of a request. Linked: they are friends, and the other has neither asked nor agreed just now. Quietly: he has heard of this one, or
    /// enough of his neighbours, today.
    public enum Outcome { Unchanged, Asked, AskedQuietly, Withdrawn, Befriended, Linked, LinkedQuietly, Parted }

    public Task<List<string>> Of(string owner) => store.Read("SELECT other FROM friend WHERE owner = @owner AND state = 0", row => row.GetString(0), ("owner", owner));

    /// The oldest first, beginning after the user `cursor`.
    public Task<List<string>> List(string owner, int state, int limit, string cursor) => store.Read("""
        SELECT other FROM friend WHERE owner = @owner AND state = @state
        AND (since, other) > (coalesce((SELECT since FROM friend WHERE owner = @owner AND other = @cursor), 0), @cursor) ORDER BY since, other LIMIT @limit
        """, row => row.GetString(0), ("owner", owner), ("state", state), ("limit", limit), ("cursor", cursor));

    public Task<Outcome> Ask(string me, string other) => Change(me, other, AnswerAsker, Ask);

    /// Only what the other has asked for.
    public Task<Outcome> Accept(string me, string other) => Change(me, other, static now => now.Mine switch
    {
        Friends => Outcome.Unchanged,
        Received => null,
        _ => throw new Refused(404, "This friend request no longer exists."),
    }, Befriend);

    /// For who has followed an invitation: without asking, unless the other once wanted to be rid of him.
    public Task<Outcome> Force(string me, string other) => Change(me, other, static now => now.Mine == Friends ? Outcome.Unchanged : null, static async pair =>
    {
        if (pair.Mine == Received || pair.Refused != 0 || await pair.HasEnoughByLink()) return AnswerAsker(pair) ?? await Ask(pair);
        await Befriend(pair);
        return pair.HasHeardToday ? Outcome.LinkedQuietly : Outcome.Linked;
    });

    public Task<Outcome> End(string me, string other) => Change(me, other, static now => now.Mine == Nothing ? Outcome.Unchanged : null, static async pair =>
    {
        await pair.Set(Nothing, pair.Mine is Sent or Friends ? NoLonger : Nothing);
        // Taking back one's own request refuses nobody. Whoever says no to one that was taken back means it all the same.
        if (pair.Mine != Sent) await pair.Refuse(pair.Mine == Friends ? Once : pair.Minute);
        // Whoever has his link may have passed it on: the next one would come in his place.
        if (pair.Mine == Friends) await pair.ForgetInviteCode();
        return pair.Mine switch { Friends => Outcome.Parted, Sent => Outcome.Withdrawn, _ => Outcome.Unchanged };
    });

    private static Outcome? AnswerAsker(Standing now)
    {
        if (now.Mine is Friends or Sent) return Outcome.Unchanged;
        if (now.Mine != Received && Math.Abs(now.Minute - now.Refused) < MinutesOfPeace) throw new Refused(409, "This player has said no. You can ask again tomorrow.");
        return null;
    }

    private static async Task<Outcome> Ask(Pair pair)
    {
        if (pair.Mine == Received) return await Befriend(pair);
        await pair.Set(Sent, Received);
        // Else forty accounts could keep everybody away from him.
        if (await pair.Count(pair.Other, Received) > MostRequests && !await pair.DropRequest())
            throw new Refused(409, "This player has too many open friend requests.");
        return pair.HasHeardToday || await pair.CountNeighbours() > Household ? Outcome.AskedQuietly : Outcome.Asked;
    }

    private static async Task<Outcome> Befriend(Pair pair)
    {
        if (await pair.Count(pair.Me, Friends) >= MostFriends) throw new Refused(409, $"You can't have more than {MostFriends} friends.");
        if (await pair.Count(pair.Other, Friends) >= MostFriends) throw new Refused(409, "This player can't have any more friends.");
        await pair.Set(Friends, Friends);
        return Outcome.Befriended;
    }

    /// What has its answer already changes nothing. Nobody may lock the other's account for that: all her friends would wait for it.
    private async Task<Outcome> Change(string me, string other, Func<Standing, Outcome?> answer, Func<Pair, Task<Outcome>> change)
    {
        const string entries = "SELECT owner, state, refused, since FROM friend WHERE (owner = @me AND other = @other) OR (owner = @other AND other = @me)";
        if (me == other) throw new Refused(400, "You can't add yourself.");
        if (!Ids.IsOne(other)) throw Refused.UnknownPlayer;
        if (answer(Compare(await store.Read(entries, ReadEntry, ("me", me), ("other", other)))) is { } known) return known;
        return await store.Change(async sql =>
        {
            await sql.Lock(me, other);
            var pair = new Pair(sql, Compare(await sql.Read(entries, ReadEntry, ("me", me), ("other", other))));
            return answer(pair) ?? await change(pair);
        }, me, other);

        Standing Compare(List<Entry> found) => new(me, other, Find(found, me).State, Find(found, other), clock.GetUtcNow().ToUnixTimeMilliseconds());
    }

    private static Entry Find(List<Entry> entries, string owner) => entries.Find(entry => entry.Owner == owner) ?? new(owner, Nothing, 0, 0);

    private static Entry ReadEntry(DbDataReader row) => new(row.GetString(0), row.GetInt32(1), row.GetInt32(2), row.GetInt64(3));

    /// One player on another's list. Refused: the minute in which its owner has refused him. 0: never.
    private sealed record Entry(string Owner, int State, int Refused, long Since);

    /// Two players, as each of them has the other on his list.
    private record Standing(string Me, string Other, int Mine, Entry Others, long Now)
    {
        public int Minute => (int)(Now / 60_000);
        public int Refused => Others.Refused;

        public bool HasHeardToday => Others.State == NoLonger && Math.Abs(Now - Others.Since) < MinutesOfPeace * 60_000L;
    }

    /// Nobody else changes anything between them meanwhile.
    private sealed record Pair(Sql Sql, Standing Standing) : Standing(Standing)
    {
        public async Task<long> Count(string owner, int state) =>
            (await Sql.Read("SELECT count(*) FROM friend WHERE owner = @owner AND state = @state", row => row.GetInt64(0), ("owner", owner), ("state", state)))[0];

        /// Who have asked the other today, with this one. Also those whom he has refused, and who have taken it back.
        public async Task<long> CountNeighbours() => (await Sql.Read("""
            SELECT count(*) FROM friend JOIN home ON player = other
            WHERE owner = @owner AND state NOT IN (@friends, @sent) AND since > @yesterday AND network = (SELECT network FROM home WHERE player = @me)
            """, row => row.GetInt64(0), ("owner", Other), ("friends", Friends), ("sent", Sent), ("yesterday", Now - (MinutesOfPeace * 60_000L)), ("me", Me)))[0];

        public async Task<bool> HasEnoughByLink() => await Count(Other, Friends) >= MostByLink || await CountNewFriends() >= MostNewFriends;

        private async Task<long> CountNewFriends() => (await Sql.Read("SELECT count(*) FROM friend WHERE owner = @owner AND state = @friends AND since > @since",
            row => row.GetInt64(0), ("owner", Other), ("friends", Friends), ("since", Now - 60_000)))[0];

        /// As if its sender had taken it back: the oldest one out of the largest crowd. False: it is the one that was just made.
        public async Task<bool> DropRequest()
        {
            var open = await Sql.Read("""
                SELECT other, coalesce(network, other) FROM friend LEFT JOIN home ON player = other WHERE owner = @owner AND state = @received ORDER BY since, other
                """, row => (Id: row.GetString(0), Network: row.GetString(1)), ("owner", Other), ("received", Received));
            var crowds = open.CountBy(asker => asker.Network).ToDictionary();
            var last = open.MaxBy(asker => Math.Max(crowds[asker.Network], Household)).Id;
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
