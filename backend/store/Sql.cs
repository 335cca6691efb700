using System.Data.Common;
using Npgsql;

namespace Draskel.Backend;

/// <summary>Runs SQL statements on one connection.</summary>
public sealed class Sql(DbConnection connection) : IDisposable
{
    private readonly Dictionary<string, DbCommand> _commands = [];

    public static void Run(DbConnection connection, string sql)
    {
        using var command = connection.CreateCommand();
        command.CommandText = sql;
        command.ExecuteNonQuery();
    }

    public Task<int> Write(string sql, params (string Name, object Value)[] values) => Command(sql, values).ExecuteNonQueryAsync();

    public async Task<List<T>> Read<T>(string sql, Func<DbDataReader, T> row, params (string Name, object Value)[] values)
    {
        await using var reader = await Command(sql, values).ExecuteReaderAsync();
        var rows = new List<T>();
        while (await reader.ReadAsync()) rows.Add(row(reader));
        return rows;
    }

    /// <summary>Locks accounts: other changes of them wait until this one is done. All changes lock in the same order. Otherwise, two could wait for each other.</summary>
    public async Task Lock(params string[] accounts)
    {
        foreach (var id in accounts.Order(StringComparer.Ordinal)) await Write("UPDATE account SET id = id WHERE id = @id", ("id", id));
    }

    /// <summary>Locks a word, such as a name: other changes that lock the same word wait until this one is done. A database file needs no lock, since it makes
    /// one change at a time anyway.</summary>
    public Task LockWord(string word) =>
        connection is NpgsqlConnection ? Write("SELECT pg_advisory_xact_lock(1, hashtext(@word))", ("word", word)) : Task.CompletedTask;

    public void Dispose()
    {
        foreach (var command in _commands.Values) command.Dispose();
    }

    private DbCommand Command(string sql, (string Name, object Value)[] values)
    {
        if (!_commands.TryGetValue(sql, out var command))
        {
            _commands[sql] = command = connection.CreateCommand();
            command.CommandText = sql;
        }

        command.Parameters.Clear();
        foreach (var (name, value) in values)
        {
            var parameter = command.CreateParameter();
            parameter.ParameterName = name;
            parameter.Value = value;
            command.Parameters.Add(parameter);
        }
        return command;
    }
}
