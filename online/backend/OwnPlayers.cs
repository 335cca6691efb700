using System.Security.Cryptography;
using System.Text;

namespace Draskel.Online;

/// <summary>Tells apart the servers that games have started on one machine. Two people with logins of their own there have a server each. Otherwise, both would play as
/// players of the one who starts first, with his friends and rating.</summary>
public static class OwnPlayers
{
    /// <summary>A header of the answer that opens the connection. A server that was started by hand is there for everybody, and doesn't send it.</summary>
    public const string Header = "Draskel-Players";

    /// <summary>The players of this machine's user, for all of his games.</summary>
    public static string File { get; } = Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Draskel.Server", "players.db");

    internal static bool Matches(string described, string? file) => file == null || described == "" || described == Describe(file);

    /// <summary>A hash, since others needn't know where the file lies.</summary>
    public static string Describe(string file) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(Path.GetFullPath(file))));
}
