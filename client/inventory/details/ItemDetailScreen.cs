namespace Draskel.Client;

/// <summary>Shows an item that has no tile of its own, such as a reward of the battle pass.</summary>
public sealed class ItemDetailScreen : UIScreen
{
    private readonly ItemShowcase _itemDetailView = new(At.Middle(0, -36, ItemShowcase.Width, ItemShowcase.Height));

    public override bool CanClose => true;

    public static UiRect Build()
    {
        ItemDetailScreen screen = null!;
        screen = new()
        {
            Content = Panels.Titled("A closer look", ItemShowcase.Width + 2 * Panels.Margin, 600, () => screen.Hide()),
            Overlay = new(),
        };
        screen.Content.Add(screen._itemDetailView.Node);
        return Frame("Item", screen);
    }

    public override void InitScreen() => ItemDetailView.OnCloserLook.Subscribe(this, item =>
    {
        _itemDetailView.Show(item);
        Show();
    });

    public override void OnShow() { }
    public override void OnHide() { }
}
