using Microsoft.Data.Sqlite;

namespace Draskel.Backend;

/// <summary>Opens the players' file of a server that a game has started. The game can't be played without its server, so no fault of the disk may stop it.</summary>
public static class LocalDatabase
{
    private const int Damaged = 11, NoDatabase = 26;

    public static Store Open(string file)
    {
        try
        {
            if (File.Exists(file) && !IsSound(file)) SetAside(file);
            return new Store(file);
        }
        catch (Exception error) when (error is SqliteException or IOException or UnauthorizedAccessException)
        {
            // The disk is full or read-only. Until it can be written again, the player starts with a new account.
            return new Store(Store.InMemory);
        }
    }

    /// <summary>Whether the file isn't damaged. The file is opened read-only: it may be a copy that has replaced another file, whose journal still lies beside
    /// it. A connection that may write would mix the copy with that journal when it closes.</summary>
    public static bool IsSound(string file)
    {
        var options = new SqliteConnectionStringBuilder { DataSource = file, Mode = SqliteOpenMode.ReadOnly, Pooling = false };
        using var connection = new SqliteConnection(options.ToString());
        try
        {
            connection.Open();
            using var command = connection.CreateCommand();
            command.CommandText = "PRAGMA quick_check(1)";
            return command.ExecuteScalar() is "ok";
        }
        catch (SqliteException error) when (error.SqliteErrorCode is Damaged or NoDatabase)
        {
            return false;
        }
    }

    /// <summary>Renames a damaged file together with its journal, which would otherwise be written into the new file.</summary>
    private static void SetAside(string file)
    {
        foreach (var part in (string[])["", "-wal", "-shm"])
            if (File.Exists(file + part)) File.Move(file + part, $"{file}.damaged{part}", overwrite: true);
    }
}
