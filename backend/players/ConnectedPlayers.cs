namespace Draskel.Backend;

/// Counts the players who are connected to this host.
public sealed class ConnectedPlayers(bool isEverybody)
{
    private int _count;

    public int Count => _count;

    /// True: there are no other hosts, so every player who is online is connected to this one.
    public bool IsEverybody => isEverybody;

    public void Enter() => Interlocked.Increment(ref _count);

    public void Leave() => Interlocked.Decrement(ref _count);

    /// Whether more than `players` could be online. With other hosts, this is always true.
    public bool IsAnybodyBeside(int players) => !isEverybody || _count > players;
}
