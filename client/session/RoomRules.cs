namespace Draskel.Client;

/// Rooms that no server has brought together: whoever comes first says what is played.
public static class RoomRules
{
    const string Private = "private_";

    /// The name of the room where all with one version meet who ask for it. They may have chosen different raids.
    public static string PrivateRoom(string version) => Private + version;

    public static bool IsPrivate(string? room) => room?.StartsWith(Private, StringComparison.Ordinal) == true;
}
