/*
 * Turns items that leave an inventory or a slot into pickables on the ground. The three signal
 * handlers lead to Drop, which finds the bearer, splits stacks that decompose into coins, and
 * calls CreatePickable for each piece. A new pickable starts with its collider off and a running
 * timer; GrowOlder in the other part of the class switches the collider on when the timer expires.
 */
namespace Draskel.Simulation;

public sealed partial class PickableSystem :
    ISignalOnItemDroppedFromInventory, ISignalOnItemsDroppedFromInventory, ISignalOnItemDroppedFromInventorySlot
{
    /// <summary>Degrees between one drop and the next, so that they fan out.</summary>
    private const int Turn = 150;
    /// <summary>
    /// Stacks up to this size are split with a randomness of 0.99, larger ones with 0.5: 60 still
    /// gets 0.99, 61 gets 0.5.
    /// </summary>
    private const int LargestHandful = 60;

    /// <summary>
    /// The stack sizes into which Drop has a decomposing item split.
    /// </summary>
    internal static readonly ushort[] Coins = [1, 5, 25, 50];
    private static readonly Fixed SecondsUntilTouchable = Fixed.Half;

    public void OnItemDroppedFromInventory(Frame frame, EntityHandle source, Inventory inventory, ref InventoryItem inventoryItem) =>
        Drop(frame, source, inventoryItem);

    public void OnItemDroppedFromInventorySlot(Frame frame, EntityHandle source, ref InventoryItem inventoryItem, EquipmentSlotType slot) =>
        Drop(frame, source, inventoryItem);

    public void OnItemsDroppedFromInventory(
        Frame frame, EntityHandle source, Inventory inventory, ref InventoryItem inventoryItem, int quantity)
    {
        for (var i = 0; i < quantity; i++) Drop(frame, source, inventoryItem);
    }

    private static void Drop(Frame frame, EntityHandle source, InventoryItem item)
    {
        if (item.Config.Find(frame) is not { } config) return;
        // Has to come before CreatePickable, which drops nothing for a source without a position.
        source = BearerOf(frame, source);
        if (!config.Decomposes)
        {
            CreatePickable(frame, source, item);
            return;
        }

        var randomness = item.StackSize <= LargestHandful ? Fixed.Ratio(99, 100) : Fixed.Half;
        foreach (var part in FrameExtensions.Decompose(item.StackSize, Coins, randomness, frame))
        {
            // Each piece is a changed copy of the stack with its own InstanceId, so that no two
            // coins share one.
            var coin = item;
            coin.StackSize = part;
            coin.InstanceId = frame.NextItemId();
            CreatePickable(frame, source, coin);
        }
    }

    public static void CreatePickable(Frame frame, EntityHandle source, InventoryItem item)
    {
        if (frame.GameplaySettings is not { } settings || !frame.TryGet(source, out Transform3D there)) return;

        var entity = frame.Create(settings.PickablePrototype.Id);
        frame.Set(entity, default(Timer));
        if (!frame.Has<Pickable>(entity) || !frame.Has<Transform3D>(entity) || !frame.Has<PhysicsCollider3D>(entity)) return;

        ref var pickable = ref frame.Ref<Pickable>(entity);
        pickable.Config = settings.GetPickableConfig(item.Config.Find(frame));
        pickable.InventoryItem = item;
        // Creation comes first, as OnAdded makes an item its own source. The dropper's handle
        // replaces that, and OnTriggerEnter3D compares it with the toucher.
        pickable.Source = source;

        ref var collider = ref frame.Ref<PhysicsCollider3D>(entity);
        // Keeps the item from being touched for half a second, so it doesn't go straight back to
        // whoever stands there.
        collider.Enabled = false;
        frame.Ref<Timer>(entity).SetFromTime(frame, SecondsUntilTouchable, scaled: false);
        var behaviour = pickable.Config.Find(frame);
        if (behaviour is CoinPickableConfig) collider.Shape.Radius = 2;
        else if (behaviour is HealPickableConfig) collider.Shape.Radius = Fixed.Ratio(1, 4);

        // The distance is drawn for every item, even for those that don't use it.
        var distance = frame.RNG.Next((Fixed)1, 2);
        // DropIndex is shared by all drops, so items from different sources continue the same fan:
        // 0, 150, 300, then 450, which is 90 degrees. After twelve drops the directions repeat.
        var direction = FixedQuaternion.Euler(0, frame.Global.DropIndex++ * Turn, 0) * FixedVector3.Forward;
        var isSolo = frame.TryGet(source, out Container container) && container.IsSolo;
        // Items from a solo container stay at its position, turned half round from it. Coins and
        // heals still fall beside it.
        var staysInside = isSolo && behaviour is not (CoinPickableConfig or HealPickableConfig);
        var rotation = isSolo ? FixedQuaternion.Euler(0, 180, 0) * there.Rotation : FixedQuaternion.Identity;
        var way = staysInside ? 0 : Clearance.Towards(frame, there.Position, direction, distance);
        frame.Place(entity, there.Position + (direction * way), rotation);
    }

    /// <summary>The entity in front of which the item falls. A pocket has no position of its own, so for pockets this is the character that has it.</summary>
    private static EntityHandle BearerOf(Frame frame, EntityHandle source)
    {
        // If no character owns these pockets either, the source comes back unchanged, and
        // CreatePickable gives up on it.
        if (frame.Has<Transform3D>(source)) return source;
        foreach (var character in frame.Each<PlayerCharacter>())
        {
            if (frame.Ref<PlayerCharacter>(character).PocketSlots == source) return character;
        }

        return source;
    }
}
