using System.Security.Cryptography;
using System.Text;

namespace Draskel.Online;

/// <summary>Tells apart the servers that games have started on one machine. If two people use the machine with different logins, each has a server of his own.
/// Otherwise, both would play with the friends and the rating of the first to start the game.</summary>
public static class LocalServerOwner
{
    /// <summary>The HTTP header in which a server says whose players it keeps. It comes with the answer that opens a connection. A server that was started by
    /// hand is open to everybody, and doesn't send it.</summary>
    public const string Header = "Draskel-Players";

    /// <summary>The player database of the user who is logged in to this machine. All his games share it.</summary>
    public static string File { get; } = Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Draskel.Server", "players.db");

    internal static bool Matches(string described, string? file) => file == null || described == "" || described == Describe(file);

    /// <summary>Returns a hash of the file's path, which identifies the file without showing where it is.</summary>
    public static string Describe(string file) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(Path.GetFullPath(file))));
}
