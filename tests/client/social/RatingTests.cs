/*
 * Tests how raid results become a rating that the server and the player's game agree on. Changes
 * go through AddOrRemoveELO. Backend.Failures and Backend.Silence refuse or delay the server's
 * answers, and a reconnect or a new Enter with the owed changes lets the game settle what is still
 * open. The tests then compare the rating with the sum that counts each raid once.
 */
using System.Text.Json;
using Draskel.Online;

namespace Draskel.Client.Tests;

public sealed class RatingTests : SocialTest
{
    /// <summary>
    /// The rating starts at 0, so the one change is also the result: 99 is still Bronze, and 100 is
    /// Silver. The highest rank names itself as the next one.
    /// </summary>
    [Theory]
    [InlineData(99, "Bronze", "Silver")]
    [InlineData(100, "Silver", "Gold")]
    [InlineData(5000, "Diamond", "Diamond")]
    public void A_rating_has_a_rank_and_one_to_reach(int rating, string rank, string next)
    {
        Await(Ann.Rating.AddOrRemoveELO(rating));
        Assert.Equal((rank, next), (Ann.Rating.CurrentEloTier!.Tier, Ann.Rating.NextEloTier!.Tier));
    }

    [Fact]
    public void Only_what_the_server_has_taken_changes_the_rating()
    {
        var heard = new List<(int, int)>();
        Ann.Notices.OnELOChanged.Subscribe(this, (before, after) => heard.Add((before, after)));
        Await(Ann.Rating.AddOrRemoveELO(20));
        // A 403 drops the change for good. The next -30 therefore starts from 20 and ends at 0,
        // since the rating doesn't go below zero. Had the refused 20 been kept, 10 would be left.
        Backend.Failures["Call"] = new BackendException(403, "Not now.");
        Assert.False(Await(Ann.Rating.AddOrRemoveELO(20)));
        Backend.Failures.Clear();
        Await(Ann.Rating.AddOrRemoveELO(-30));
        Assert.Equal([(0, 20), (20, 0)], heard);
        Assert.Equal(["Not now."], Faults());
    }

    /// <summary>The server refuses changes that come too fast, as after an evening without a connection. They are sent again later.</summary>
    [Fact]
    public void Wins_that_come_too_fast_for_the_server_count_later()
    {
        // Unlike a 403, a 429 keeps the change: the first 20 goes out along with the second, which
        // makes 40.
        Backend.Failures["Call"] = new BackendException(429, "Too fast!");
        Do(() => Ann.Rating.AddOrRemoveELO(20));
        Backend.Failures.Clear();
        Do(() => Ann.Rating.AddOrRemoveELO(20));
        Assert.Equal((40, 1), (Ann.Rating.Elo, Faults().Length));
    }

    [Fact]
    public void A_raid_that_ends_while_the_last_one_is_asked_after_counts_too()
    {
        Backend.Failures["Call"] = new BackendUnreachableException("Nobody answers.");
        Do(() => Ann.Rating.AddOrRemoveELO(20));
        Assert.Single(Faults());

        Backend.Failures.Clear();
        var silence = new TaskCompletionSource();
        // The silence holds back the answers after the reconnect, so the loss of 5 arrives while
        // the owed 20 is still unsettled. Both must count: 20 - 5 = 15.
        Backend.Silence = silence.Task;
        ((FakeClient)Ann.Client).Reconnect();
        Frame();
        Do(() => Ann.Rating.AddOrRemoveELO(-5));
        silence.SetResult();
        Frame(8);
        Assert.Equal(15, Ann.Rating.Elo);
    }

    /// <summary>A player whose game crashes as his raid ends may come back to it, and see it end again.</summary>
    [Fact]
    public void A_raid_changes_the_rating_once_also_after_a_new_start()
    {
        Do(() => Ann.Rating.AddOrRemoveELO(20, "their room 1"));
        // The new session gets what the old one had stored. From this it knows that "their room 1"
        // has counted already, while "their room 2" still adds 20.
        var again = Enter("Ann_", owed: GameOf(Ann).Owed);
        Do(() => again.Rating.AddOrRemoveELO(20, "their room 1"));
        Assert.Equal(20, again.Rating.Elo);
        Do(() => again.Rating.AddOrRemoveELO(20, "their room 2"));
        Assert.Equal(40, again.Rating.Elo);
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]    // Only the answer was lost.
    [InlineData(false, true)]
    [InlineData(false, true, 7)]
    [InlineData(true, true, 7)]
    public void What_raids_have_changed_counts_once_although_the_server_was_away(bool isHeard, bool hasCrashed, int atOtherComputer = 0)
    {
        var connection = (FakeClient)Ann.Client;
        Do(() => Ann.Rating.AddOrRemoveELO(50));
        Backend.Failures["Call"] = new BackendUnreachableException("Nobody answers.");
        Do(() => Ann.Rating.AddOrRemoveELO(20));
        Do(() => Ann.Rating.AddOrRemoveELO(-10));
        Assert.Equal(2, Faults().Length);

        Backend.Failures.Clear();
        var owed = GameOf(Ann).Owed!;
        // The server takes the first owed change under its id here, as if only its answer had been
        // lost. When the game sends it again with the same id, it must not add another 20.
        if (isHeard) Await(connection.Call(Procedure.AddScoreToLeaderboard, $$"""{"score":20,"change":"{{owed.Id}}"}"""));
        if (atOtherComputer > 0) Await(Enter("Ann_").Rating.AddOrRemoveELO(atOtherComputer));
        var again = Ann;
        if (hasCrashed) again = Enter("Ann_", owed: owed);
        else connection.Reconnect();
        Frame(8);
        // 50 + 20 - 10 = 60, and 67 with the 7 points won at the other computer.
        var right = 60 + atOtherComputer;
        Assert.Equal((right, right), (again.Rating.Elo, (int)((FakeClient)again.Client).Score));
        // One more point shows that nothing is still owed: a leftover change would be added along
        // with it.
        Do(() => again.Rating.AddOrRemoveELO(1));
        Assert.Equal(right + 1, again.Rating.Elo);
    }

    /// <summary>An older version's changes have no id, only the rating at the time when they were sent.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]    // Only the answer was lost.
    public void What_an_older_game_has_sent_counts_once(bool isHeard)
    {
        Do(() => Ann.Rating.AddOrRemoveELO(50));
        // Without an id, the score has to tell what was heard. At 70, which is 50 + 20, only the
        // -10 is missing; at 50, both changes are. Either way, 60 is right.
        if (isHeard) ((FakeClient)Ann.Client).Score += 20;
        // The new session can't read the score at first, so it can settle the old changes only
        // after the reconnect.
        Backend.Failures["ReadRank"] = new BackendUnreachableException("Nobody answers.");
        var again = Enter("Ann_", owed: JsonSerializer.Deserialize<UnconfirmedRating>($$"""{"UserId":"{{Ann.Id}}","Before":50,"Changes":[20,-10],"Raid":""}"""));
        Faults();
        Backend.Failures.Clear();
        ((FakeClient)again.Client).Reconnect();
        Frame(8);
        Assert.Equal((60, 0), (again.Rating.Elo, GameOf(again).Owed!.Changes.Length));
    }
}
