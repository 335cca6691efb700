using System.Net;

namespace Draskel.Online;

/// <summary>Identifies the player or the network whose <c>RateLimits</c> a connection uses. A player's own key or secret won't do: he can choose as many keys
/// as he likes, and has another secret for each.</summary>
internal readonly record struct RateLimitKey(string Name, int Players = 1)
{
    /// <summary>A network's limits are this many times as high as one player's. That is enough for seventy players, since none of them uses up his
    /// own.</summary>
    private const int OfOneNetwork = 10;

    /// <summary><c>relays</c>: the secret that the server has given its relays. Empty: no server vouches for the players, who can then choose their ids, too.</summary>
    public static RateLimitKey Of(Hello hello, IPAddress from, string relays)
    {
        if (relays != "") return new(hello.UserId);

        // On the relay's own machine each game has limits of its own: a program there could slow the relay down anyway.
        return IPAddress.IsLoopback(from) ? new($"{hello.Key:N}") : new($"{Subnet.BlockOf(from)}", OfOneNetwork);
    }
}
