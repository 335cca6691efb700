using System.Net;

namespace Draskel.Online;

/// Whose greeting the relay works on. Anybody can send any number of them, and each costs far more than a packet that is dropped.
internal sealed class Turns
{
    private const int MostInSecond = 10_000;

    private readonly Dictionary<IPAddress, int> _taken = [];
    private TimeSpan _since;
    private int _all;

    /// A network gets no more than half of what is left for all, so something is left for the next one.
    public bool MayTake(IPAddress from, TimeSpan now)
    {
        if (now - _since >= TimeSpan.FromSeconds(1))
        {
            _taken.Clear();
            (_since, _all) = (now, 0);
        }

        var network = Network.BlockOf(from);
        var taken = _taken.GetValueOrDefault(network);
        if (taken >= (MostInSecond - _all) / 2) return false;
        _taken[network] = taken + 1;
        _all++;
        return true;
    }
}
