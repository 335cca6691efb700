using System.Net.Security;
using System.Security.Authentication;
using System.Security.Cryptography.X509Certificates;

namespace Draskel.Online;

/// With what a server begins a secret line. On others it shows nothing.
internal sealed class ShownCertificate(bool takesAny)
{
    private string _certificate = ServerProof.NoCertificate;
    private bool _isTrusted = true;

    public bool IsRefused => !_isTrusted && !takesAny;

    public bool Check(object line, X509Certificate? shown, X509Chain? chain, SslPolicyErrors faults)
    {
        (_certificate, _isTrusted) = (ServerProof.Describe(shown), faults == SslPolicyErrors.None);
        return !IsRefused;
    }

    /// Tells the server from all others: its own key, or else the name for which it has a certificate that this machine trusts.
    /// Something that speaks for the server may stand before it.
    public string Identify(string proof, string host) =>
        ServerProof.Read(proof, _certificate) ?? (_isTrusted ? host : throw new AuthenticationException("It doesn't prove which server it is."));
}
