using System.Net;

namespace Draskel.Backend;

/// Slows down whoever guesses the relays' key. A relay in the same network waits as long for its first word, and never longer, however many guess there.
internal sealed class KeyGuessLimit(TimeProvider clock)
{
    private static readonly TimeSpan Remembered = TimeSpan.FromMinutes(1);

    /// After more than that its line might have to go for the next one.
    private static readonly TimeSpan Pause = Subnet.TimeToSpeak * 0.75;

    /// When each network has shown a wrong key.
    private readonly Dictionary<IPAddress, TimeSpan> _seen = [];

    public void Add(IPAddress from)
    {
        lock (_seen) _seen[Subnet.Of(from)] = clock.SinceStart();
    }

    /// Before the key is looked at. If only a "no" took long, nobody would wait for it.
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
