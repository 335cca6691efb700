namespace Draskel.Client;

public sealed class TabControllerButton : JuicyButton
{
    public Notice<TabControllerButton> OnClick { get; } = new();

    /// Over its neighbours. Orders count among all canvases, so it takes the next one after that of its screen.
    public void Lift(bool isLifted)
    {
        var (own, around) = (Node.Get<Canvas>() ?? Node.Add<Canvas>(), Node.Parent?.InParents<Canvas>());
        (own.OverrideSorting, own.SortingOrder) = (isLifted, (around?.SortingOrder ?? Orders.Screens) + 1);
    }

    protected override void OnCreated() => Clicked.Subscribe(this, () => OnClick.Raise(this));
}
