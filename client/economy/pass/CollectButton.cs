namespace Draskel.Client;

/// Of all that wait, the keys take the first.
sealed class CollectButton : JuicyButton
{
    public CollectButton() => (Caption, Style) = ("Collect", Engine.Widgets.ButtonStyle.Next);

    public bool IsFirst { get; set; }
    protected override bool IsNext => IsFirst;
}
