namespace Draskel.Client;

/// What lies behind a tab's button.
public class Tab : Component
{
    public Scroll? Scroll { get; init; }

    public void SetScrollTop()
    {
        if (Scroll != null) Scroll.Normalized = new(0, 1);
    }
}

/// One that shows the player's things of a kind.
public class StashTab : Tab
{
    public ItemType ItemType { get; init; }
}
