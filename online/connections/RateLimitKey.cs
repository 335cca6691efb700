using System.Net;

namespace Draskel.Online;

/// On whose `RateLimits` a line counts: on whom nobody can make up, since each player chooses his key, and gets another secret for each.
internal readonly record struct RateLimitKey(string Name, int Players = 1)
{
    /// So many who use all of theirs. It is enough for seventy who play.
    private const int OfOneNetwork = 10;

    /// `relays`: what the server has told its relays. Empty where none answers for the players: then they also call themselves what they like.
    public static RateLimitKey Of(Hello hello, IPAddress from, string relays)
    {
        if (relays != "") return new(hello.UserId);

        // Programs on the relay's own machine could slow it down without saying a word.
        return IPAddress.IsLoopback(from) ? new($"{hello.Key:N}") : new($"{Subnet.BlockOf(from)}", OfOneNetwork);
    }
}
