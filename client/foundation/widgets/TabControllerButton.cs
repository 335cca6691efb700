namespace Draskel.Client;

public sealed class TabControllerButton : JuicyButton
{
    public Notice<TabControllerButton> OnClick { get; } = new();

    /// Lifts the chosen one over its neighbours.
    public Canvas Canvas => field ??= Node.Get<Canvas>() ?? Node.Add<Canvas>();

    protected override void OnCreated() => Clicked.Subscribe(this, () => OnClick.Raise(this));
}
