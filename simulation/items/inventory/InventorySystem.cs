namespace Draskel.Simulation;

/// Gives grids and slots to their owners, and does what players ask for in their backpacks.
public sealed class InventorySystem : FreeSystem,
    IAdded<Inventory>, IAdded<WeaponSlot>, IAdded<ArmorSlot>, IAdded<DroneSlot>, IAdded<OutfitSlot>,
    IAdded<PassiveItemSlot_1>, IAdded<PassiveItemSlot_2>, IAdded<QuickActionItemSlot_1>, IAdded<QuickActionItemSlot_2>
{
    public override void Update(Frame frame) { }

    public void OnAdded(Frame frame, EntityHandle entity, ref Inventory inventory) => inventory.Init(frame, entity);
    public void OnAdded(Frame frame, EntityHandle entity, ref WeaponSlot slot) => slot.Owner = entity;
    public void OnAdded(Frame frame, EntityHandle entity, ref ArmorSlot slot) => slot.Owner = entity;
    public void OnAdded(Frame frame, EntityHandle entity, ref DroneSlot slot) => slot.Owner = entity;
    public void OnAdded(Frame frame, EntityHandle entity, ref OutfitSlot slot) => slot.Owner = entity;
    public void OnAdded(Frame frame, EntityHandle entity, ref PassiveItemSlot_1 slot) => slot.Owner = entity;
    public void OnAdded(Frame frame, EntityHandle entity, ref PassiveItemSlot_2 slot) => slot.Owner = entity;
    public void OnAdded(Frame frame, EntityHandle entity, ref QuickActionItemSlot_1 slot) => slot.Owner = entity;
    public void OnAdded(Frame frame, EntityHandle entity, ref QuickActionItemSlot_2 slot) => slot.Owner = entity;
}
