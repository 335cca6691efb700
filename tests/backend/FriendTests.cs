using System.Data.Common;
using System.Net;
using Microsoft.Extensions.Time.Testing;

namespace Draskel.Backend.Tests;

public class FriendTests(TwoHosts hosts)
{
    private static async Task<string[]> List(TestPlayer player, int state) =>
        [.. (await player.Client.ListFriends(state, 30)).Select(friend => $"{friend.User.Username}{(friend.User.Online ? " online" : "")}")];

    private static async Task Follow(TestPlayer player, TestPlayer inviter, string? code = null) => await player.Client.Call(Procedure.RpcForceFriendship,
        $$"""{"inviterID":"{{player.Id}}","invitedID":"{{inviter.Id}}","code":"{{code ?? (await inviter.Client.ReadAccount()).InviteCode}}"}""");

    [Fact]
    public async Task Two_who_ask_each_other_are_friends()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        Assert.Equal(400, await Answer.Of(anna.Client.AddFriends([], [anna.Name])));
        Assert.Equal(404, await Answer.Of(anna.Client.AddFriends([], ["NOBODY AT ALL"])));
        Assert.Equal(404, await Answer.Of(anna.Client.AddFriends([ben.Id], [])));    // ids only accept
        await Task.WhenAll(anna.Client.AddFriends([], [ben.Name]), ben.Client.AddFriends([], [anna.Name]));
        await anna.Client.AddFriends([], [ben.Name]);    // once more does no harm
        Assert.Equal([$"{ben.Name} online"], await List(anna, 0));
        Assert.Equal([$"{anna.Name} online"], await List(ben, 0));
        foreach (var state in (int[])[1, 2])
        {
            Assert.Empty(await List(anna, state));
            Assert.Empty(await List(ben, state));
        }
    }

    [Fact]
    public async Task A_request_waits_for_its_answer()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        await anna.Client.AddFriends([], [ben.Name]);
        Assert.Equal([ben.Name], await List(anna, 1));    // strangers don't see who is online
        Assert.Equal([anna.Name], await List(ben, 2));
        await ben.Client.DeleteFriends([anna.Id]);
        Assert.Empty(await List(anna, 1));
        Assert.Empty(await List(ben, 2));

        // A refusal counts for a day.
        Assert.Equal(409, await Answer.Of(anna.Client.AddFriends([], [ben.Name])));
        hosts.Clock.SetBy = TimeSpan.FromDays(1);
        try { Assert.Equal(0, await Answer.Of(anna.Client.AddFriends([], [ben.Name]))); }
        finally { hosts.Clock.SetBy = default; }
    }

    [Fact]
    public async Task Only_so_many_answers_a_minute_and_each_player_once()
    {
        await using var anna = await hosts.Enter();
        string[] Some(int count) => [.. Enumerable.Range(0, count).Select(_ => Ids.New())];
        foreach (var (ids, expected) in new (string[], long)[] { ([.. Enumerable.Repeat(Ids.New(), 30)], 0), (Some(30), 0), (Some(30), 0), (Some(10), 429) })
            Assert.Equal(expected, await Answer.Of(anna.Client.DeleteFriends(ids)));
        Assert.Equal(429, await Answer.Of(anna.Client.AddFriends(Some(1), [])));
    }

    /// <summary>The first of these texts holds a zero character, with which some databases can't even search.</summary>
    [Theory]
    [InlineData("\0")]
    [InlineData("somebody")]
    public async Task What_is_no_id_is_nobody(string id)
    {
        await using var anna = await hosts.Enter();
        Assert.Equal(404, await Answer.Of(anna.Client.AddFriends([id], [])));
        Assert.Equal(404, await Answer.Of(anna.Client.DeleteFriends(id)));
    }

    /// <summary>A request that changes nothing must not lock an account. Otherwise, a player could lock another player's account on a database server again and
    /// again, and all real changes to that account would have to wait.</summary>
    [Fact]
    public async Task Whoever_changes_nothing_locks_nobody()
    {
        var folder = Directory.CreateTempSubdirectory("draskel-").FullName;
        await using (var store = new Store(Path.Combine(folder, "players.db")))
        {
            var (accounts, friendships) = (new Accounts(store), new Friendships(store, new FakeTimeProvider(DateTimeOffset.UtcNow)));
            var (anna, ben, pest) = (await Make("Anna"), await Make("Benny"), await Make("Pest"));
            await friendships.Ask(ben, anna);
            await friendships.Ask(pest, anna);
            await friendships.End(anna, pest);
            await store.Write("CREATE TRIGGER locked BEFORE UPDATE ON account BEGIN SELECT RAISE(FAIL, 'locked'); END");

            Assert.Equal(Friendships.FriendRequestOutcome.Unchanged, await friendships.End(pest, anna));
            Assert.Equal(Friendships.FriendRequestOutcome.Unchanged, await friendships.Ask(ben, anna));
            foreach (var refused in (Func<Task>[])[() => friendships.Accept(pest, anna), () => friendships.Ask(pest, anna), () => accounts.Rename(pest, "ANNA", "Anna")])
                await Assert.ThrowsAsync<Refused>(refused);
            await Assert.ThrowsAnyAsync<DbException>(() => friendships.Accept(anna, ben));

            async Task<string> Make(string name)
            {
                var id = (await accounts.Login($"device of {name}", true, IPAddress.Loopback, () => true)).Id;
                await accounts.Rename(id, name.ToUpperInvariant(), name);
                return id;
            }
        }
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public async Task Only_so_many_requests_a_minute()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        for (var i = 0; i < 10; i++)
        {
            await anna.Client.AddFriends([], [ben.Name]);
            await anna.Client.DeleteFriends(ben.Id);
        }
        Assert.Equal(429, await Answer.Of(anna.Client.AddFriends([], [ben.Name])));
        Assert.Equal(429, await Answer.Of(Follow(anna, ben)));
        Assert.Equal(["notice -2", "notice -4"], await ben.HearAll());
    }

    /// <summary>A player may send a friend request and take it back before it is answered, again and again. The other player is notified only once, and can
    /// refuse all further ones.</summary>
    [Fact]
    public async Task A_request_that_was_taken_back_can_be_refused_and_is_news_only_once()
    {
        await using var anna = await hosts.Enter();
        await using var pest = await hosts.Enter();
        await using var fan = await hosts.Enter();
        for (var i = 0; i < 5; i++)
        {
            await pest.Client.AddFriends([], [anna.Name]);
            Assert.Equal([pest.Name], await List(anna, 2));
            await pest.Client.DeleteFriends(anna.Id);
            hosts.Clock.Advance(TimeSpan.FromSeconds(6));
        }
        Assert.Equal(1, (await anna.HearAll()).Count(news => news == "notice -2"));

        await anna.Client.DeleteFriends(pest.Id);
        Assert.Equal(409, await Answer.Of(pest.Client.AddFriends([], [anna.Name])));
        await fan.Client.AddFriends([], [anna.Name]);
        Assert.Contains("notice -2", await anna.HearAll());
    }

    [Fact]
    public async Task Whoever_comes_and_goes_by_a_link_is_news_once_and_can_be_refused()
    {
        await using var anna = await hosts.Enter();
        await using var pest = await hosts.Enter();
        for (var i = 0; i < 5; i++)
        {
            await Follow(pest, anna);
            Assert.Equal([$"{pest.Name} online"], await List(anna, 0));
            await pest.Client.DeleteFriends(anna.Id);
            hosts.Clock.Advance(TimeSpan.FromSeconds(7));
        }
        Assert.Equal(1, (await anna.HearAll()).Count(news => news == "notice -3"));
        await anna.Client.DeleteFriends(pest.Id);
        Assert.Equal(409, await Answer.Of(Follow(pest, anna)));
    }

    /// <summary>Many strangers send a player friend requests or follow her link, again and again. She is notified of only the first ten, since each notice
    /// could show a banner.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]    // they have got hold of her link
    public async Task Many_strangers_together_are_no_louder_than_one_and_friends_get_through(bool isByLink)
    {
        await using var anna = await hosts.Enter();
        await using var friend = await hosts.Enter();
        await anna.Befriend(friend);
        var strangers = await Task.WhenAll(Enumerable.Range(0, 12).Select(_ => hosts.Enter()));
        for (var i = 0; i < 10; i++)
        {
            foreach (var stranger in strangers)
            {
                if (i > 0) await stranger.Client.DeleteFriends(anna.Id);
                await (isByLink ? Follow(stranger, anna) : stranger.Client.AddFriends([], [anna.Name]));
            }
        }
        await friend.Invite(anna);
        var heard = await anna.HearAll();
        Assert.Equal(10, heard.Count(static news => news is "notice -2" or "notice -3"));
        Assert.StartsWith("notice 11 ", heard[^1]);

        // After the first ten notices, Anna is only notified that her lists have changed.
        hosts.Clock.Advance(TimeSpan.FromSeconds(6));
        Assert.Equal("notice -4", await anna.Hear());
        string[] listed = [.. await List(anna, 0), .. await List(anna, 2)];
        Assert.Equal(12, listed.Except([$"{friend.Name} online"]).Count());
        foreach (var stranger in strangers) await stranger.DisposeAsync();
    }

    [Fact]
    public async Task An_invitation_makes_friends_unless_one_wanted_to_be_rid_of_the_other()
    {
        await using var anna = await hosts.Enter();
        await using var ben = await hosts.Enter();
        Assert.Equal(403, await Answer.Of(anna.Client.Call(Procedure.RpcForceFriendship, $$"""{"inviterID":"{{ben.Id}}","invitedID":"{{anna.Id}}","code":""}""")));

        // Without Anna's invite code, Ben only sends her a friend request: every player can read her id, and Ben's own code doesn't count.
        await Follow(ben, anna, "");
        await Follow(ben, anna, (await ben.Client.ReadAccount()).InviteCode);
        Assert.Equal(["notice -2"], await anna.HearAll());
        Assert.Empty(await List(anna, 0));

        await Follow(ben, anna);
        Assert.Equal("notice -3", await anna.Hear());
        Assert.Equal("notice -3", await ben.Hear());

        await anna.Client.DeleteFriends([ben.Id]);
        await Follow(ben, anna);
        await Follow(ben, anna);    // asking twice doesn't help either
        Assert.Empty(await List(anna, 0));
        Assert.Equal([ben.Name], await List(anna, 2));
        await anna.Client.AddFriends([ben.Id], []);
        await ben.Client.DeleteFriends([anna.Id]);    // this time Ben ends it himself, so he may come back
        await ben.HearAll();
        await Follow(ben, anna);
        Assert.Equal(["notice -3"], await ben.HearAll());
        Assert.Equal([$"{ben.Name} online"], await List(anna, 0));
    }

    /// <summary>A friend may have passed on a player's invitation link to many others. Those who come too late only send a friend request.</summary>
    [Fact]
    public async Task A_link_that_many_follow_makes_five_friends_a_minute_fills_half_the_list_and_ends_with_a_friendship()
    {
        await using var anna = await hosts.Enter();
        var crowd = new Queue<TestPlayer>(await Task.WhenAll(Enumerable.Range(0, 20).Select(_ => hosts.Enter())));
        var link = (await anna.Client.ReadAccount()).InviteCode;
        for (var minute = 1; minute <= 3; minute++)
        {
            for (var i = 0; i < 6; i++) await Follow(crowd.Dequeue(), anna, link);
            Assert.Equal((5 * minute, minute), await Count());
            hosts.Clock.Advance(TimeSpan.FromMinutes(1));
        }
        await Follow(crowd.Dequeue(), anna, link);
        Assert.Equal((15, 4), await Count());

        await anna.Client.DeleteFriends((await anna.Client.ListFriends(0, 1))[0].User.Id);
        await Follow(crowd.Peek(), anna, link);
        Assert.Equal((14, 5), await Count());
        await Follow(crowd.Peek(), anna);    // by her new link
        Assert.Equal((15, 4), await Count());

        async Task<(int Friends, int Requests)> Count() => ((await List(anna, 0)).Length, (await List(anna, 2)).Length);
    }

    [Fact]
    public async Task Nobody_has_more_than_thirty_friends()
    {
        await using var popular = await hosts.Enter();
        var crowd = await Task.WhenAll(Enumerable.Range(0, 41).Select(_ => hosts.Enter()));
        foreach (var fan in crowd[..40])
        {
            await fan.Client.AddFriends([], [popular.Name]);
            hosts.Clock.Advance(TimeSpan.FromMilliseconds(1));
        }

        // A new request replaces the oldest one. Otherwise, forty players could keep all others from asking the popular player. The oldest request can't come
        // back in place of a newer one.
        Assert.Equal(0, await Answer.Of(crowd[40].Client.AddFriends([], [popular.Name])));
        Assert.Empty(await List(crowd[0], 1));
        Assert.Equal(409, await Answer.Of(crowd[0].Client.AddFriends([], [popular.Name])));
        Assert.Equal(crowd[1..].Select(fan => fan.Id), (await popular.Client.ListFriends(2, 40)).Select(request => request.User.Id));
        crowd = crowd[1..];
        foreach (var fan in crowd[..30])
        {
            await popular.Client.AddFriends([fan.Id], []);
            hosts.Clock.Advance(TimeSpan.FromMilliseconds(1));
        }

        Assert.Equal(409, await Answer.Of(popular.Client.AddFriends([crowd[30].Id], [])));
        hosts.Clock.Advance(TimeSpan.FromMinutes(1));
        await Follow(crowd[30], popular);    // a link doesn't help either: it only sends a request

        var first = await popular.Client.ListFriends(0, 20);
        var rest = await popular.Client.ListFriends(0, 20, first[^1].User.Id);
        Assert.Equal(crowd[..30].Select(fan => fan.Id), [.. first.Concat(rest).Select(friend => friend.User.Id)]);
        foreach (var fan in crowd) await fan.DisposeAsync();
    }

    /// <summary>One person can create as many accounts as his patience allows.</summary>
    [Fact]
    public async Task Somebody_with_many_accounts_is_heard_four_times_a_day_and_keeps_nobody_from_asking()
    {
        const string school = "203.0.113.7";
        var folder = Directory.CreateTempSubdirectory("draskel-").FullName;
        await using (var store = new Store(Path.Combine(folder, "players.db")))
        {
            var clock = new FakeTimeProvider(DateTimeOffset.UtcNow);
            var (accounts, friendships) = (new Accounts(store), new Friendships(store, clock));
            var (anna, honest, heard) = (await Make("198.51.100.1"), new List<string>(), 0);
            for (var i = 0; i < 100; i++)
            {
                var pest = await Make(school);
                if (await Ask(pest) == Friendships.FriendRequestOutcome.Asked) heard++;
                // Anna refuses some of these requests.
                if (i < 10) await friendships.End(anna, pest);
                if (i % 10 > 0) continue;
                honest.Add(await Make($"192.0.2.{i}"));
                Assert.Equal(Friendships.FriendRequestOutcome.Asked, await Ask(honest[^1]));
            }
            Assert.Equal(4, heard);

            // An honest player from the same network can't be told from the many accounts. Anna isn't notified of his request either, but finds it on her list.
            honest.Add(await Make(school));
            Assert.Equal(Friendships.FriendRequestOutcome.AskedQuietly, await Ask(honest[^1]));
            var open = await friendships.List(anna, state: 2, limit: 100, cursor: "");
            Assert.Equal((FriendLimits.MostRequests, honest.Count), (open.Count, open.Intersect(honest).Count()));

            async Task<string> Make(string from) => (await accounts.Login($"device {Ids.New()}", true, IPAddress.Parse(from), () => true)).Id;

            Task<Friendships.FriendRequestOutcome> Ask(string asker)
            {
                clock.Advance(TimeSpan.FromMilliseconds(1));
                return friendships.Ask(asker, anna);
            }
        }
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public async Task Friends_hear_who_is_online_and_strangers_nothing()
    {
        await using var anna = await hosts.Enter();
        await using var stranger = await hosts.Enter();
        var ben = await hosts.Enter();
        await ben.Befriend(anna);
        await stranger.Socket.Follow(anna.Id, ben.Id);
        Assert.Equal([ben.Id], (await anna.Socket.Follow(ben.Id, stranger.Id)).Select(user => user.UserId));

        await ben.Socket.SetStatus("4");
        Assert.Equal($"{ben.Name} is here 4", await anna.Hear());
        await ben.DisposeAsync();
        Assert.Equal($"{ben.Name} leaves", await anna.Hear());
        await using var again = await hosts.Enter(of: ben);
        Assert.Equal($"{ben.Name} is here", await anna.Hear());    // she had asked only once whether Ben is online

        await again.Socket.SetStatus("1");
        await again.Client.ChangeNames(again.Name, again.Name.ToLowerInvariant());
        Assert.Equal([$"{ben.Name} is here 1", $"{ben.Name} is here 1"], await anna.HearAll());    // she reads Ben's new name now

        // For Ben, Anna goes offline, and she gets no more news of him.
        await again.Socket.Follow(anna.Id);
        await anna.Client.DeleteFriends(again.Id);
        Assert.Equal($"{anna.Name} leaves", await again.Hear());
        await again.Socket.SetStatus("4");
        Assert.Empty(await anna.HearAll());
        Assert.Empty(await again.HearAll());
        Assert.Empty(await stranger.HearAll());
    }
}
