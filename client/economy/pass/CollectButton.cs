namespace Draskel.Client;

/// <summary>Collects a reward. Keys press the first of all these buttons that are visible.</summary>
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
