namespace Draskel.Client;

/// Collects a reward. Keys press the first of all these buttons that are visible.
sealed class CollectButton : JuicyButton
{
    public CollectButton()
    {
        Caption = "Collect";
        Style = Engine.Widgets.ButtonStyle.Next;
    }

    public bool IsFirst { get; set; }
    protected override bool IsNext => IsFirst;
}
