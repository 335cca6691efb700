namespace Draskel.Client;

/// <summary>The player's secret, in place of an account with a password: each server knows the player by an id made from it.
/// Another game with a copy of it would be logged in as this player.
/// It has a file of its own, so that damaged preferences don't cost the player his friends and rating.</summary>
public static class DeviceKey
{
    private const string FileName = "player_key", FormerName = "device_id";

    public static string Read()
    {
        if (Find(FileName) is { } known) return known;
        var fresh = Guid.NewGuid().ToString();
        try
        {
            Files.Replace(FileName, fresh);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"{FileName} can't be written, so this player is a new one at each start: {e.Message}");
        }
        return fresh;
    }

    /// <summary>The id with which older versions of the game logged in. A server can move the player's old account from it to his new secret. Null until that
    /// secret is stored: if it were lost after the move, the account would be lost, too.</summary>
    public static string? ReadFormer() => Find(FileName) == null ? null : Find(FormerName);

    /// <summary>Reads an id from a file. Null: the file is missing or damaged. Only text that the game itself writes counts: damaged files often have the same
    /// content, and their players would share an account.</summary>
    private static string? Find(string file)
    {
        if (Files.Read(file)?.Trim() is not { } text) return null;
        if (Guid.TryParse(text, out var id) && id.Version == 4 && id.ToString() == text) return text;
        Log.Warn($"{file} is damaged and doesn't count any more: {SaveFile.PutAside(file)}");
        return null;
    }
}
