using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Text;

namespace Draskel.Online;

/// <summary>How a server proves which one it is: by a key of its own, which stays while its address and its certificate change. An attacker between game and server
/// can't pass on the proof as his own, since it holds for one certificate only.</summary>
internal static class ServerProof
{
    /// <summary>The HTTP header that carries the proof. It comes with the answer that opens the connection, so the game doesn't have to wait for another
    /// message.</summary>
    public const string Header = "Draskel-Server";

    /// <summary>Stands for the certificate of connections within one machine, which have none.</summary>
    public const string NoCertificate = "";

    /// <summary>The certificate's public key. An attacker can't show this certificate as his own, since he doesn't have its private key.</summary>
    public static string Describe(X509Certificate? certificate) =>
        certificate is X509Certificate2 known ? Convert.ToBase64String(known.PublicKey.ExportSubjectPublicKeyInfo()) : NoCertificate;

    public static string Write(ECDsa key, string certificate)
    {
        var name = Convert.ToBase64String(key.ExportSubjectPublicKeyInfo());
        var signature = Convert.ToBase64String(key.SignData(Words(certificate), HashAlgorithmName.SHA256));
        return $"{name} {signature}";
    }

    /// <summary>The server's key, by which games know it. Null: the proof doesn't show that the key is the server's own.</summary>
    public static string? Read(string proof, string certificate)
    {
        if (proof.Split(' ') is not [var name, var signature]) return null;
        try
        {
            using var key = ECDsa.Create();
            key.ImportSubjectPublicKeyInfo(Convert.FromBase64String(name), out _);
            return key.VerifyData(Words(certificate), Convert.FromBase64String(signature), HashAlgorithmName.SHA256) ? name : null;
        }
        catch (Exception error) when (error is FormatException or CryptographicException or PlatformNotSupportedException)
        {
            return null;
        }
    }

    private static byte[] Words(string certificate) => Encoding.ASCII.GetBytes($"{BackendProtocol.Game} {certificate}");
}
