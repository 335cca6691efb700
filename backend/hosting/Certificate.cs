using System.Net.Security;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using Microsoft.Extensions.Logging;

namespace Draskel.Backend;

/// <summary>Proves to players from elsewhere who the server is. Programs renew its file every few weeks or months, and a restart would end all raids. So each new
/// connection gets the certificate that the file holds at that moment.</summary>
internal sealed class Certificate(string file, ILogger? log = null)
{
    private static readonly TimeSpan TimeToRenew = TimeSpan.FromDays(7);

    private readonly Lock _gate = new();
    private string? _text;
    private string _problem = "";
    private SslStreamCertificateContext? _known;

    /// <summary>Throws an error for which <c>IsFault</c> is true if no usable certificate has been read from the file so far.</summary>
    public SslStreamCertificateContext Read()
    {
        lock (_gate)
        {
            var problem = "";
            try
            {
                if (file == "") return _known ??= Make();
                var text = File.ReadAllText(file);
                if (text != _text)
                {
                    _known = Read(text);
                    _text = text;
                }

                var end = _known!.TargetCertificate.NotAfter;
                if (end < DateTime.Now + TimeToRenew)
                    problem = $"The certificate ends on {end:yyyy-MM-dd}. From then on no player gets in: write a renewed one into its file.";
            }
            catch (Exception error) when (_known != null && IsFault(error))
            {
                // The old certificate stays in use. Perhaps the file is only being written at this moment.
                problem = $"The renewed certificate can't be used ({error.Message}). Players still get the old one.";
            }

            // A problem that stays the same is logged only once.
            if (problem != "" && problem != _problem) log?.LogWarning("{Problem}", problem);
            _problem = problem;
            return _known!;
        }
    }

    /// <summary>Whether the error means that the file holds no usable certificate. <c>ArgumentException</c>: the key in it belongs to another
    /// certificate.</summary>
    public static bool IsFault(Exception error) =>
        error is CryptographicException or ArgumentException or IOException or UnauthorizedAccessException;

    private static SslStreamCertificateContext Read(string text)
    {
        using var known = X509Certificate2.CreateFromPem(text, text);

        // The file can also hold authorities that vouch for the certificate. Players' machines may not know these, so the server sends them along.
        var vouchers = new X509Certificate2Collection();
        vouchers.ImportFromPem(text);
        return Use(known, vouchers);
    }

    /// <summary>Makes a certificate when there is no file. Each start of the server makes a new one, which is enough: games recognise the server by its
    /// <c>ServerKey</c>.</summary>
    private static SslStreamCertificateContext Make()
    {
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        var now = DateTimeOffset.UtcNow;
        using var made = new CertificateRequest("CN=Draskel", key, HashAlgorithmName.SHA256).CreateSelfSigned(now.AddDays(-1), now.AddYears(10));
        return Use(made, []);
    }

    /// <summary>Exports and loads the certificate again: Windows can't use a key that was never in a file of its own.</summary>
    private static SslStreamCertificateContext Use(X509Certificate2 certificate, X509Certificate2Collection vouchers) =>
        SslStreamCertificateContext.Create(X509CertificateLoader.LoadPkcs12(certificate.Export(X509ContentType.Pkcs12), null), vouchers);
}
