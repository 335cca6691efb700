namespace Draskel.Client;

/// <summary>A button that collects a reward. If several are visible, a key presses the first of them.</summary>
internal sealed class CollectButton : JuicyButton
{
    public CollectButton()
    {
        Caption = "Collect";
        Style = Engine.Widgets.ButtonStyle.Next;
    }

    public bool IsFirst { get; set; }
    protected override bool IsNext => IsFirst;
}
