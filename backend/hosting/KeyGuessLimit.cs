using System.Net;

namespace Draskel.Backend;

/// <summary>Slows down attempts to guess the relays' key: after a wrong key, the next requests from the same network have to wait. A real relay in that network
/// also waits for its first answer, but only for <c>Pause</c>, however many attempts there are.</summary>
internal sealed class KeyGuessLimit(TimeProvider clock)
{
    private static readonly TimeSpan Remembered = TimeSpan.FromMinutes(1);

    /// <summary>How long a request is held up. This is shorter than <c>Subnet.TimeToSpeak</c>, after which a connection that isn't known may have to make place
    /// for another one.</summary>
    private static readonly TimeSpan Pause = Subnet.TimeToSpeak * 0.75;

    /// <summary>When each network last showed a wrong key.</summary>
    private readonly Dictionary<IPAddress, TimeSpan> _seen = [];

    public void Add(IPAddress from)
    {
        lock (_seen) _seen[Subnet.Of(from)] = clock.SinceStart();
    }

    /// <summary>Holds up a request if its network has shown a wrong key within the last minute. Call this before the key is checked, so that right and wrong
    /// keys take equally long. If only refusals took long, an attacker wouldn't wait for them.</summary>
    public Task Await(IPAddress from)
    {
        lock (_seen)
        {
            var now = clock.SinceStart();
            foreach (var (network, at) in _seen)
                if (now - at >= Remembered) _seen.Remove(network);
            return _seen.ContainsKey(Subnet.Of(from)) ? Task.Delay(Pause, clock) : Task.CompletedTask;
        }
    }
}
