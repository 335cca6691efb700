namespace Draskel.Client;

// Moves items without a drag: by a double click, by a button, or all at once.
public sealed partial class InventoryHandler
{
    /// <summary>The slots into which a double click may put items. Slots that are shown for comparison aren't among them: the player has to drop items there,
    /// or to press "Equip".</summary>
    private IEnumerable<EquipmentSlotType> ShownSlots =>
        _equipmentSlots.Where(static slot => slot.Node.InParents<PlayerLoadoutView>() is not { IsForComparison: true })
            .Select(static slot => slot.SlotType);

    /// <summary>The grids to which items may go without a drag. The stash's overflow isn't among them, since the player can scrap everything in it with one
    /// press.</summary>
    private IEnumerable<InventoryView> OpenGrids =>
        _inventoryViews.Where(static view => view.IsInteractable && view.ClientInventory != PlayerDataManager.Instance!.Stash.Overflow);

    /// <summary>Sends all items at once: a player who closes the box in the next moment gets them all.</summary>
    public void TakeAll(InventoryView view)
    {
        foreach (var tile in view.InventoryItemViews.ToArray())
            if (tile.Holder != null) TryAutoTransfer(tile);
    }

    /// <summary>Moves the item to where it most likely belongs. False: nothing has moved.</summary>
    public bool TryAutoTransfer(InventoryItemView tile)
    {
        if (tile.Holder == null || !Q.IsRunning) return false;
        SelectedItemOriginRotation = tile.InventoryItem.IsRotated;
        if (!tile.IsDiscovered)
        {
            Refuse(tile);
            return false;
        }
        var move = Rules.Transfer(tile.InventoryItem, PlaceOf(tile), ShownSlots, [.. OpenGrids.Select(static view => PlaceIn(view))]);
        return Execute(tile, move.IsRefused && _equipmentSlots.Count == 0 ? PutOn(tile) : move);
    }

    /// <summary>Puts the item into the slot where it fits. The item that was worn there goes to the new one's cells, or to any others with room.</summary>
    public void Equip(InventoryItemView tile)
    {
        if (tile.Holder == null) return;
        SelectedItemOriginRotation = tile.InventoryItem.IsRotated;
        Execute(tile, PutOn(tile));
    }

    private ItemMoveResult PutOn(InventoryItemView tile)
    {
        var item = tile.InventoryItem;
        var place = PlaceOf(tile);
        var type = tile.Config.ItemType;
        var shown = _equipmentSlots.Select(static slot => slot.SlotType);
        var move = Rules.SlotFor(type, shown) is { } slot ? Exchange(slot) : Rules.EquipFree(item, place);

        // No slots are shown beside the stash's overflow. An item from there can be put on all the same, in exchange for the worn one.
        if (!move.IsRefused || _equipmentSlots.Count > 0) return move;
        return Rules.SlotFor(type, LoadoutSlot.All.Select(static known => known.Slot)) is { } hidden ? Exchange(hidden) : move;

        ItemMoveResult Exchange(EquipmentSlotType slot) => Rules.Equip(item, place, slot, isAnywhere: true);
    }

    private IEnumerable<ItemPlace> OtherGrids(InventoryItemView tile) =>
        OpenGrids.Where(view => view != tile.Holder).Select(static view => PlaceIn(view));

    private void SendAway(InventoryItemView tile)
    {
        if (tile.Holder == null) return;
        SelectedItemOriginRotation = tile.InventoryItem.IsRotated;
        var move = tile.EquipmentSlotView == null
            ? Rules.Send(tile.InventoryItem, PlaceOf(tile), [.. OtherGrids(tile)])
            : Rules.Transfer(tile.InventoryItem, PlaceOf(tile), [], [.. OtherGrids(tile)]);
        Execute(tile, move);
    }

    private void Scrap(InventoryItemView tile)
    {
        var move = Rules.Scrap(tile.InventoryItem, PlaceOf(tile));
        if (move.IsRefused || !Upgrades.IsDear(tile.InventoryItem))
        {
            Execute(tile, move);
            return;
        }
        tile.Return();
        var warning = $"You get {Upgrades.ScrapValueOf(tile.InventoryItem)} scraps for it. It won't come back.";
        DialogScreen.Show(DialogScreen.DialogType.Warning, $"Scrap {tile.ItemView!.Name}?", warning,
            Confirm, static () => { }, "Scrap", "Keep", okCosts: true);

        void Confirm()
        {
            if (tile.Alive() && tile.Holder != null) Execute(tile, Rules.Scrap(tile.InventoryItem, PlaceOf(tile)));
        }
    }

    /// <summary>Turns the item by a quarter where it lies. If there is no room for that, it turns back.</summary>
    public void Rotate(InventoryItemView tile)
    {
        if (tile.InventoryView == null || !tile.CanRotate()) return;
        SelectedItemOriginRotation = tile.InventoryItem.IsRotated;
        tile.Rotate(animated: true);
        Execute(tile, Rules.Release(tile.InventoryItem, PlaceOf(tile), new(null, PlaceOf(tile), null), isTurned: true, canDrop: false));
    }

    /// <summary>Buys the item's next level. False: the player doesn't have enough scraps, and a message says so.</summary>
    public static bool TryUpgrade(InventoryItemView tile)
    {
        if (tile.Holder == null || Upgrades.CostOf(tile.InventoryItem) is not { } cost) return true;
        if (ResourceManager.Instance!.Scraps.CanRemove(cost))
        {
            Upgrade(tile, cost);
            return true;
        }
        ResourceManager.Instance.Refuse(new Price(ResourceManager.Instance.Scraps.ResourceData, cost));
        UIManager.Toast("Not enough scraps to upgrade");
        return false;
    }

    private static void Upgrade(InventoryItemView tile, int cost)
    {
        if (!PlayerDataManager.Instance!.Belongings.Execute(Rules.Upgrade(tile.InventoryItem, PlaceOf(tile)))) return;
        ResourceManager.Instance!.Scraps.TryRemove(cost);
        SaveManager.Instance?.TrySave();
        Tracking.TrackEvent("HQ_Loadout_item_upgraded", new() { ["item_name"] = tile.ItemView!.Name, ["nb_scraps"] = cost });
        Sounds.Play("ui.level_up");
    }
}
