using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;

namespace Draskel.Backend.Tests;

public class EntranceTests
{
    [Theory]
    [InlineData("203.0.113.7", "203.0.113.7", "203.0.113.8", 200)]
    [InlineData("2001:db8::1", "2001:db8::2", "2001:db8:0:1::1", 200)]    // one customer has them all
    [InlineData("127.0.0.1", "127.0.0.1", null, 300)]    // only the whole house is full
    public void Nobody_takes_all_lines(string one, string alike, string? other, int expected)
    {
        var entrance = new Entrance(most: 300);
        Assert.Equal(expected, Enumerable.Range(0, 500).Count(i => entrance.Enter(IPAddress.Parse(i % 2 == 0 ? one : alike))));
        if (other != null) Assert.Equal(100, Enumerable.Range(0, 500).Count(_ => entrance.Enter(IPAddress.Parse(other))));
        entrance.Leave(IPAddress.Parse(one));
        Assert.True(entrance.Enter(IPAddress.Parse(alike)));
        Assert.False(entrance.Enter(IPAddress.Parse(alike)));
    }

    /// HTTP/2 would carry a hundred sockets in what counts as one line.
    [Fact]
    public async Task A_secret_line_carries_one_socket()
    {
        var folder = Directory.CreateTempSubdirectory("draskel-").FullName;
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        using var own = new CertificateRequest("CN=localhost", key, HashAlgorithmName.SHA256).CreateSelfSigned(DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddDays(1));
        var certificate = Path.Combine(folder, "host.pem");
        await File.WriteAllTextAsync(certificate, $"{own.ExportCertificatePem()}\n{key.ExportPkcs8PrivateKeyPem()}");
        var settings = new Settings { Port = ServerProgramTests.FreePort(), Database = Path.Combine(folder, "players.db"), RelayPort = 0, Certificate = certificate };
        await using (await Server.Start(settings))
        {
            using var line = new TcpClient();
            await line.ConnectAsync(IPAddress.Loopback, settings.Port);
            await using var secret = new SslStream(line.GetStream());
            await secret.AuthenticateAsClientAsync(new SslClientAuthenticationOptions
            {
                TargetHost = "localhost",
                ApplicationProtocols = [SslApplicationProtocol.Http2, SslApplicationProtocol.Http11],
                CertificateChainPolicy = new() { TrustMode = X509ChainTrustMode.CustomRootTrust, CustomTrustStore = { own }, RevocationMode = X509RevocationMode.NoCheck },
            });
            Assert.Equal(SslApplicationProtocol.Http11, secret.NegotiatedApplicationProtocol);
        }
        Directory.Delete(folder, recursive: true);
    }
}
