namespace Draskel.Client;

/// The page that a tab's button shows.
public class Tab : Component
{
    public Scroll? Scroll { get; init; }

    /// Called when the player chooses this tab, even if it is shown already.
    public virtual void OnChosen() { }

    public void SetScrollTop()
    {
        if (Scroll != null) Scroll.Normalized = new(0, 1);
    }
}
