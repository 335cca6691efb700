using Microsoft.Extensions.Time.Testing;
using Npgsql;

namespace Draskel.Backend.Tests;

/// A database server that is away for a while.
public class DatabaseTests(TwoHosts hosts)
{
    /// Who waited for it was dumb to his squad, lost his line after half a minute, and with it his lead.
    [Fact]
    public async Task Only_who_asks_first_waits_for_a_database_that_hangs()
    {
        var (clock, hanging, asked) = (new FakeTimeProvider(), new TaskCompletionSource<int>(), new List<CancellationToken>());
        var database = new DatabaseWatch(() => hanging.Task, clock);
        var first = Ask();
        clock.Advance(TimeSpan.FromSeconds(2));
        Assert.False(first.IsCompleted);
        clock.Advance(TimeSpan.FromSeconds(1));
        await Assert.ThrowsAsync<NpgsqlException>(() => first);
        await Assert.ThrowsAsync<NpgsqlException>(Ask);

        // Or what the player was told has failed would happen later.
        Assert.True(Assert.Single(asked).IsCancellationRequested);

        hanging.SetResult(7);
        await TwoHosts.Until(async () =>
        {
            clock.Advance(TimeSpan.FromSeconds(1));
            try { return await Ask() == 7; }
            catch (NpgsqlException) { return false; }
        });

        Task<int> Ask() => database.Ask(givenUp =>
        {
            asked.Add(givenUp);
            return hanging.Task;
        });
    }

    [Fact]
    public async Task Who_comes_to_his_raid_meanwhile_gets_in_as_soon_as_it_answers()
    {
        await using var anna = await hosts.Enter();
        await Answer.Of(anna.FindRelay("nowhere", ""));
        await hosts.Store.Write("ALTER TABLE account RENAME TO away");
        var entering = hosts.Doorman.MayEnter(anna.Id, anna.Game, "private_room");
        await hosts.Store.Write("ALTER TABLE away RENAME TO account");
        Assert.Equal(anna.Name, (await entering)?.Name, ignoreCase: true);
    }
}
