using System.Data.Common;
using System.Text.Json;

namespace Draskel.Backend;

/// <summary>The hosts of a cluster, in the same database as the players. One row lists them all, so each change to the list is one compare-and-set. Their signs
/// of life have rows of their own.
/// <para>Times are stored in the database's time, and converted to this host's when they are read. Otherwise, a host whose clock is wrong would look dead to the others, and could
/// only start once its clock is right again.</para></summary>
public sealed class ClusterMembership(Store store, TimeProvider clock, FaultLog faults) : IMembershipTable
{
    private sealed record Row(string Address, SiloStatus Status, string Name, string Machine, DateTime Start, Vote[] Votes);
    private sealed record Vote(string By, DateTime At);

    public Task InitializeMembershipTable(bool tryInitTableVersion) =>
        store.Write("INSERT INTO cluster (id, version, hosts) VALUES (1, 0, '[]') ON CONFLICT DO NOTHING");

    public async Task<MembershipTableData> ReadAll()
    {
        var (version, rows) = await Read();
        var heartbeats = await store.Read("SELECT host, at FROM heartbeat", row => (Host: row.GetString(0), At: row.GetInt64(1)));
        var alive = heartbeats.ToDictionary(row => row.Host, row => row.At);
        var lead = await ReadLead();
        var entries = rows.Select(row => Entry(row, alive.GetValueOrDefault(row.Address, row.Start.Ticks), lead));
        return new([.. entries.Select(entry => Tuple.Create(entry, version.VersionEtag))], version);
    }

    public async Task<MembershipTableData> ReadRow(SiloAddress key)
    {
        var all = await ReadAll();
        return new([.. all.Members.Where(member => member.Item1.SiloAddress.Equals(key))], all.Version);
    }

    public Task<bool> InsertRow(MembershipEntry entry, TableVersion tableVersion) => Change(entry, tableVersion, known: false);

    public Task<bool> UpdateRow(MembershipEntry entry, string etag, TableVersion tableVersion) => Change(entry, tableVersion, known: true);

    public async Task UpdateIAmAlive(MembershipEntry entry)
    {
        try
        {
            await store.Write("INSERT INTO heartbeat (host, at) VALUES (@host, @at) ON CONFLICT (host) DO UPDATE SET at = @at",
                ("host", entry.SiloAddress.ToParsableString()), ("at", (entry.IAmAliveTime - await ReadLead()).Ticks));
            faults.TellDatabaseAnswers();
        }
        catch (DbException error)
        {
            faults.Tell("A sign of life", error);
            throw;
        }
    }

    public async Task CleanupDefunctSiloEntries(DateTimeOffset beforeDate)
    {
        var all = await ReadAll();
        // Removes all old hosts that aren't active, and not only those that were declared dead: a host that dies while it starts is never declared dead.
        var old = all.Members.Select(member => member.Item1)
            .Where(entry => entry.Status != SiloStatus.Active && entry.IAmAliveTime < beforeDate.UtcDateTime && entry.StartTime < beforeDate.UtcDateTime)
            .Select(entry => entry.SiloAddress.ToParsableString()).ToHashSet();
        if (old.Count == 0) return;
        var (version, rows) = await Read();
        rows.RemoveAll(row => old.Contains(row.Address));
        if (await Save(rows, version.Next()))
            foreach (var host in old) await store.Write("DELETE FROM heartbeat WHERE host = @host", ("host", host));
    }

    public Task DeleteMembershipTableEntries(string clusterId) => store.Write("DELETE FROM cluster");

    private async Task<bool> Change(MembershipEntry entry, TableVersion next, bool known)
    {
        var (version, rows) = await Read();
        var address = entry.SiloAddress.ToParsableString();
        if (version.VersionEtag != next.VersionEtag) return false;
        var wasKnown = rows.RemoveAll(row => row.Address == address) > 0;
        if (wasKnown != known) return false;
        var lead = await ReadLead();
        rows.Add(new(address, entry.Status, entry.SiloName, entry.HostName, entry.StartTime - lead,
            [.. (entry.SuspectTimes ?? []).Select(vote => new Vote(vote.Item1.ToParsableString(), vote.Item2 - lead))]));
        if (!await Save(rows, next)) return false;
        await UpdateIAmAlive(entry);
        return true;
    }

    private async Task<bool> Save(List<Row> rows, TableVersion next) =>
        await store.Write("UPDATE cluster SET version = @next, hosts = @hosts WHERE version = @last",
            ("next", next.Version), ("hosts", JsonSerializer.Serialize(rows)), ("last", int.Parse(next.VersionEtag))) == 1;

    private async Task<(TableVersion, List<Row>)> Read()
    {
        var found = await store.Read("SELECT version, hosts FROM cluster", row => (row.GetInt32(0), row.GetString(1)));
        var (version, hosts) = found is [var only] ? only : (0, "[]");
        return (new(version, version.ToString()), JsonSerializer.Deserialize<List<Row>>(hosts)!);
    }

    /// <summary>How far this host's clock is ahead of the database's.</summary>
    private async Task<TimeSpan> ReadLead()
    {
        var now = (await store.Read("SELECT CURRENT_TIMESTAMP", row => row.GetDateTime(0))).Single();
        return clock.GetUtcNow().UtcDateTime - now;
    }

    private static MembershipEntry Entry(Row row, long alive, TimeSpan lead) => new()
    {
        SiloAddress = SiloAddress.FromParsableString(row.Address), Status = row.Status, SiloName = row.Name, HostName = row.Machine, RoleName = "",
        StartTime = row.Start + lead, IAmAliveTime = new DateTime(alive, DateTimeKind.Utc) + lead,
        SuspectTimes = [.. row.Votes.Select(vote => Tuple.Create(SiloAddress.FromParsableString(vote.By), vote.At + lead))],
    };
}
