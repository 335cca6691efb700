namespace Draskel.Client;

public sealed class TabControllerButton : JuicyButton
{
    public Notice<TabControllerButton> OnClick { get; } = new();

    /// <summary>False, so that F doesn't press this button. The chosen tab's button is orange, as the button that the player should press next usually is, but
    /// its tab is already shown.</summary>
    protected override bool IsNext => false;

    /// <summary>Draws the button above its neighbours.</summary>
    public void Lift(bool isLifted)
    {
        var own = Node.Get<Canvas>() ?? Node.Add<Canvas>();
        own.OverrideSorting = isLifted;
        own.SortingOrder = SortingOrders.Lifted;
    }

    protected override void OnCreated() => Clicked.Subscribe(this, () => OnClick.Raise(this));
}
