/*
 * Supplies what is special about wearing an outfit, which SlotOrders reaches through
 * IEquipmentSlot. WhyKept returns a text that blocks a change outside the lobby, or null to allow
 * it. Prepare fills in the outfit's data, and TellEquipped sends that data as it stands.
 */
namespace Draskel.Simulation;

public partial struct OutfitSlot : IEquipmentSlot<OutfitSlot>
{
    public static EquipmentSlotType SlotType => EquipmentSlotType.Outfit;
    public static ushort Position => 10000;
    public static bool ClearsRotation => true;
    public static bool DropsOldItem => true;

    /// <summary>Players never lose their outfits in a raid, so they can't give them away there either.</summary>
    public static string? WhyKept(Frame frame, EntityHandle owner, in InventoryItem next) =>
        frame.RuntimeConfig.IsLobby ? null : "Clothes are changed at home";

    public static ref EntityHandle OwnerOf(ref OutfitSlot slot) => ref slot.Owner;
    public static ref InventoryItem ItemOf(ref OutfitSlot slot) => ref slot.OutfitInventoryItem;

    public static void Prepare(Frame frame, EntityHandle owner, ref InventoryItem item)
    {
        // The owner is set even if the config isn't found or is of another kind. The outfit then
        // keeps the Config it had.
        item.Data.Outfit.Owner = owner;
        if (item.Config.Find(frame) is OutfitConfig config) item.Data.Outfit.Config = config;
    }

    public static void TellEquipped(Frame frame, EntityHandle owner, ref InventoryItem item)
    {
        frame.Events.OutfitEquipped(owner, item.Data.Outfit);
    }

    public static void TellEmptied(Frame frame, EntityHandle owner)
    {
        frame.Events.OutfitUnequipped(owner, default);
    }
}
