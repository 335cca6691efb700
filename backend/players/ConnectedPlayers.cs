namespace Draskel.Backend;

/// Everybody whose line ends at this host.
public sealed class ConnectedPlayers(bool isEverybody)
{
    private int _count;

    public int Count => _count;

    /// This host has no neighbours, so nobody is missing here.
    public bool IsEverybody => isEverybody;

    public void Enter() => Interlocked.Increment(ref _count);

    public void Leave() => Interlocked.Decrement(ref _count);

    /// Whether somebody else than that many players could be online.
    public bool IsAnybodyBeside(int players) => !isEverybody || _count > players;
}
