namespace Draskel.Client;

/// Moves without a drag: double clicks, buttons, and everything at once.
public sealed partial class InventoryHandler
{
    const float SecondsBetweenItems = .08f;

    /// Slots that are shown to compare only take what is dropped on them.
    IEnumerable<EquipmentSlotType> ShownSlots =>
        _equipmentSlots.Where(static slot => slot.Node.InParents<PlayerLoadoutView>() is not { IsForComparison: true }).Select(static slot => slot.SlotType);

    /// Those that are more than pictures. What the stash has no room for is scrapped all at once: nothing goes there by itself.
    IEnumerable<InventoryView> OpenGrids =>
        _inventoryViews.Where(static view => view.IsInteractable && view.ClientInventory != PlayerDataManager.Instance!.Stash.Overflow);

    public void TakeAll(InventoryView view) => Run(TakeAll([.. view.InventoryItemViews]));

    /// To where it most likely belongs.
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
        return Carry(tile, move.IsRefused && _equipmentSlots.Count == 0 ? PutOn(tile) : move);
    }

    /// Into the slot that takes it. What is worn there goes where the item was, or where else there is room.
    public void Equip(InventoryItemView tile)
    {
        if (tile.Holder == null) return;
        SelectedItemOriginRotation = tile.InventoryItem.IsRotated;
        Carry(tile, PutOn(tile));
    }

    ItemMove PutOn(InventoryItemView tile)
    {
        var (item, place) = (tile.InventoryItem, PlaceOf(tile));
        var type = tile.Config.ItemType;
        var move = Rules.SlotFor(type, _equipmentSlots.Select(static slot => slot.SlotType)) is { } slot ? Exchange(slot) : Rules.EquipFree(item, place);

        // Beside what the stash has no room for, no slot is shown. What is worn may lie there instead.
        return move.IsRefused && _equipmentSlots.Count == 0
            && Rules.SlotFor(type, LoadoutSlot.All.Select(static known => known.Slot)) is { } hidden ? Exchange(hidden) : move;

        ItemMove Exchange(EquipmentSlotType slot) => Rules.Equip(item, place, slot, isAnywhere: true);
    }

    IEnumerable<ItemPlace> OtherGrids(InventoryItemView tile) =>
        OpenGrids.Where(view => view != tile.Holder).Select(static view => PlaceIn(view));

    void SendAway(InventoryItemView tile)
    {
        if (tile.Holder == null) return;
        SelectedItemOriginRotation = tile.InventoryItem.IsRotated;
        var item = tile.EquipmentSlotView == null
            ? Rules.Send(tile.InventoryItem, PlaceOf(tile), [.. OtherGrids(tile)])
            : Rules.Transfer(tile.InventoryItem, PlaceOf(tile), [], [.. OtherGrids(tile)]);
        Carry(tile, item);
    }

    void Scrap(InventoryItemView tile)
    {
        if (Rules.Scrap(tile.InventoryItem, PlaceOf(tile)) is var move && (move.IsRefused || !Upgrades.IsDear(tile.InventoryItem)))
        {
            Carry(tile, move);
            return;
        }
        tile.Return();
        DialogScreen.Show(DialogScreen.DialogType.Warning, $"Scrap {tile.ItemView!.Name}?",
            $"You get {Upgrades.ScrapValueOf(tile.InventoryItem)} scraps for it. It won't come back.", Confirm, static () => { }, "Scrap", "Keep", okCosts: true);

        void Confirm()
        {
            if (tile.Alive() && tile.Holder != null) Carry(tile, Rules.Scrap(tile.InventoryItem, PlaceOf(tile)));
        }
    }

    /// By a quarter, on its own cells. It turns back where there is no room for that.
    public void Rotate(InventoryItemView tile)
    {
        if (tile.InventoryView == null || !tile.CanRotate()) return;
        SelectedItemOriginRotation = tile.InventoryItem.IsRotated;
        tile.Rotate(animated: true);
        Carry(tile, Rules.Release(tile.InventoryItem, PlaceOf(tile), new(null, PlaceOf(tile), null), isTurned: true, canDrop: false));
    }

    /// False, and the player is told, when he hasn't got enough scraps.
    public static bool TryUpgrade(InventoryItemView tile)
    {
        if (tile.Holder == null || Upgrades.CostOf(tile.InventoryItem) is not { } cost) return true;
        if (ResourceManager.Instance!.scraps.CanRemove(cost))
        {
            Upgrade(tile, cost);
            return true;
        }
        ResourceManager.Instance.Refuse(new Price(ResourceManager.Instance.scraps.resourceData, cost));
        UIManager.Toast("Not enough scraps to upgrade");
        return false;
    }

    static void Upgrade(InventoryItemView tile, int cost)
    {
        if (!PlayerDataManager.Instance!.Belongings.Carry(Rules.Upgrade(tile.InventoryItem, PlaceOf(tile)))) return;
        ResourceManager.Instance!.scraps.TryRemove(cost);
        SaveManager.Instance?.TrySave();
        Tracking.TrackEvent("HQ_Loadout_item_upgraded", new() { ["item_name"] = tile.ItemView!.Name, ["nb_scraps"] = cost });
        Sounds.Play("ui.level_up");
    }

    /// One after the other: what was taken makes no room for itself twice. It goes on without its screen.
    IEnumerator<Wait> TakeAll(InventoryItemView[] tiles)
    {
        foreach (var tile in tiles)
        {
            if (tile.Alive() && tile.Holder != null) TryAutoTransfer(tile);
            yield return Wait.Seconds(SecondsBetweenItems);
        }
    }
}
