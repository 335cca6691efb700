namespace Draskel.Simulation;

public static class ItemTypes
{
    extension(ItemType type)
    {
        /// <summary>Whether players keep such items in their stash. At home, all others turn into money, or are gone.</summary>
        public bool LiesAtHome => type is ItemType.Weapon or ItemType.Armor or ItemType.Passive or ItemType.QuickActionItem
            or ItemType.Outfit or ItemType.Utility;
    }
}
