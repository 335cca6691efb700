using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>A short menu beside an item's tile, for example to inspect or equip the item. Escape or a tap beside the menu closes it.</summary>
public sealed class InventoryItemContextMenu : Component
{
    private const float Width = 248, Row = 64, Gap = 8, Margin = 12;

    public required InventoryItemView InventoryItemView { get; init; }

    private static InventoryHandler Hands => InventoryHandler.Instance!;

    public static InventoryItemContextMenu Open(InventoryItemView tile)
    {
        var menu = new InventoryItemContextMenu { InventoryItemView = tile };
        var ground = (UiRect)(tile.Node.InParents<UIScreen>()?.Node ?? tile.Node.Parent!);
        ground.Add(menu.Build(ground));
        return menu;
    }

    public void Inspect() => Hands.ShowItemDetail(InventoryItemView);
    public void Equip() => Hands.Equip(InventoryItemView);
    public void Rotate() => Hands.Rotate(InventoryItemView);

    public void Upgrade()
    {
        var screen = UIManager.Instance!.GetScreen<UpgradeScreen>()!;
        screen.Setup(InventoryItemView);
        screen.Show();
    }

    private UiRect Build(UiRect ground)
    {
        JuicyButton[] buttons = [.. Buttons()];
        var size = new Vector2(Width, 2 * Margin + buttons.Length * (Row + Gap) - Gap);
        var panel = new UiRect("Panel", Beside(ground, size)) { new Plate { Radius = Theme.Wide } };
        for (var i = 0; i < buttons.Length; i++)
        {
            var y = -Margin - Row / 2 - i * (Row + Gap);
            panel.Add(new UiRect(buttons[i].Caption, At.Top(0, y, Width - 2 * Margin, Row)) { buttons[i] });
        }
        return new("Context menu", At.Full())
        {
            this, new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.Lifted },
            new Button { OtherKey = Key.Escape, TakesRing = false, Clicked = { Hands.HideContextMenu } }, panel,
        };
    }

    private IEnumerable<JuicyButton> Buttons()
    {
        var tile = InventoryItemView;
        var isInGrid = tile is { IsMovable: true, InventoryView: not null };
        yield return Button("Inspect", Key.V, Inspect);
        if (isInGrid && tile.Config.IsEquippable()) yield return Button("Equip", InventoryHandler.IsOutOfDanger ? Key.E : Key.G, Equip);
        if (tile.IsMovable && InventoryHandler.IsOutOfDanger && tile.Config is WeaponConfig) yield return Button("Upgrade", Key.U, Upgrade);
        if (isInGrid && tile.CanRotate() && tile.Config.SizeX != tile.Config.SizeY)
            yield return Button("Rotate", InventoryHandler.TurnKey, Rotate);
    }

    private JuicyButton Button(string caption, Key key, Action action)
    {
        var button = new JuicyButton { Caption = caption, Key = key };
        button.Clicked.Subscribe(this, () =>
        {
            Hands.HideContextMenu();
            if (InventoryItemView.Alive() && InventoryItemView.Holder != null) action();
        });
        return button;
    }

    /// <summary>Places the menu to the right of the tile. If the window ends there, the menu stands to the left.</summary>
    private At Beside(UiRect ground, Vector2 size)
    {
        var place = ground.ToLocal(InventoryItemView.Rectangle.Position);
        var room = ground.Size / 2;
        var half = InventoryItemView.CoveredSize.X / 2;
        var isRoomy = place.X + half + Gap + size.X < room.X - Margin;
        var x = place.X + (half + Gap + size.X / 2) * (isRoomy ? 1 : -1);
        return At.Middle(x, Math.Clamp(place.Y, -room.Y + size.Y / 2 + Margin, room.Y - size.Y / 2 - Margin), size.X, size.Y);
    }

    /// <summary>Closes the menu if the item has left its place, for example because another player has taken it.</summary>
    protected override void OnFrame()
    {
        if (!InventoryItemView.Alive() || InventoryItemView.Holder == null) Hands.HideContextMenu();
    }
}
