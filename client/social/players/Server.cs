using Draskel.Online;

namespace Draskel.Client;

/// Where players meet.
public static class Server
{
    /// None: at this machine, where the first game starts it.
    public static void Choose(Uri? address)
    {
        var settings = new BackendSettings { Post = MainThread.Post, Program = BackendSettings.ProgramBeside };
        if (address != null) settings = settings with { Address = address };
        SocialManager.Connect = () => Connect(settings);

        // It gets ready while the window opens.
        MainThread.Forget(BackendClient.Prepare(settings), "Starting the server");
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
