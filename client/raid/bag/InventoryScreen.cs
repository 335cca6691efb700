using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// What the player carries, beside the box that he looks into. Pressing an item moves it to the other side, wears it or drops it.
public sealed class InventoryScreen : UIScreen
{
    const int FramesBetweenItems = 8;

    readonly ItemGridView own = new(), other = new();
    readonly Text otherTitle = new() { Value = "In the box", Style = Theme.Title, Align = Corner.Left };
    UiRect otherPanel = null!;
    bool takesAll;

    /// What is shown beside the backpack.
    public EntityHandle _otherInventory { get; set; }
    public override bool CanClose => true;

    public static UiRect Build()
    {
        var content = new UiRect("Bags", At.Middle(0, 0, 1400, 760));
        var screen = new InventoryScreen { _content = content, _overlay = new(), CurrencyDisplay = TypeCurrencyDisplay.None };
        screen.own.Chosen.Subscribe(screen, screen.Use);
        screen.other.Chosen.Subscribe(screen, screen.Take);
        var close = new JuicyButton { Icon = Icon.Cross, Style = ButtonStyle.Tool };
        close.Clicked.Subscribe(screen, screen.Hide);
        var all = new JuicyButton { Caption = "Take everything", Style = ButtonStyle.Next, Key = "F" };
        all.Clicked.Subscribe(screen, () => screen.takesAll = true);
        content.Add(new UiRect("Backpack", At.Left(340, 0, 660, 760))
        {
            new Plate(),
            new UiRect("Title", At.TopLeft(220, -56, 380, 60)) { new Text { Value = "Backpack", Style = Theme.Title, Align = Corner.Left } },
            new UiRect("Close", At.TopRight(-58, -54, 72, 64)) { close },
            new UiRect("Cells", At.Full(30, 112, 30, 60)) { screen.own },
            new UiRect("Hint", At.Bottom(0, 34, 600, 40)) { new Text { Value = "Press an item to wear it, or to drop it", Style = Theme.Caption, Color = Theme.Muted } },
        });
        content.Add(screen.otherPanel = new UiRect("Box", At.Right(-340, 0, 660, 760))
        {
            new Plate(),
            new UiRect("Title", At.TopLeft(220, -56, 380, 60)) { screen.otherTitle },
            new UiRect("Cells", At.Full(30, 112, 30, 130)) { screen.other },
            new UiRect("All", At.Bottom(0, 72, 420, 72)) { all },
        });
        return Frame("Inventory", screen);
    }

    public override void OnShow()
    {
        own.Owner = Q.Me;
        other.Owner = _otherInventory;
        otherPanel.Active = !_otherInventory.IsNone;
        takesAll = false;
    }

    /// Others may use the box now.
    public override void OnHide()
    {
        if (!_otherInventory.IsNone) MultiplayerManager.Send(new StopInteractingCommand { Interactable = _otherInventory });
        _otherInventory = EntityHandle.None;
    }

    /// Whoever walks away doesn't look into the box any more.
    protected override void OnFrame()
    {
        if (!Q.IsPlaying || !Q.FP.Exists(Q.Me)) Hide();
        else if (!_otherInventory.IsNone && Surroundings.Instance?.IsNear(_otherInventory) != true) Hide();
        else if (Keys.Down(Key.F)) takesAll = !_otherInventory.IsNone;
        if (takesAll && Clock.Frame % FramesBetweenItems == 0) TakeNext();
    }

    /// One after the other: what was taken makes no room for itself twice. It ends with the last one that fits.
    void TakeNext()
    {
        if (Loot.Next(Q.FP, Q.Me, _otherInventory) is { } move)
        {
            MultiplayerManager.Send(move);
            Sounds.Play("ui.drop.small");
            return;
        }
        takesAll = false;
        if (Q.FP.Heap.List(Q.FP.Ref<Inventory>(_otherInventory).InventoryItems).Count == 0) Hide();
        else UIManager.Toast("Backpack full");
    }

    void Take(InventoryItem item)
    {
        if (!Q.FP.Ref<Inventory>(Q.Me).CanAddItem(Q.FP, item, out var x, out var y) || x < 0)
        {
            UIManager.Toast("Backpack full");
            return;
        }
        MultiplayerManager.Send(new MoveInventoryItemCommand { SourceInventory = _otherInventory, TargetInventory = Q.Me, InstanceID = item.InstanceID, EndX = x, EndY = y });
    }

    void Use(InventoryItem item)
    {
        if (ItemRecord.ConfigOf(item)?.IsEquipable() == true && PlayerDataManager.Instance!.LoadoutInfo.CanEquipItem(item, out var slot))
            MultiplayerManager.Send(new EquipInventoryItemCommand { SourceInventory = Q.Me, InstanceID = item.InstanceID, SlotType = slot, Owner = Q.Me });
        else MultiplayerManager.Send(new DropInventoryItemCommand { SourceInventory = Q.Me, InstanceID = item.InstanceID });
    }
}
