namespace Draskel.Simulation;

/// <summary>Which items and containers agents go for.</summary>
internal static class Loot
{
    private static readonly Fixed FarthestFromGround = Fixed.Ratio(3, 2);

    public static bool IsWeapon(Frame frame, EntityHandle pickable) =>
        frame.Ref<Pickable>(pickable).InventoryItem.Data.Kind == ItemData.WeaponKind;

    /// <summary>A coin that can be walked to.</summary>
    public static bool IsCoin(Frame frame, EntityHandle pickable, EntityHandle searcher) =>
        frame.Ref<Pickable>(pickable).Config.Find(frame) is CoinPickableConfig && IsReachable(frame, pickable);

    /// <summary>Whether the searcher can reach the item, has a use for it, and has room in its backpack. Agents without a backpack need no room.</summary>
    public static bool CanBeTaken(Frame frame, EntityHandle pickable, EntityHandle searcher) =>
        IsOfUse(frame, pickable, searcher) && Fits(frame, frame.Ref<Pickable>(pickable).InventoryItem, searcher);

    /// <summary>Whether the searcher can reach the item and has a use for it, even if its backpack is full. An agent that holds a weapon wants no second
    /// one.</summary>
    public static bool IsWanted(Frame frame, EntityHandle pickable, EntityHandle searcher) =>
        !(IsWeapon(frame, pickable) && frame.TryGetWeapon(searcher, out _)) && IsOfUse(frame, pickable, searcher);

    public static bool HasItems(Frame frame, EntityHandle container) =>
        frame.Has<Inventory>(container) && frame.Heap.List(frame.Ref<Inventory>(container).InventoryItems).Count > 0;

    /// <summary>Whether the searcher can reach the container and take something from it. Otherwise, a bot would open a container again and again though it
    /// can't carry the items, or stand outside a house with a safe in it.</summary>
    public static bool IsWorthTheWay(Frame frame, EntityHandle container, EntityHandle searcher)
    {
        if (!HasItems(frame, container) || !IsBesideOpenGround(frame, container)) return false;
        foreach (ref var item in frame.Heap.List(frame.Ref<Inventory>(container).InventoryItems))
        {
            if (Fits(frame, item, searcher)) return true;
        }

        return false;
    }

    /// <summary>Whether the container is worth the way and can be opened. It can't be opened while a character uses it. A container for one character only
    /// can't be opened a second time.</summary>
    public static bool IsTempting(Frame frame, EntityHandle container, EntityHandle searcher)
    {
        ref var box = ref frame.Ref<Container>(container);
        if (box.IsSolo && box.AlreadyOpen) return false;
        var isFree = frame.TryGet(container, out Interactable use) && !frame.Exists(use.User);
        return isFree && IsWorthTheWay(frame, container, searcher);
    }

    public static bool IsSupplyDrop(Frame frame, EntityHandle container, EntityHandle searcher) =>
        frame.TryGet(container, out Interactable use)
        && use.Config.Find(frame) is ItemContainerInteractableConfig { Type: ItemContainerInteractableConfig.ContainerType.Drop }
        && IsTempting(frame, container, searcher);

    /// <summary>Whether the searcher can reach the item and may take it. Without this, a healthy agent would stand for ever on an item that heals, and a bot on
    /// an item that is left to one of its mates.</summary>
    private static bool IsOfUse(Frame frame, EntityHandle pickable, EntityHandle searcher) =>
        frame.Ref<Pickable>(pickable).Config.Find(frame) switch
        {
            HealPickableConfig => !IsUnhurt(frame, searcher),
            OfferedPickableConfig => !OfferedPickableConfig.IsOfMate(frame, pickable, searcher),
            _ => true,
        } && IsReachable(frame, pickable);

    private static bool IsUnhurt(Frame frame, EntityHandle entity) =>
        frame.TryGet(entity, out Health health) && health.CurrentValue >= health.GetMaxHealth(frame, entity);

    private static bool Fits(Frame frame, in InventoryItem item, EntityHandle searcher) =>
        !frame.Has<Inventory>(searcher) || frame.Ref<Inventory>(searcher).HasRoomFor(frame, item);

    private static bool IsReachable(Frame frame, EntityHandle thing) => frame.IsOpenGround(frame.Ref<Transform3D>(thing).Position);

    /// <summary>Whether the container stands on ground outside of houses, or near such ground.</summary>
    private static bool IsBesideOpenGround(Frame frame, EntityHandle container)
    {
        var place = frame.Ref<Transform3D>(container).Position;
        return frame.FindAsset<NavMesh>(frame.FindNavMesh()) is { } mesh
            && mesh.TryFindNearest(place, out var ground, NavMesh.NoRegion) && Targeting.IsWithin(ground, place, FarthestFromGround);
    }
}
