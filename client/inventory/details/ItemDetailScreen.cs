namespace Draskel.Client;

/// <summary>Shows an item that the player doesn't have yet, such as a reward to come.</summary>
public sealed class ItemDetailScreen : UIScreen
{
    readonly ItemShowcase _itemDetailView = new(At.Middle(0, -36, ItemShowcase.Width, ItemShowcase.Height));

    public override bool CanClose => true;

    public static UiRect Build()
    {
        ItemDetailScreen screen = null!;
        screen = new()
        {
            _content = Panels.Titled("A closer look", ItemShowcase.Width + 2 * Panels.Margin, 600, () => screen.Hide()),
            _overlay = new(),
        };
        screen._content.Add(screen._itemDetailView.Node);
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
