namespace Draskel.Accounts;

/// <summary>How far the player has come. Most requirements look at it.</summary>
public sealed record Progress(Wallet Wallet, Levels Levels, Story Story);

/// <summary>The chapter of the game's story that the player is in.</summary>
public sealed class Story
{
    /// <summary>The number of the last chapter. The story is over then, and every building may open.</summary>
    public const int LastChapter = (int)Chapter.Over;

    /// <summary>All chapters in the order in which players go through them.</summary>
    private static readonly Chapter[] Order =
    [
        Chapter.Arrival, Chapter.Loadout, Chapter.FirstRaid, Chapter.Skills, Chapter.KeyCard, Chapter.NextMap, Chapter.NextRaid,
        Chapter.Shopping, Chapter.Over,
    ];

    public event Action<int>? OnStoryIndexSet;

    /// <summary>The chapter's number.</summary>
    public int Index { get; private set; }
    public Chapter Chapter => (Chapter)Index;

    /// <summary>Where a chapter comes in the story. One that a newer game has added comes last.</summary>
    public static int PlaceOf(Chapter chapter) => Array.IndexOf(Order, chapter) is >= 0 and var place ? place : Order.Length;

    /// <summary>The player is in that chapter or a later one.</summary>
    public bool HasReached(Chapter chapter) => PlaceOf(Chapter) >= PlaceOf(chapter);

    public void Set(int index)
    {
        Index = index;
        OnStoryIndexSet?.Invoke(index);
    }

    /// <summary>Sets the chapter from a save, without an event.</summary>
    public void Restore(int index) => Index = index;
}
