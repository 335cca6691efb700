using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Text;

namespace Draskel.Online;

/// How a server shows who it is: by a key of its own, which stays while its address and its certificate change.
/// Whoever stands in between and passes its words on can't show them as his own, since they hold for one certificate only.
internal static class ServerProof
{
    /// Comes with the answer that opens the line, so nobody waits for it.
    public const string Header = "Draskel-Server";

    /// Lines within one machine have no certificate.
    public const string NoCertificate = "";

    /// What stays secret of it can't be passed on.
    public static string Describe(X509Certificate? certificate) =>
        certificate is X509Certificate2 known ? Convert.ToBase64String(known.PublicKey.ExportSubjectPublicKeyInfo()) : NoCertificate;

    public static string Write(ECDsa key, string certificate) =>
        $"{Convert.ToBase64String(key.ExportSubjectPublicKeyInfo())} {Convert.ToBase64String(key.SignData(Words(certificate), HashAlgorithmName.SHA256))}";

    /// The server's key, by which games know it. None: it hasn't shown that it is its own.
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

    private static byte[] Words(string certificate) => Encoding.ASCII.GetBytes($"{Wire.Game} {certificate}");
}
