using System.Security.Cryptography;
using System.Text;

namespace Draskel.Online;

/// Whose players a server keeps that a game has started. Where two people have logins of their own on one machine each has his server:
/// otherwise it would depend on who starts first as whom both of them play, and with which friends and rating.
public static class OwnPlayers
{
    /// Comes with the answer that opens the line. A server that was started by hand is there for everybody, and says nothing.
    public const string Header = "Draskel-Players";

    /// This user's, for all of his games.
    public static string File { get; } = Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Draskel.Server", "players.db");

    internal static bool Are(string described, string? file) => file == null || described == "" || described == Describe(file);

    /// Others needn't know where it lies.
    public static string Describe(string file) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(Path.GetFullPath(file))));
}
