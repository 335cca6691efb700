namespace Draskel.Client;

/// The player's secret, from which servers get what they know him by, in place of an account with a password. Whoever has it is this player.
/// In a file of its own, so that damaged preferences don't cost him his friends and his rating.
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

    /// What older games showed to every server. None as long as the new secret may be lost again: accounts that had moved to it would be, too.
    public static string? ReadFormer() => Find(FileName) == null ? null : Find(FormerName);

    /// Only what the game writes: damaged files are often alike, and players with the same would share an account.
    static string? Find(string file)
    {
        if (Files.Read(file)?.Trim() is not { } text) return null;
        if (Guid.TryParse(text, out var id) && id.Version == 4 && id.ToString() == text) return text;
        Log.Warn($"{file} is damaged and doesn't count any more: {SaveFile.PutAside(file)}");
        return null;
    }
}
