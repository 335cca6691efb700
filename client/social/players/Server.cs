using System.Security.Authentication;
using Draskel.Online;

namespace Draskel.Client;

/// Where players meet.
public static class Server
{
    static readonly int[] otherPorts = [47811, 47812, 47813];

    static BackendClient? first;
    static string cure = "Check your internet connection and try again.";
    static string doubt = "It has no certificate that this machine trusts. The address of a server without one begins with ws://";

    /// None: at this machine, where the first game starts it. The login runs while the game loads.
    public static void LogIn(Uri? address)
    {
        var secret = DeviceKey.Read();
        var settings = new BackendSettings { Post = MainThread.Post, Program = BackendSettings.ProgramBeside, FormerId = DeviceKey.ReadFormer() };
        settings = address != null ? settings with { Address = address } : settings with { OtherPorts = otherPorts, PlayersFile = OwnPlayers.File };
        if (settings.Address.IsLoopback)
            cure = $"It runs on this machine, but another program may be using its port {settings.Address.Port}. Close that program and try again.";
        if (settings.Address.Scheme == "ws") doubt = "What answers there isn't this game's server, or it is an older one. Ask whoever runs it.";
        first = Connect(settings);
        _ = first.Login(secret);
        SocialManager.Connect = () => Interlocked.Exchange(ref first, null) ?? Connect(settings);
    }

    /// What a player can do when he gets no answer.
    public static string CureOf(Exception failure)
    {
        for (var cause = failure; cause != null; cause = cause.InnerException)
            if (cause is AuthenticationException) return doubt;
        return cure;
    }

    static BackendClient Connect(BackendSettings settings)
    {
        var client = new BackendClient(settings);

        // This machine's own server answers without any network.
        if (settings.Address.IsLoopback) return client;
        client.Socket.Connected += static () => Device.Reachable = true;
        client.Socket.Reconnecting += static () => Device.Reachable = false;
        return client;
    }
}
