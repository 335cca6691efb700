using System.Net;
using Microsoft.Extensions.Logging.Abstractions;
using Microsoft.Extensions.Time.Testing;
using Npgsql;

namespace Draskel.Backend.Tests;

/// <summary>A database server that doesn't answer for a while, and the players' file.</summary>
public class DatabaseTests(TwoHosts hosts)
{
    /// <summary>Once, a player who waited for a database that didn't answer could send nothing to his squad. After half a minute he lost his connection, and no
    /// longer led the squad.</summary>
    [Fact]
    public async Task Only_who_asks_first_waits_for_a_database_that_hangs()
    {
        var (clock, hanging, asked) = (new FakeTimeProvider(), new TaskCompletionSource<int>(), new List<CancellationToken>());
        var database = new DatabaseCircuitBreaker(() => hanging.Task, clock);
        var first = Ask();
        clock.Advance(TimeSpan.FromSeconds(2));
        Assert.False(first.IsCompleted);
        clock.Advance(TimeSpan.FromSeconds(1));
        await Assert.ThrowsAsync<NpgsqlException>(() => first);
        await Assert.ThrowsAsync<NpgsqlException>(Ask);

        // The request that was given up is cancelled. Otherwise, a change would still happen after the player was notified that it has failed.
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
    public async Task A_database_that_has_much_to_do_is_not_silent()
    {
        var (clock, works) = (new FakeTimeProvider(), new List<TaskCompletionSource<int>>());
        var database = new DatabaseCircuitBreaker(() => Task.CompletedTask, clock, places: 1);
        var answers = Enumerable.Range(0, 4).Select(_ => database.Ask(_ =>
        {
            works.Add(new());
            return works[^1].Task;
        })).ToArray();
        for (var i = 0; i < answers.Length; i++)
        {
            await TwoHosts.Until(() => Task.FromResult(works.Count > i));
            Assert.Equal(i + 1, works.Count);
            clock.Advance(TimeSpan.FromSeconds(2));
            works[i].SetResult(i);
            Assert.Equal(i, await answers[i]);
        }
    }

    /// <summary>Changes of the same player wait for each other before they take a database connection. Otherwise, a crowd around one player would keep all
    /// others from the database.</summary>
    [Fact]
    public async Task Only_one_at_a_time_changes_the_same_player_and_nobody_else_waits()
    {
        var (turns, begun) = (new KeyedLock(), new List<TaskCompletionSource<int>>());
        var changes = new[] { "pest anna", "anna ben", "ben anna" }.Select(players => turns.Await(players.Split(' '), Change)).ToArray();
        Assert.Equal(7, await turns.Await(["clara", "dora"], () => Task.FromResult(7)));
        for (var i = 0; i < changes.Length; i++)
        {
            await TwoHosts.Until(() => Task.FromResult(begun.Count > i));
            Assert.Equal(i + 1, begun.Count);
            if (i == 0) begun[i].SetException(new InvalidOperationException());    // the next one's turn comes all the same
            else begun[i].SetResult(i);
        }
        await Assert.ThrowsAsync<InvalidOperationException>(() => changes[0]);
        Assert.Equal((1, 2), (await changes[1], await changes[2]));

        Task<int> Change()
        {
            begun.Add(new());
            return begun[^1].Task;
        }
    }

    /// <summary>People who run a host copy the file while their server runs, without the journal beside it.</summary>
    [Fact]
    public async Task The_players_file_is_whole_by_itself_as_soon_as_nothing_changes()
    {
        var file = Path.Combine(Directory.CreateTempSubdirectory("draskel-").FullName, "players.db");
        await using (var store = new Store(file))
        {
            await new Accounts(store).Login("device of Anna", create: true, IPAddress.Loopback, () => true);
            await TwoHosts.Until(() => Task.FromResult(new FileInfo($"{file}-wal").Length == 0));
            File.Copy(file, $"{file}.copy");
        }
        await using (var copy = new Store($"{file}.copy"))
        {
            await new Accounts(copy).Login("device of Anna", create: false, IPAddress.Loopback, () => true);
        }
        Directory.Delete(Path.GetDirectoryName(file)!, recursive: true);
    }

    /// <summary>People who run a host go back to the older version if an update has a fault.</summary>
    [Fact]
    public async Task An_older_version_can_use_the_players_file_after_a_newer_one_has_added_columns()
    {
        await using var store = new Store(Store.InMemory);
        foreach (var table in await store.Read("SELECT name FROM sqlite_master WHERE type = 'table'", row => row.GetString(0)))
            await store.Write($"ALTER TABLE {table} ADD COLUMN newer text NOT NULL DEFAULT ''");
        var (accounts, scores) = (new Accounts(store), new Scores(store));
        var squads = new LastSquads(store, TimeProvider.System, NullLogger<LastSquads>.Instance);

        var anna = await accounts.Login("device of Anna", create: true, IPAddress.Parse("192.0.2.1"), () => true);
        Assert.NotEmpty(await accounts.ReadInviteCode(anna.Id));
        await scores.Add(Scores.Rating, anna.Id, 10, "first raid");
        Assert.Equal(10, await scores.Read(Scores.Rating, anna.Id));
        await squads.Keep("squad", anna.Id, since: 1);
        Assert.Single(await squads.Read("squad"));
        Assert.NotEmpty(await new ServerKey(store).ReadName());
    }

    [Fact]
    public async Task Who_comes_to_his_raid_meanwhile_gets_in_as_soon_as_it_answers()
    {
        await using var anna = await hosts.Enter();
        await Answer.Of(anna.FindRelay("nowhere", ""));
        await hosts.Store.Write("ALTER TABLE account RENAME TO away");
        var entering = hosts.LoginHandler.MayEnter(anna.Id, anna.Game, "private_room");
        await hosts.Store.Write("ALTER TABLE away RENAME TO account");
        Assert.Equal(anna.Name, (await entering)?.Name, ignoreCase: true);
    }
}
