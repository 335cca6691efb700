namespace Draskel.Accounts;

/// How far the player has come: what all requirements look at.
public sealed record Progress(Wallet Wallet, Levels Levels, Story Story);

/// The chapter of the game's story that the player is in.
public sealed class Story
{
    /// The story is over, and every building may open.
    public const int LastChapter = (int)Chapter.Over;

    /// All chapters in the order in which players go through them.
    private static readonly Chapter[] Order =
    [
        Chapter.Arrival, Chapter.Loadout, Chapter.FirstRaid, Chapter.Skills, Chapter.KeyCard, Chapter.NextMap, Chapter.NextRaid,
        Chapter.Shopping, Chapter.Over,
    ];

    public event Action<int>? OnStoryIndexSet;

    /// The chapter's number.
    public int Index { get; private set; }
    public Chapter Chapter => (Chapter)Index;

    /// Where a chapter comes in the story. One that a newer game has added comes last.
    public static int PlaceOf(Chapter chapter) => Array.IndexOf(Order, chapter) is >= 0 and var place ? place : Order.Length;

    /// The player is in that chapter or a later one.
    public bool HasReached(Chapter chapter) => PlaceOf(Chapter) >= PlaceOf(chapter);

    public void Set(int index)
    {
        Index = index;
        OnStoryIndexSet?.Invoke(index);
    }

    /// Sets the chapter from a save, without an event.
    public void Restore(int index) => Index = index;
}
