namespace Draskel.Client;

public sealed class TabControllerButton : JuicyButton
{
    public Notice<TabControllerButton> OnClick { get; } = new();

    /// The chosen one is orange too, but leads nowhere.
    protected override bool IsNext => false;

    /// Over its neighbours.
    public void Lift(bool isLifted)
    {
        var own = Node.Get<Canvas>() ?? Node.Add<Canvas>();
        (own.OverrideSorting, own.SortingOrder) = (isLifted, SortingOrders.Lifted);
    }

    protected override void OnCreated() => Clicked.Subscribe(this, () => OnClick.Raise(this));
}
