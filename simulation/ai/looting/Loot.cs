namespace Draskel.Simulation;

/// What agents think of the things that lie about.
internal static class Loot
{
    public static bool HasWeaponInHand(this Frame frame, EntityHandle entity) =>
        frame.Has<WeaponSlot>(entity) && !frame.Ref<WeaponSlot>(entity).WeaponInventoryItem.IsNull();

    public static bool IsWeapon(Frame frame, EntityHandle pickable) =>
        frame.Ref<Pickable>(pickable).InventoryItem.Data.Kind == ItemData.WEAPON;

    /// A coin that can be walked to.
    public static bool IsCoin(Frame frame, EntityHandle pickable) =>
        frame.Ref<Pickable>(pickable).Config.Find(frame) is CoinPickableConfig && IsReachable(frame, pickable);

    public static bool IsReachable(Frame frame, EntityHandle thing) => frame.IsOpenGround(frame.Ref<Transform3D>(thing).Position);

    /// The searcher's backpack has room for it. Those without a backpack aren't choosy.
    public static bool Fits(Frame frame, EntityHandle pickable, EntityHandle searcher) =>
        !frame.Has<Inventory>(searcher) || frame.Ref<Inventory>(searcher).CanAddItem(frame, frame.Ref<Pickable>(pickable).InventoryItem, out _, out _);

    /// Who holds a weapon leaves others alone.
    public static bool IsWanted(Frame frame, EntityHandle pickable, EntityHandle searcher) =>
        !(IsWeapon(frame, pickable) && frame.HasWeaponInHand(searcher)) && IsReachable(frame, pickable);

    public static bool HasItems(Frame frame, EntityHandle container) =>
        frame.Has<Inventory>(container) && frame.Heap.List(frame.Ref<Inventory>(container).InventoryItems).Count > 0;

    /// Full, and nobody is at it or has had it to himself.
    public static bool IsLootable(Frame frame, EntityHandle container)
    {
        if (!HasItems(frame, container) || !frame.Has<Interactable>(container)) return false;
        ref var box = ref frame.Ref<Container>(container);
        return !(box.isSolo && box.alreadyOpen) && frame.Ref<Interactable>(container).User.IsNone;
    }

    public static bool IsSupplyDrop(Frame frame, EntityHandle container) =>
        IsLootable(frame, container)
        && frame.Ref<Interactable>(container).Config.Find(frame) is ItemContainerInteractableConfig { Type: ItemContainerInteractableConfig.ContainerType.DROP };
}
