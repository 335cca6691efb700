using Microsoft.Data.Sqlite;

namespace Draskel.Backend;

/// The players' file of a server that a game has started. Without it that game can't be played, so nothing that happens to a disk may stop it.
public static class OwnFile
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
            // A full or read-only disk. Its player is a new one until there is room again.
            return new Store(Store.InMemory);
        }
    }

    /// Only reads: a copy may stand beside the journal of the file that it replaces, and a connection that may write mixes the two as it closes.
    public static bool IsSound(string file)
    {
        using var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Mode = SqliteOpenMode.ReadOnly, Pooling = false }.ToString());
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

    /// With its journal, which would be written into the new file otherwise.
    private static void SetAside(string file)
    {
        foreach (var part in (string[])["", "-wal", "-shm"])
            if (File.Exists(file + part)) File.Move(file + part, $"{file}.damaged{part}", overwrite: true);
    }
}
