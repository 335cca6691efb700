using System.Net;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Server.Kestrel.Core;

namespace Draskel.Backend;

/// Keeps what players from elsewhere say to the server between the two of them.
internal static class Secrecy
{
    /// With it, a secret line begins.
    private const byte Handshake = 22;

    private static readonly TimeSpan TimeToSpeak = TimeSpan.FromSeconds(10);

    public static string? FindFault(Settings settings)
    {
        try
        {
            FindCertificate(settings)?.Dispose();
            return null;
        }
        catch (Exception error) when (error is CryptographicException or IOException or UnauthorizedAccessException)
        {
            return $"The certificate can't be used ({error.Message}). --certificate takes a PEM file that holds it and its key.";
        }
    }

    /// None: only this machine's own games come.
    public static X509Certificate2? FindCertificate(Settings settings)
    {
        if (settings.Certificate == "" && settings.Address == "") return null;
        using var known = settings.Certificate == "" ? Make() : X509Certificate2.CreateFromPemFile(settings.Certificate);

        // Windows can't use a key that was never in a file of its own.
        return X509CertificateLoader.LoadPkcs12(known.Export(X509ContentType.Pkcs12), null);
    }

    /// This machine's own games may come without: to them it is the same server as without any options.
    public static void Use(ListenOptions listen, X509Certificate2 certificate, Settings settings)
    {
        // Of those who vouch for the host, players' machines know only the last.
        var vouchers = new X509Certificate2Collection();
        if (settings.Certificate != "") vouchers.ImportFromPemFile(settings.Certificate);
        ConnectionDelegate open = null!;
        listen.Use(secret => async line => await (await IsOpen(line) ? open : secret)(line));
        listen.UseHttps(https => (https.ServerCertificate, https.ServerCertificateChain) = (certificate, vouchers));
        listen.Use(next => open = next);
    }

    /// Good for this start only: games know the server by its `HostKey`.
    private static X509Certificate2 Make()
    {
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        var now = DateTimeOffset.UtcNow;
        return new CertificateRequest("CN=Draskel", key, HashAlgorithmName.SHA256).CreateSelfSigned(now.AddDays(-1), now.AddYears(10));
    }

    private static async Task<bool> IsOpen(ConnectionContext line)
    {
        if (line.RemoteEndPoint is not IPEndPoint from || !IPAddress.IsLoopback(from.Address)) return false;
        using var patience = new CancellationTokenSource(TimeToSpeak);
        try
        {
            var words = await line.Transport.Input.ReadAsync(patience.Token);
            var isOpen = !words.Buffer.IsEmpty && words.Buffer.FirstSpan[0] != Handshake;
            line.Transport.Input.AdvanceTo(words.Buffer.Start);
            return isOpen;
        }
        catch (Exception error) when (error is OperationCanceledException or IOException)
        {
            return false;    // it ends there
        }
    }
}
