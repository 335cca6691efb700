namespace Draskel.Accounts;

/// What a raid has made of its player. Its frame may be another machine's: nothing counts that no rule can have written, and what raids
/// don't change isn't read from it at all.
public static class Haul
{
    public static int GoldOf(Frame frame, EntityHandle player) =>
        frame.TryGet(player, out PlayerLink link) ? Math.Clamp(link.Gold, 0, PlayerLink.MostGold) : 0;

    /// `outfit`: his own.
    internal static void Check(Frame frame, LoadoutInfo loadout, List<InventoryItem> loose, in InventoryItem outfit)
    {
        foreach (var slot in LoadoutSlot.All)
        {
            var item = Luggage.Admit(frame, loadout[slot.Slot]);
            loadout[slot.Slot] = item.IsNull() ? default : item with { Type = slot.ItemType };
        }

        loadout[EquipmentSlotType.Outfit] = outfit;
        loadout.backpack = [.. Admit(loadout.backpack)];
        InventoryItem[] inPocket = [.. Admit(loose)];
        loose.Clear();
        loose.AddRange(inPocket);

        IEnumerable<InventoryItem> Admit(IEnumerable<InventoryItem> items) =>
            items.Select(item => Luggage.Admit(frame, item)).Where(static item => !item.IsNull());
    }
}
