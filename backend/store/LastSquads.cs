using System.Data.Common;

namespace Draskel.Backend;

/// In which squad each player was last, and since when. Squads live in a host's memory, and whoever came first after its end would lead them.
public sealed class LastSquads(Store store)
{
    public Task<List<(string UserId, long Since)>> Read(string squad) =>
        store.Read("SELECT player, since FROM squad WHERE id = @id", row => (row.GetString(0), row.GetInt64(1)), ("id", squad));

    public Task Keep(string squad, string player, long since) => Try("""
        INSERT INTO squad VALUES (@player, @id, @since) ON CONFLICT (player) DO UPDATE SET id = excluded.id, since = excluded.since
        """, ("player", player), ("id", squad), ("since", since));

    /// He may be in another one already.
    public Task Forget(string squad, string player) => Try("DELETE FROM squad WHERE player = @player AND id = @id", ("player", player), ("id", squad));

    /// On a full disk, squads are only forgotten sooner.
    private async Task Try(string sql, params (string, object)[] values)
    {
        try { await store.Write(sql, values); }
        catch (DbException) { }
    }
}
