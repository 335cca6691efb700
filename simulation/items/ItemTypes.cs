namespace Draskel.Simulation;

public static class ItemTypes
{
    extension(ItemType type)
    {
        /// Has its place in every player's stash, so he may bring it from there. At home all else turns into money, or is gone.
        public bool LiesAtHome => type is ItemType.Weapon or ItemType.Armor or ItemType.Passive or ItemType.QuickActionItem
            or ItemType.Outfit or ItemType.Utility;
    }
}
