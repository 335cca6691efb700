/*
 * Connects the drone slot to the shared slot code and hands a drone its config before use. If the
 * backpack is full, the worn drone stays and the new one is refused.
 */
namespace Draskel.Simulation;

public partial struct DroneSlot : IEquipmentSlot<DroneSlot>
{
    public static EquipmentSlotType SlotType => EquipmentSlotType.Drone;
    public static ushort Position => 3000;

    public static ref EntityHandle OwnerOf(ref DroneSlot slot) => ref slot.Owner;
    public static ref InventoryItem ItemOf(ref DroneSlot slot) => ref slot.DroneInventoryItem;

    public static void Prepare(Frame frame, EntityHandle owner, ref InventoryItem item)
    {
        if (item.Config.Find(frame) is DroneConfig config) item.Data.Drone.Config = config;
    }
}
