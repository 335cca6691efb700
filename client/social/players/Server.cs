using System.Security.Authentication;
using Draskel.Online;

namespace Draskel.Client;

/// <summary>Connects the game with the server at which players meet.</summary>
public static class Server
{
    private static readonly int[] OtherPorts = [47811, 47812, 47813];

    private const string NoConnection = "Unable to connect with the server.\n";
    private const string InTheWay = "A hotel's or school's network may block it: open a web page to log in there, or try another network.";
    private const string Stranger = "What answers there isn't this game's server, or it is an older one.\n" + InTheWay + "\nElse ask whoever runs it.";

    private static IBackendClient? _first;
    private static bool _isLocal = true;
    private static string _noAnswer = NoConnection;
    private static string _notTrusted = "It has no certificate that this machine trusts. The address of a server without one begins with ws://\nCheck your computer's date, too.";

    /// <summary>Options for the server that this game starts, if it does.</summary>
    public static string[] ProgramOptions { get; set; } = [];

    /// <summary>Begins the login, which runs while the game loads. <c>address</c>: null for this machine's own server, which the first game starts.
    /// <c>entered</c>: a client that is logged in there already.</summary>
    public static void LogIn(Uri? address, IBackendClient? entered = null)
    {
        var secret = DeviceKey.Read();
        var settings = new BackendSettings
        {
            Post = MainThread.Post, Program = BackendSettings.ProgramBeside, ProgramOptions = ProgramOptions, FormerId = DeviceKey.ReadFormer(),
        };
        settings = address != null ? settings with { Address = address } : settings with
        {
            OtherPorts = OtherPorts, PlayersFile = LocalServerOwner.File, Rules = static () => SharedRaid.HashOf(GameAssets.All),
        };
        _isLocal = settings.Address.IsLoopback;
        _noAnswer = _isLocal
            ? $"{NoConnection}It runs on this machine, and may still be starting: try again in a moment.\n"
                + $"Else another program may be using its port {settings.Address.Port}. Close that program."
            : $"No server answers at {settings.Address.Authority}. Ask whoever runs it.\n{InTheWay}\n"
                + "If you play without it, level and stash are the same, and you are back with your friends once it answers.";
        if (settings.Address.Scheme == "ws") _notTrusted = Stranger;

        _first = entered ?? Connect(settings);
        _ = _first.Login(secret);
        SocialManager.Connect = () => Interlocked.Exchange(ref _first, null) ?? Connect(settings);
        SocialManager.LeaveServer = _isLocal ? null : () =>
        {
            LogIn(null);
            return entered => LogIn(address, entered);
        };
    }

    /// <summary>Says why the login has failed, and what the player can do about it.</summary>
    public static string Explain(Exception failure)
    {
        if (failure is BackendException error)
        {
            var isOwnFault = error.StatusCode == 500 && _isLocal;
            return isOwnFault ? $"{error.Message}\nIs your disk full?" : error.Message;
        }
        for (var cause = failure; cause != null; cause = cause.InnerException)
        {
            // A refused certificate is named by the game's own exception. Otherwise, the answer wasn't encrypted at all: mostly it is the page on which a
            // hotel's network wants its guests to log in.
            if (cause.InnerException is AuthenticationException) return NoConnection + (cause is BackendUnreachableException ? _notTrusted : Stranger);
        }
        return _noAnswer;
    }

    private static BackendClient Connect(BackendSettings settings)
    {
        var client = new BackendClient(settings);

        // This machine's own server answers without any network.
        if (settings.Address.IsLoopback)
        {
            Device.Reachable = true;
            return client;
        }
        client.Socket.Connected += static () => Device.Reachable = true;
        client.Socket.Reconnecting += static () => Device.Reachable = false;
        return client;
    }
}
