namespace Draskel.Simulation;

public partial struct DroneSlot : IEquipmentSlot<DroneSlot>
{
    public static EquipmentSlotType SlotType => EquipmentSlotType.Drone;
    public static ushort Position => 3000;

    public static ref EntityHandle OwnerOf(ref DroneSlot slot) => ref slot.Owner;
    public static ref InventoryItem ItemOf(ref DroneSlot slot) => ref slot.DroneInventoryItem;
}
