using System.Net.Security;
using System.Security.Authentication;
using System.Security.Cryptography.X509Certificates;

namespace Draskel.Online;

/// <summary>The certificate that a server shows when an encrypted connection begins. Unencrypted connections have none.</summary>
internal sealed class ServerCertificate(bool takesAny)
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

    /// <summary>Returns what identifies the server: its own key, if it proves one. Without a proof it is the host's name, if the connection needed a trusted
    /// certificate for that name: a proxy before the server may have removed the proof. If any certificate was accepted, the name proves nothing, and the
    /// server is refused. Null: an older server on this machine.</summary>
    public string? Identify(string proof, string host)
    {
        if (ServerProof.Read(proof, _certificate) is { } key) return key;
        if (!takesAny) return host;
        return _certificate == ServerProof.NoCertificate ? null : throw new AuthenticationException("It doesn't prove which server it is.");
    }
}
