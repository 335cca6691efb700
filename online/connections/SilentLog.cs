using LiteNetLib;

namespace Draskel.Online;

/// The sockets' library writes a line for every packet that isn't one. No stranger shall fill our log.
internal sealed class SilentLog : INetLogger
{
    public static void Use() => NetDebug.Logger ??= new SilentLog();

    public void WriteNet(NetLogLevel level, string line, params object[] values) { }
}
