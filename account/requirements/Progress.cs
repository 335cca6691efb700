namespace Draskel.Accounts;

/// How far the player has come: what all requirements look at.
public sealed record Progress(Wallet Wallet, Levels Levels, Story Story);

/// The chapter of the game's story that the player is in.
public sealed class Story
{
    /// Everything has been told, and every building may open.
    public const int LastChapter = 8;

    public event Action<int>? OnStoryIndexSet;

    public int Index { get; private set; }

    public void Set(int index)
    {
        Index = index;
        OnStoryIndexSet?.Invoke(index);
    }

    /// From a save: nobody is told.
    public void Restore(int index) => Index = index;
}
