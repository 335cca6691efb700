using LiteNetLib;

namespace Draskel.Online;

/// <summary>Drops the sockets' library's log. It has a line for every packet that isn't one, so any stranger could fill ours.</summary>
internal sealed class SilentLog : INetLogger
{
    public static void Use() => NetDebug.Logger ??= new SilentLog();

    public void WriteNet(NetLogLevel level, string line, params object[] values) { }
}
