using LiteNetLib;

namespace Draskel.Online;

/// <summary>Drops the log lines of the sockets' library. It writes one for each packet that it can't read, so any stranger could fill our log.</summary>
internal sealed class SilentLog : INetLogger
{
    public static void Use() => NetDebug.Logger ??= new SilentLog();

    public void WriteNet(NetLogLevel level, string line, params object[] values) { }
}
