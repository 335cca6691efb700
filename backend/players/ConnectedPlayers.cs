namespace Draskel.Backend;

/// <summary>Counts the players who are connected to this host.</summary>
public sealed class ConnectedPlayers(bool isEverybody)
{
    private int _count;

    public int Count => _count;

    /// <summary>True: there are no other hosts, so every player who is online is connected to this one.</summary>
    public bool IsEverybody => isEverybody;

    public void Enter() => Interlocked.Increment(ref _count);

    public void Leave() => Interlocked.Decrement(ref _count);

    /// <summary>Whether more than <c>players</c> could be online. With other hosts, this is always true.</summary>
    public bool IsAnybodyBeside(int players) => !isEverybody || _count > players;
}
