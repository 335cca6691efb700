namespace Draskel.Client;

public sealed class TabControllerButton : JuicyButton
{
    public Notice<TabControllerButton> OnClick { get; } = new();

    /// <summary>False: the chosen tab's button is orange, too, but isn't the one to press next.</summary>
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
