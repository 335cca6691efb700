using System.Data.Common;
using Microsoft.Data.Sqlite;
using Npgsql;

namespace Draskel.Backend;

/// <summary>Stores what must outlive the server, such as accounts, friendships and scores. The same statements run on a file and on a database
/// server.</summary>
public sealed class Store : IAsyncDisposable
{
    /// <summary>A username as others see it at a glance: I, l and 1 look alike, and so do O and 0.</summary>
    public const string Shape = "replace(replace(replace(username, 'I', '1'), 'L', '1'), 'O', '0')";

    /// <summary>Creates what is missing. Tables that exist stay as they are, so a new column also needs an <c>ALTER TABLE</c> for the databases of running
    /// servers. It needs a default value, too: the older version doesn't fill it in, and hosts go back to that one when an update has a fault.</summary>
    private const string Schema = $"""
        CREATE TABLE IF NOT EXISTS account (id text PRIMARY KEY, device text NOT NULL UNIQUE, username text NOT NULL UNIQUE, display text NOT NULL);
        CREATE INDEX IF NOT EXISTS account_shape ON account ({Shape});
        CREATE TABLE IF NOT EXISTS friend (owner text NOT NULL, other text NOT NULL, state integer NOT NULL, refused integer NOT NULL, since bigint NOT NULL,
            PRIMARY KEY (owner, other));
        CREATE TABLE IF NOT EXISTS home (player text PRIMARY KEY, network text NOT NULL);
        CREATE TABLE IF NOT EXISTS invite (owner text PRIMARY KEY, code text NOT NULL);
        CREATE TABLE IF NOT EXISTS score (board text NOT NULL, owner text NOT NULL, value bigint NOT NULL, PRIMARY KEY (board, owner));
        CREATE TABLE IF NOT EXISTS counted (owner text PRIMARY KEY, changes text NOT NULL);
        CREATE TABLE IF NOT EXISTS squad (player text PRIMARY KEY, id text NOT NULL, since bigint NOT NULL);
        CREATE INDEX IF NOT EXISTS squad_id ON squad (id);
        CREATE TABLE IF NOT EXISTS host_key (id integer PRIMARY KEY, key text NOT NULL);
        CREATE TABLE IF NOT EXISTS cluster (id integer PRIMARY KEY, version integer NOT NULL, hosts text NOT NULL);
        CREATE TABLE IF NOT EXISTS heartbeat (host text PRIMARY KEY, at bigint NOT NULL);
        """;

    /// <summary>Keeps all data in memory if it is used in place of a file name. The data is lost when the server ends.</summary>
    public const string InMemory = ":memory:";

    private readonly DbDataSource _source;
    private readonly DatabaseWriter? _writer;

    /// <summary>Gives up early when the database server hangs. Null: the database is a file, which answers as fast as its disk.</summary>
    private readonly DatabaseCircuitBreaker? _watch;

    private readonly KeyedLock _turns = new();

    /// <summary><c>database</c>: a file name, or a database server's connection string.</summary>
    public Store(string database)
    {
        if (IsServer(database))
        {
            // `Gss Encryption Mode`: if it isn't disabled, each connection looks up the server's name, which takes many seconds in a network without a DNS
            // server.
            // `MaxPoolSize`: there are more connections than requests at a time. A request that was given up keeps its connection until the server ends it, and
            // the other requests need theirs.
            var settings = new NpgsqlConnectionStringBuilder($"Gss Encryption Mode=Disable;{database}") { MaxPoolSize = 2 * DatabaseCircuitBreaker.Places };
            var server = NpgsqlDataSource.Create(settings);
            _source = server;
            _watch = new(() => Greet(server), TimeProvider.System);
            using var connection = _source.OpenConnection();
            // Takes a lock and creates the tables in one command, so that hosts that start together do this one after the other.
            Sql.Run(connection, $"SELECT pg_advisory_xact_lock(47810); {Schema}");
            return;
        }

        var options = new SqliteConnectionStringBuilder { DataSource = database };
        if (database == InMemory)
        {
            options.DataSource = "players";
            options.Mode = SqliteOpenMode.Memory;
            options.Cache = SqliteCacheMode.Shared;
        }
        else KeepFromOthers(Path.GetFullPath(database));
        _source = SqliteFactory.Instance.CreateDataSource(options.ToString());
        var file = _source.OpenConnection();
        try
        {
            Sql.Run(file, "PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA busy_timeout = 5000");

            // In a command of its own: behind a statement that returns rows, as the first one above does, failures are swallowed.
            Sql.Run(file, Schema);
        }
        catch
        {
            // Windows lets nobody rename or delete a file that is still open.
            file.Dispose();
            SqliteConnection.ClearAllPools();
            throw;
        }

        _writer = new DatabaseWriter(file);
    }

    public static bool IsServer(string database) => database.Contains("Host=", StringComparison.OrdinalIgnoreCase);

    public static bool IsTaken(DbException error) => error.SqlState == PostgresErrorCodes.UniqueViolation || error is SqliteException { SqliteErrorCode: 19 };

    /// <summary>Returns the number of changed rows, once they are safe on the disk.</summary>
    public Task<int> Write(string sql, params (string Name, object Value)[] values) => Change(change => change.Write(sql, values));

    /// <summary>Runs a change as one transaction. <c>locked</c>: the accounts or the word that the change locks in the database (<c>Sql.Lock</c>,
    /// <c>Sql.LockWord</c>). Changes that share one of these wait for each other before they take a connection.</summary>
    public Task<T> Change<T>(Func<Sql, Task<T>> change, params string[] locked)
    {
        if (_writer != null) return _writer.Add(change);
        return _turns.Await(locked, () => Ask(async givenUp =>
        {
            await using var connection = await _source.OpenConnectionAsync();
            await using var transaction = await connection.BeginTransactionAsync();
            using var sql = new Sql(connection);
            var result = await change(sql);

            // A change that was given up must not be committed: its caller was notified that it has failed, and may have done something else since then.
            givenUp.ThrowIfCancellationRequested();
            await transaction.CommitAsync(CancellationToken.None);
            return result;
        }));
    }

    public Task<List<T>> Read<T>(string sql, Func<DbDataReader, T> row, params (string Name, object Value)[] values) => Ask(async _ =>
    {
        await using var connection = await _source.OpenConnectionAsync();
        using var statements = new Sql(connection);
        return await statements.Read(sql, row, values);
    });

    private Task<T> Ask<T>(Func<CancellationToken, Task<T>> work) => _watch == null ? work(CancellationToken.None) : _watch.Ask(work);

    /// <summary>Asks the server over a new connection: the old ones may be dead without notice.</summary>
    private static async Task Greet(NpgsqlDataSource server)
    {
        server.Clear();
        await using var greeting = server.CreateCommand("SELECT 1");
        await greeting.ExecuteScalarAsync();
    }

    /// <summary>Lets only this user read the players' file. Others could make themselves any player's friend with it, and pass for this server. The journal beside it
    /// gets the file's mode when it is created, but a crash may have left an older one.</summary>
    private static void KeepFromOthers(string file)
    {
        const UnixFileMode owner = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        if (OperatingSystem.IsWindows()) return;

        try
        {
            // The file is created here with the right mode, so that other users can't read it even for a moment.
            var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write, UnixCreateMode = owner };
            if (!File.Exists(file)) new FileStream(file, options).Dispose();
            foreach (var part in (string[])[file, file + "-wal", file + "-shm"])
                if (File.Exists(part) && File.GetUnixFileMode(part) != owner) File.SetUnixFileMode(part, owner);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // Another host was quicker, or the disk knows no owners. If players can't be stored here at all, opening the file fails.
        }
    }

    public async ValueTask DisposeAsync()
    {
        _writer?.Dispose();
        await _source.DisposeAsync();
        SqliteConnection.ClearAllPools();
    }
}
