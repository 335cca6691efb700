namespace Draskel.Client;

/// <summary>The player's secret, in place of an account with a password: each server knows the player by an id made from it.
/// Another game with a copy of it would be logged in as this player.
/// It has a file of its own, so that damaged preferences don't cost the player his friends and rating.</summary>
public static class DeviceKey
{
    const string FileName = "player_key", FormerName = "device_id";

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

    /// <summary>The id that older games sent to each server. Null until the new secret is stored: if that were lost, the account that had moved to it would be, too.</summary>
    public static string? ReadFormer() => Find(FileName) == null ? null : Find(FormerName);

    /// <summary>Takes only text that the game writes: damaged files are often alike, and players with the same text would share an account.</summary>
    static string? Find(string file)
    {
        if (Files.Read(file)?.Trim() is not { } text) return null;
        if (Guid.TryParse(text, out var id) && id.Version == 4 && id.ToString() == text) return text;
        Log.Warn($"{file} is damaged and doesn't count any more: {SaveFile.PutAside(file)}");
        return null;
    }
}
