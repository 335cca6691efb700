using System.Data.Common;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using Draskel.Lockstep;

namespace Draskel.Backend;

/// <summary>The players' accounts, with their names.</summary>
public sealed class Accounts(Store store)
{
    private const string SelectUser = "SELECT id, username, display FROM account";

    /// <summary>Finds a player's account, or creates it. <c>playerId</c> is his only password, so just its hash is kept. <c>mayCome</c>:
    /// whether one more new player is let in now.</summary>
    public async Task<User> Login(string playerId, bool create, IPAddress from, Func<bool> mayCome)
    {
        var device = PlayerId.HashOf(playerId);
        var isNew = false;
        for (var tries = 0; tries < 5; tries++)
        {
            if (await store.Read($"{SelectUser} WHERE device = @device", ReadUser, ("device", device)) is [var user]) return user;
            if (!create) throw new Refused(404, "This account doesn't exist.");
            if (!isNew && !mayCome()) throw new Refused(429, "Many new players come from your network. You get in soon…");
            isNew = true;
            // Nothing is added if the name is taken, or if the same player logs in twice at once. Then the next round finds his account, or tries another name.
            await store.Change(sql => Add(sql, Ids.New(), device, from));
        }

        throw new Refused(409, "Please try again.");
    }

    /// <summary>Moves the account that a player had here under his former id to his new one. The former id no longer opens it. <c>names</c>: all names of this
    /// server, since <c>former</c> was written for one of them.</summary>
    internal async Task TakeOver(FormerId former, string playerId, string[] names)
    {
        var alike = await store.Read("SELECT device FROM account WHERE device >= @first AND device < @last", row => row.GetString(0),
            ("first", former.Beginning), ("last", former.Beginning + "G"));    // "G" comes after all hexadecimal digits
        if (alike.Find(device => Array.Exists(names, name => former.Opens(device, name, playerId))) is not { } old) return;
        await store.Write("UPDATE account SET device = @new WHERE device = @old AND NOT EXISTS (SELECT 1 FROM account WHERE device = @new)",
            ("old", old), ("new", PlayerId.HashOf(playerId)));
    }

    private async Task<bool> Add(Sql sql, string id, string device, IPAddress from)
    {
        var name = "PLAYER" + RandomNumberGenerator.GetString("ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789", 6);
        const string insert = "INSERT INTO account (id, device, username, display) VALUES (@id, @device, @name, '') ON CONFLICT DO NOTHING";
        if (await sql.Write(insert, ("id", id), ("device", device), ("name", name)) == 0) return false;
        // Stores no network for players who come through a proxy on this machine: they would all seem to come from the same one.
        if (!IPAddress.IsLoopback(from)) await sql.Write("INSERT INTO home (player, network) VALUES (@id, @network)", ("id", id), ("network", NumberOf(from)));
        return true;
    }

    /// <summary>A short hash of the player's network: long enough to recognise a crowd from one network, too short to find out where a player lives.</summary>
    private static string NumberOf(IPAddress from) => Convert.ToHexString(SHA256.HashData(Subnet.Of(from).GetAddressBytes()))[..4];

    /// <summary>Returns the users in the order of <c>ids</c>, each once.</summary>
    public async Task<User[]> Read(IReadOnlyCollection<string> ids)
    {
        var known = ids.Where(Ids.IsOne).Distinct().ToArray();
        if (known.Length == 0) return [];
        var names = string.Join(", ", known.Select((_, i) => $"@p{i}"));
        var users = await store.Read($"{SelectUser} WHERE id IN ({names})", ReadUser, [.. known.Select((id, i) => ($"p{i}", (object)id))]);
        return [.. users.OrderBy(user => Array.IndexOf(known, user.Id))];
    }

    /// <summary>The code in the player's invitation link. It is created when it is first asked for.</summary>
    public async Task<string> ReadInviteCode(string id)
    {
        while (true)
        {
            if (await store.Read("SELECT code FROM invite WHERE owner = @id", row => row.GetString(0), ("id", id)) is [var code]) return code;
            await store.Write("INSERT INTO invite (owner, code) VALUES (@id, @code) ON CONFLICT DO NOTHING", ("id", id), ("code", Ids.New()));
        }
    }

    public async Task<string> Find(string username)
    {
        var name = PlayerName.IsReadable(username) ? username : "";
        var found = await store.Read("SELECT id FROM account WHERE username = @name", row => row.GetString(0), ("name", name));
        return found is [var id] ? id : throw Refused.UnknownPlayer;
    }

    public async Task Rename(string id, string username, string displayName)
    {
        if (!PlayerName.IsAllowed(displayName) || username != displayName.ToUpperInvariant())
            throw new Refused(400, "Username must be between 4 and 20 characters\nand only contain letters, numbers, underscores and spaces");
        const string alike = $"SELECT id, username FROM account WHERE {Store.Shape} = @shape";
        var shape = ShapeOf(username);

        // Checked without a lock at first: a request for a taken name needs none.
        Check(await store.Read(alike, ReadNamed, ("shape", shape)));
        try
        {
            await store.Change(async sql =>
            {
                // Locks all names that look like this one. Otherwise, two players could choose names that look alike at the same moment, and both would get
                // them.
                await sql.LockWord(shape);
                Check(await sql.Read(alike, ReadNamed, ("shape", shape)));
                return await sql.Write("UPDATE account SET username = @name, display = @display WHERE id = @id",
                    ("name", username), ("display", displayName), ("id", id));
            }, shape);
        }
        catch (DbException error) when (Store.IsTaken(error))
        {
            throw Taken;
        }

        void Check(List<(string Id, string Name)> like)
        {
            // Older accounts may have names that look alike. Their players can keep these names.
            if (like.Exists(other => other.Id != id) && !like.Contains((id, username))) throw Taken;
        }
    }

    private static Refused Taken => new(409, "This name is already taken.");

    /// <summary>A username as others see it at a glance. The same as <c>Store.Shape</c>, which works it out in the database.</summary>
    private static string ShapeOf(string username) => username.Replace('I', '1').Replace('L', '1').Replace('O', '0');

    private static (string Id, string Name) ReadNamed(DbDataReader row) => (row.GetString(0), row.GetString(1));

    private static User ReadUser(DbDataReader row) => new(row.GetString(0), row.GetString(1), row.GetString(2), false);
}
