namespace Draskel.Client;

/// What lies behind a tab's button.
public class Tab : Component
{
    public Scroll? Scroll { get; init; }

    /// Also when it was shown already.
    public virtual void OnChosen() { }

    public void SetScrollTop()
    {
        if (Scroll != null) Scroll.Normalized = new(0, 1);
    }
}
