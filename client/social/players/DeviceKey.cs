namespace Draskel.Client;

/// What the server knows this player by, in place of an account with a password. A secret: whoever has it is this player.
/// In a file of its own, so that damaged preferences don't cost him his friends and his rating.
public static class DeviceKey
{
    const string FileName = "device_id", Nothing = "n/a";

    public static string Read()
    {
        if (Files.Read(FileName)?.Trim() is { Length: > 0 } known and not Nothing) return known;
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
}
