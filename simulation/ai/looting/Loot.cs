namespace Draskel.Simulation;

/// What agents think of the things that lie about.
internal static class Loot
{
    private static readonly Fixed FarthestFromGround = Fixed.Ratio(3, 2);

    public static bool HasWeaponInHand(this Frame frame, EntityHandle entity) =>
        frame.Has<WeaponSlot>(entity) && !frame.Ref<WeaponSlot>(entity).WeaponInventoryItem.IsNull();

    public static bool IsWeapon(Frame frame, EntityHandle pickable) =>
        frame.Ref<Pickable>(pickable).InventoryItem.Data.Kind == ItemData.WEAPON;

    /// A coin that can be walked to.
    public static bool IsCoin(Frame frame, EntityHandle pickable) =>
        frame.Ref<Pickable>(pickable).Config.Find(frame) is CoinPickableConfig && IsReachable(frame, pickable);

    public static bool IsReachable(Frame frame, EntityHandle thing) => frame.IsOpenGround(frame.Ref<Transform3D>(thing).Position);

    /// Boxes stand in holes of the mesh.
    private static bool IsBesideOpenGround(Frame frame, EntityHandle container)
    {
        var place = frame.Ref<Transform3D>(container).Position;
        return frame.FindAsset<NavMesh>(frame.FindNavMesh()) is { } mesh
            && mesh.TryFindNearest(place, out var ground, NavMesh.NoRegion) && Targeting.IsWithin(ground, place, FarthestFromGround);
    }

    /// The searcher's backpack has room for it. Those without a backpack aren't choosy.
    public static bool Fits(Frame frame, EntityHandle pickable, EntityHandle searcher) =>
        !frame.Has<Inventory>(searcher) || frame.Ref<Inventory>(searcher).CanAddItem(frame, frame.Ref<Pickable>(pickable).InventoryItem, out _, out _);

    /// Who holds a weapon leaves others alone.
    public static bool IsWanted(Frame frame, EntityHandle pickable, EntityHandle searcher) =>
        !(IsWeapon(frame, pickable) && frame.HasWeaponInHand(searcher)) && IsReachable(frame, pickable);

    public static bool HasItems(Frame frame, EntityHandle container) =>
        frame.Has<Inventory>(container) && frame.Heap.List(frame.Ref<Inventory>(container).InventoryItems).Count > 0;

    /// Worth the way: a box that the searcher gets to, may open and can take something from. Without this, bots open what they can't
    /// carry again and again, or stand outside a house with a safe in it.
    public static bool IsTempting(Frame frame, EntityHandle container, EntityHandle searcher)
    {
        if (!IsLootable(frame, container) || !IsBesideOpenGround(frame, container)) return false;
        if (!frame.Has<Inventory>(searcher)) return true;
        ref var bag = ref frame.Ref<Inventory>(searcher);
        foreach (ref var item in frame.Heap.List(frame.Ref<Inventory>(container).InventoryItems))
        {
            if (bag.CanAddItem(frame, item, out _, out _)) return true;
        }

        return false;
    }

    /// Full, and nobody is at it or has had it to himself.
    public static bool IsLootable(Frame frame, EntityHandle container)
    {
        if (!HasItems(frame, container) || !frame.Has<Interactable>(container)) return false;
        ref var box = ref frame.Ref<Container>(container);
        return !(box.isSolo && box.alreadyOpen) && frame.Ref<Interactable>(container).User.IsNone;
    }

    public static bool IsSupplyDrop(Frame frame, EntityHandle container, EntityHandle searcher) =>
        IsTempting(frame, container, searcher)
        && frame.Ref<Interactable>(container).Config.Find(frame) is ItemContainerInteractableConfig { Type: ItemContainerInteractableConfig.ContainerType.DROP };
}
