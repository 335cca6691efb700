namespace Draskel.Simulation;

/// Dresses a new character with what its player brought.
internal static class PlayerEquipment
{
    public static void Equip(Frame frame, EntityHandle character, RuntimePlayer data)
    {
        // Before the backpack is filled: the skills may give it the rows that its items need.
        if (frame.Has<PlayerCharacter>(character)) ApplyLooks(frame, character, data);

        if (Take(frame, data.weapon, out var weapon) && frame.Has<WeaponSlot>(character))
            frame.Ref<WeaponSlot>(character).Set(frame, weapon, sendEvents: false);
        if (Take(frame, data.armor, out var armor) && frame.Has<ArmorSlot>(character))
            frame.Ref<ArmorSlot>(character).Set(frame, armor, sendEvents: false);
    }

    private static bool Take(Frame frame, InventoryItem brought, out InventoryItem item)
    {
        item = brought;
        return false;
    }

    private static void ApplyLooks(Frame frame, EntityHandle character, RuntimePlayer data) { }
}
