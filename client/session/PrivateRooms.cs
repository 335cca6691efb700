namespace Draskel.Client;

/// <summary>Private rooms, whose players weren't matched by a server: the first player to come decides what is played.</summary>
public static class PrivateRooms
{
    private const string Private = "private_";

    /// <summary>The name of the private room in which players with the same version meet. They may have chosen different raids.</summary>
    public static string PrivateRoom(string version) => Private + version;

    public static bool IsPrivate(string? room) => room?.StartsWith(Private, StringComparison.Ordinal) == true;
}
