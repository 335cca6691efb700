using System.Data.Common;
using static Draskel.Online.FriendLimits;

namespace Draskel.Backend;

/// <summary>Friendships and friend requests.</summary>
public sealed class Friendships(Store store, TimeProvider clock)
{
    /// <summary>How many new friends a player can get within a minute before his invitation link only makes friend requests. Anybody may have spread the
    /// link.</summary>
    public const int MostNewFriends = 5;

    /// <summary>A player is notified of requests from up to this many players of one network within a day, such as a household. More are a crowd, or one person
    /// with many accounts: their requests only stand on his list.</summary>
    private const int Household = 4;

    private const int Friends = 0, Sent = 1, Received = 2, Nothing = 3;

    /// <summary>A state: the other player has taken back his request, or is no longer a friend.</summary>
    private const int NoLonger = 4;

    /// <summary>A player who ends a friendship counts as having refused his former friend in this minute. It is so long ago that the former friend may ask
    /// again at once. But the invitation link alone doesn't make them friends again.</summary>
    private const int LongAgo = 1;

    private const int MinutesOfPeace = 24 * 60;

    /// <summary>What became of a request. <c>Linked</c>: an invitation link has made the two players friends, without a friend request.
    /// <para><c>AskedQuietly</c> and <c>LinkedQuietly</c>: the other player sees no banner, since he was already notified today of this player, or of enough
    /// players from the same network.</para></summary>
    public enum FriendRequestOutcome { Unchanged, Asked, AskedQuietly, Withdrawn, Befriended, Linked, LinkedQuietly, Parted }

    public Task<List<string>> Of(string owner) =>
        store.Read("SELECT other FROM friend WHERE owner = @owner AND state = 0", row => row.GetString(0), ("owner", owner));

    /// <summary>Lists the players in one state, the oldest entry first, beginning after the user <c>cursor</c>.</summary>
    public Task<List<string>> List(string owner, int state, int limit, string cursor) => store.Read("""
        SELECT other FROM friend WHERE owner = @owner AND state = @state
        AND (since, other) > (coalesce((SELECT since FROM friend WHERE owner = @owner AND other = @cursor), 0), @cursor) ORDER BY since, other LIMIT @limit
        """, row => row.GetString(0), ("owner", owner), ("state", state), ("limit", limit), ("cursor", cursor));

    public Task<FriendRequestOutcome> Ask(string me, string other) => Change(me, other, AnswerAsker, Ask);

    /// <summary>Accepts a friend request, which the other player must have sent.</summary>
    public Task<FriendRequestOutcome> Accept(string me, string other) => Change(me, other, static now => now.Mine switch
    {
        Friends => FriendRequestOutcome.Unchanged,
        Received => null,
        _ => throw new Refused(404, "This friend request no longer exists."),
    }, Befriend);

    /// <summary>Makes two players friends after <c>me</c> has followed the other's invitation link. It becomes a friend request if the other player has refused
    /// <c>me</c> before, has <c>MostByLink</c> friends, or got <c>MostNewFriends</c> new ones within the last minute.</summary>
    public Task<FriendRequestOutcome> Force(string me, string other)
    {
        return Change(me, other, static now => now.Mine == Friends ? FriendRequestOutcome.Unchanged : null, Link);

        static async Task<FriendRequestOutcome> Link(LockedFriendStatus pair)
        {
            if (pair.Mine == Received || pair.Refused != 0 || await pair.HasEnoughByLink()) return AnswerAsker(pair) ?? await Ask(pair);
            await Befriend(pair);
            return pair.HasHeardToday ? FriendRequestOutcome.LinkedQuietly : FriendRequestOutcome.Linked;
        }
    }

    public Task<FriendRequestOutcome> End(string me, string other)
    {
        return Change(me, other, static now => now.Mine == Nothing ? FriendRequestOutcome.Unchanged : null, Part);

        static async Task<FriendRequestOutcome> Part(LockedFriendStatus pair)
        {
            await pair.Set(Nothing, pair.Mine is Sent or Friends ? NoLonger : Nothing);
            // Remembers a refusal, also of a request that was taken back just before. A player who takes back his own request refuses nobody.
            if (pair.Mine != Sent) await pair.Refuse(pair.Mine == Friends ? LongAgo : pair.Minute);
            // Makes the player's invitation link invalid: the former friend may have passed it on, and another player would come in his place.
            if (pair.Mine == Friends) await pair.ForgetInviteCode();
            return pair.Mine switch { Friends => FriendRequestOutcome.Parted, Sent => FriendRequestOutcome.Withdrawn, _ => FriendRequestOutcome.Unchanged };
        }
    }

    private static FriendRequestOutcome? AnswerAsker(FriendStatusPair now)
    {
        if (now.Mine is Friends or Sent) return FriendRequestOutcome.Unchanged;
        if (now.Mine == Received || Math.Abs(now.Minute - now.Refused) >= MinutesOfPeace) return null;
        throw new Refused(409, "This player has said no. You can ask again tomorrow.");
    }

    private static async Task<FriendRequestOutcome> Ask(LockedFriendStatus pair)
    {
        if (pair.Mine == Received) return await Befriend(pair);
        await pair.Set(Sent, Received);
        // If the other player's list is full, an old request is removed from it. Otherwise, forty accounts could keep all other players from asking him.
        if (await pair.Count(pair.Other, Received) > MostRequests && !await pair.DropRequest())
            throw new Refused(409, "This player has too many open friend requests.");
        return pair.HasHeardToday || await pair.CountNeighbours() > Household ? FriendRequestOutcome.AskedQuietly : FriendRequestOutcome.Asked;
    }

    private static async Task<FriendRequestOutcome> Befriend(LockedFriendStatus pair)
    {
        if (await pair.Count(pair.Me, Friends) >= MostFriends) throw new Refused(409, $"You can't have more than {MostFriends} friends.");
        if (await pair.Count(pair.Other, Friends) >= MostFriends) throw new Refused(409, "This player can't have any more friends.");
        await pair.Set(Friends, Friends);
        return FriendRequestOutcome.Befriended;
    }

    /// <summary>Changes what two players are to each other. <c>answer</c> returns the outcome if nothing has to change, otherwise null. It is called without a
    /// lock first: a lock on the other player's account would make all of that player's friends wait.</summary>
    private async Task<FriendRequestOutcome> Change(
        string me, string other, Func<FriendStatusPair, FriendRequestOutcome?> answer, Func<LockedFriendStatus, Task<FriendRequestOutcome>> change)
    {
        const string entries = "SELECT owner, state, refused, since FROM friend WHERE (owner = @me AND other = @other) OR (owner = @other AND other = @me)";
        if (me == other) throw new Refused(400, "You can't add yourself.");
        if (!Ids.IsOne(other)) throw Refused.UnknownPlayer;
        var before = Compare(await store.Read(entries, ReadEntry, ("me", me), ("other", other)));
        if (answer(before) is { } known) return known;
        return await store.Change(async sql =>
        {
            await sql.Lock(me, other);
            var pair = new LockedFriendStatus(sql, Compare(await sql.Read(entries, ReadEntry, ("me", me), ("other", other))));
            return answer(pair) ?? await change(pair);
        }, me, other);

        FriendStatusPair Compare(List<Entry> found) => new(me, other, Find(found, me).State, Find(found, other), clock.GetUtcNow().ToUnixTimeMilliseconds());
    }

    private static Entry Find(List<Entry> entries, string owner) => entries.Find(entry => entry.Owner == owner) ?? new(owner, Nothing, 0, 0);

    private static Entry ReadEntry(DbDataReader row) => new(row.GetString(0), row.GetInt32(1), row.GetInt32(2), row.GetInt64(3));

    /// <summary>One player on the list of <c>Owner</c>. <c>Refused</c>: the minute in which the owner has refused him. 0: never.</summary>
    private sealed record Entry(string Owner, int State, int Refused, long Since);

    /// <summary>Two players, and what each of them is on the other's list.</summary>
    private record FriendStatusPair(string Me, string Other, int Mine, Entry Others, long Now)
    {
        public int Minute => (int)(Now / 60_000);
        public int Refused => Others.Refused;

        public bool HasHeardToday => Others.State == NoLonger && Math.Abs(Now - Others.Since) < MinutesOfPeace * 60_000L;
    }

    /// <summary>What two players are to each other, read while this change holds the lock on both accounts (<c>Sql.Lock</c>).</summary>
    private sealed record LockedFriendStatus(Sql Sql, FriendStatusPair Standing) : FriendStatusPair(Standing)
    {
        public async Task<long> Count(string owner, int state) =>
            (await Sql.Read("SELECT count(*) FROM friend WHERE owner = @owner AND state = @state", row => row.GetInt64(0), ("owner", owner), ("state", state)))[0];

        /// <summary>How many players from this one's network, himself included, have asked the other player today. Requests that
        /// were refused or taken back count as well.</summary>
        public async Task<long> CountNeighbours() => (await Sql.Read("""
            SELECT count(*) FROM friend JOIN home ON player = other
            WHERE owner = @owner AND state NOT IN (@friends, @sent) AND since > @yesterday AND network = (SELECT network FROM home WHERE player = @me)
            """, row => row.GetInt64(0), ("owner", Other), ("friends", Friends), ("sent", Sent), ("yesterday", Now - (MinutesOfPeace * 60_000L)), ("me", Me)))[0];

        public async Task<bool> HasEnoughByLink() => await Count(Other, Friends) >= MostByLink || await CountNewFriends() >= MostNewFriends;

        private async Task<long> CountNewFriends() => (await Sql.Read("SELECT count(*) FROM friend WHERE owner = @owner AND state = @friends AND since > @since",
            row => row.GetInt64(0), ("owner", Other), ("friends", Friends), ("since", Now - 60_000)))[0];

        /// <summary>Removes one request from the other player's full list, as if its sender had taken it back. It is the oldest request from the network with
        /// the most requests. Networks with up to <c>Household</c> requests count alike. False: this would be the request that was just made, so nothing has
        /// changed.</summary>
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

        /// <summary>Sets what the two players are to each other. Friendship erases earlier refusals. If this player takes back a request and asks again within
        /// a day, the other's entry keeps the time of the first request: asking again doesn't count against others from the same network.</summary>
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
