namespace Draskel.Client;

/// <summary>The page that a tab's button shows.</summary>
public class Tab : Component
{
    public ScrollArea? Scroll { get; init; }

    /// <summary>Called when the player chooses this tab, even if it is shown already.</summary>
    public virtual void OnChosen() { }

    public void SetScrollTop()
    {
        if (Scroll != null) Scroll.Normalized = new(0, 1);
    }
}
