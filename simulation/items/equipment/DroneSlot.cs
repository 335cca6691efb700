namespace Draskel.Simulation;

public partial struct DroneSlot : IEquipmentSlot<DroneSlot>
{
    public static EquipmentSlotType SlotType => EquipmentSlotType.Drone;
    public static ushort Position => 3000;
    public static bool ClearsRotation => false;
    public static bool DropsOldItem => false;
    public static bool IsWornWhileDropped => false;

    public static ref EntityHandle OwnerOf(ref DroneSlot slot) => ref slot.Owner;
    public static ref InventoryItem ItemOf(ref DroneSlot slot) => ref slot.DroneInventoryItem;

    public static void Prepare(Frame frame, EntityHandle owner, ref InventoryItem item) { }

    public static void Finish(Frame frame, EntityHandle owner, ref InventoryItem item) { }

    public static void TellEquipped(Frame frame, EntityHandle owner, ref InventoryItem item) { }

    public static void TellUnequipped(Frame frame, EntityHandle owner, InventoryItem item, bool replaced) { }

    public static void TellEmptied(Frame frame, EntityHandle owner) { }
}
