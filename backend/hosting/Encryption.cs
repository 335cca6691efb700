using System.Net;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Logging;

namespace Draskel.Backend;

/// <summary>Encrypts the connections of players from elsewhere.</summary>
internal static class Encryption
{
    /// <summary>The first byte of an encrypted connection.</summary>
    private const byte Handshake = 22;

    private static readonly TimeSpan TimeToSpeak = TimeSpan.FromSeconds(10);

    public static string? FindFault(HostSettings settings)
    {
        try
        {
            if (settings.Certificate != "") new Certificate(settings.Certificate).Read();
            return null;
        }
        catch (Exception error) when (Certificate.IsFault(error))
        {
            return $"The certificate can't be used ({error.Message}). " +
                $"--certificate takes a PEM file that holds it and its key, and that {Environment.UserName} may read.";
        }
    }

    /// <summary>Encrypts all connections. Only this machine's own games may also connect without encryption, as they do to a server that was started without
    /// options.</summary>
    public static void Use(ListenOptions listen, HostSettings settings)
    {
        var certificate = new Certificate(settings.Certificate, listen.ApplicationServices.GetRequiredService<ILogger<Certificate>>());
        ConnectionDelegate unencrypted = null!;
        listen.Use(encrypted => async connection => await (await IsUnencrypted(connection) ? unencrypted : encrypted)(connection));
        listen.UseHttps(https =>
        {
            https.ServerCertificate = certificate.Read().TargetCertificate;
            https.OnAuthenticate = (_, line) => line.ServerCertificateContext = certificate.Read();
        });
        listen.Use(next => unencrypted = next);
    }

    private static async Task<bool> IsUnencrypted(ConnectionContext connection)
    {
        if (connection.RemoteEndPoint is not IPEndPoint from || !IPAddress.IsLoopback(from.Address)) return false;
        using var patience = new CancellationTokenSource(TimeToSpeak);
        try
        {
            var words = await connection.Transport.Input.ReadAsync(patience.Token);
            var isUnencrypted = !words.Buffer.IsEmpty && words.Buffer.FirstSpan[0] != Handshake;
            connection.Transport.Input.AdvanceTo(words.Buffer.Start);
            return isUnencrypted;
        }
        catch (Exception error) when (error is OperationCanceledException or IOException)
        {
            return false;    // the handshake fails, and ends it
        }
    }
}
