using System.Data.Common;
using Microsoft.Extensions.Logging;

namespace Draskel.Backend;

/// <summary>Stores in which squad each player was last, and since when. Squads live in a host's memory: without this, a player who was sent away could be the
/// first to come back after the host's end, and lead the squad.</summary>
public sealed class LastSquads(Store store, TimeProvider clock, ILogger<LastSquads> log)
{
    private static readonly TimeSpan Pause = TimeSpan.FromSeconds(10);

    /// <summary>Players who have left a squad and couldn't be deleted from it: the disk may be full. After a restart, such a player
    /// could lead the squad that has sent him away.</summary>
    private readonly HashSet<(string Squad, string Player)> _gone = [];
    private bool _isTrying;

    public Task<List<(string UserId, long Since)>> Read(string squad) =>
        store.Read("SELECT player, since FROM squad WHERE id = @id", row => (row.GetString(0), row.GetInt64(1)), ("id", squad));

    public async Task Keep(string squad, string player, long since)
    {
        lock (_gone) _gone.Remove((squad, player));
        try
        {
            await store.Write("""
                INSERT INTO squad (player, id, since) VALUES (@player, @id, @since)
                ON CONFLICT (player) DO UPDATE SET id = excluded.id, since = excluded.since
                """, ("player", player), ("id", squad), ("since", since));
        }
        catch (DbException) { }    // this squad is only forgotten sooner
    }

    public async Task Forget(string squad, string player)
    {
        try
        {
            await Delete(squad, player);
        }
        catch (DbException error)
        {
            lock (_gone)
            {
                _gone.Add((squad, player));
                if (_isTrying) return;
                _isTrying = true;
            }
            log.LogWarning(
                "The database takes no changes ({Problem}). The server tries again until it does. If it ends before, whoever was sent away from a squad may come back as its leader.",
                error.Message);
            _ = Task.Run(TryAgain);
        }
    }

    /// <summary>Deletes the player's entry only if it still names this squad: he may be in another one already.</summary>
    private Task Delete(string squad, string player) => store.Write("DELETE FROM squad WHERE player = @player AND id = @id", ("player", player), ("id", squad));

    private async Task TryAgain()
    {
        while (true)
        {
            await Task.Delay(Pause, clock);
            (string Squad, string Player)[] gone;
            lock (_gone) gone = [.. _gone];
            try
            {
                foreach (var (squad, player) in gone)
                {
                    await Delete(squad, player);
                    lock (_gone) _gone.Remove((squad, player));
                }
            }
            catch (DbException) { }

            lock (_gone)
            {
                _isTrying = _gone.Count > 0;
                if (!_isTrying) return;
            }
        }
    }
}
