using System.Net.Security;
using System.Security.Authentication;
using System.Security.Cryptography.X509Certificates;

namespace Draskel.Online;

/// <summary>The certificate with which a server begins an encrypted connection. On others it shows none.</summary>
internal sealed class ShownCertificate(bool takesAny)
{
    private string _certificate = ServerProof.NoCertificate;
    private bool _isTrusted = true;

    public bool IsRefused => !_isTrusted && !takesAny;

    public bool Check(object line, X509Certificate? shown, X509Chain? chain, SslPolicyErrors faults)
    {
        _certificate = ServerProof.Describe(shown);
        _isTrusted = faults == SslPolicyErrors.None;
        return !IsRefused;
    }

    /// <summary>Tells the server from all others, by its own key. Without a proof of that it is the name for which this machine demands a trusted certificate: a proxy
    /// may stand before the server. Where any certificate will do, a name says nothing. Null: an older server at this machine.</summary>
    public string? Identify(string proof, string host)
    {
        if (ServerProof.Read(proof, _certificate) is { } key) return key;
        if (!takesAny) return host;
        return _certificate == ServerProof.NoCertificate ? null : throw new AuthenticationException("It doesn't prove which server it is.");
    }
}
