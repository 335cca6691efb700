using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

public sealed partial class InventoryScreen
{
    const float PanelWidth = 640, PanelHeight = 780, Beside = 332;

    readonly Text itemName = new() { Style = Theme.Label, Align = Corner.Left, Wraps = false };
    readonly Text itemText = new() { Style = Theme.Caption, Color = Theme.Muted, Align = Corner.TopLeft };
    readonly JuicyButton wear = new() { Caption = "Equip", Style = ButtonStyle.Own };
    readonly JuicyButton drop = new() { Caption = "Drop", Icon = Icon.Trash };
    UiRect ownPanel = null!, otherPanel = null!;

    public static UiRect Build()
    {
        var screen = new InventoryScreen
        {
            _content = new("Bags", At.Full()), _overlay = new(), CurrencyDisplay = TypeCurrencyDisplay.None,
        };
        screen._content.Add(screen.ownPanel = screen.BuildBackpack());
        screen._content.Add(screen.otherPanel = screen.BuildBox());
        return Frame("Inventory", screen);
    }

    /// Alone, the backpack stands in the middle.
    public void Arrange(bool withBox) => (otherPanel.Active, ownPanel.Anchored) = (withBox, new(withBox ? -Beside : 0, 0));

    static UiRect Panel(string title, float x) => new(title, At.Middle(x, 0, PanelWidth, PanelHeight))
    {
        new Plate(), HudParts.Drawing((paint, area) => Heading.Draw(paint, new Vector2(area.X + 24, area.Y + 42), title)),
    };

    UiRect BuildBackpack()
    {
        var close = new JuicyButton { Icon = Icon.Cross, Style = ButtonStyle.Tool, Key = Key.Tab };
        close.Clicked.Subscribe(this, Hide);
        wear.Clicked.Subscribe(this, Wear);
        drop.Clicked.Subscribe(this, Drop);
        Own.Chosen.Subscribe(this, item => Own.Marked = item.InstanceID);
        var panel = Panel("Backpack", -Beside);
        panel.Add(new UiRect("Close", At.TopRight(-54, -46, 64, 64)) { close });
        panel.Add(new UiRect("Cells", At.Full(20, 86, 20, 244)) { Own });
        panel.Add(new UiRect("Item", At.Bottom(0, 168, 592, 124))
        {
            new Plate(Ground.Field),
            new UiRect("Name", At.Full(20, 10, 20, 74)) { itemName }, new UiRect("Description", At.Full(20, 52, 20, 8)) { itemText },
        });
        panel.Add(new UiRect("Equip", At.Bottom(-152, 56, 288, 72)) { wear });
        panel.Add(new UiRect("Drop", At.Bottom(152, 56, 288, 72)) { drop });
        return panel;
    }

    UiRect BuildBox()
    {
        var all = new JuicyButton { Caption = "Take everything", Style = ButtonStyle.Next };
        all.Clicked.Subscribe(this, () => takesAll = true);
        Other.Chosen.Subscribe(this, item =>
        {
            if (!TryTake(item)) UIManager.Toast("Backpack full");
        });
        var panel = Panel("In the box", Beside);
        panel.Add(new UiRect("Cells", At.Full(20, 86, 20, 94)) { Other });
        panel.Add(new UiRect("All", At.Bottom(0, 52, 592, 72)) { all });
        return panel;
    }

    void Describe(InventoryItem? item)
    {
        var config = item is { } chosen ? ItemRecord.ConfigOf(chosen) : null;
        var view = config == null ? null : ItemManager.GetItem(config.ID);
        itemName.Value = view?.Name ?? (Own.Count == 0 ? "Nothing in here yet" : "Choose an item");
        itemText.Value = view?.Description ?? "What you carry out is yours to keep.";
        itemName.Color = config == null ? Theme.Text : ((RarityLook)(int)config.Rarity).Text();
        (wear.Interactable, drop.Interactable) = (config != null && LoadoutSlot.For(config.ItemType).Any(), view is { IsDroppable: true });
    }
}
