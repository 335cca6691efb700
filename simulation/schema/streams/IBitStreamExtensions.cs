/*
 * Turns compound values into calls on a `BitStream`, which handles the single fields and knows
 * through `IsReading` which way the data goes. The overloads for arrays and lists hand a lambda
 * for one element to `Array` or `List`, which transfer the count first and then the elements in
 * order; nested values come back through the overloads here. Nothing in the stream names a field,
 * so the order of the calls is the format: both ends must run the same sequence, or the values
 * after the first difference are misread.
 */
using System.Runtime.InteropServices;

namespace Draskel.Simulation;

/// <summary>Writes and reads the compound values of commands and start data. Each method does both, so the two can't drift apart.</summary>
public static class IBitStreamExtensions
{
    /// <summary>
    /// The element goes by `ref`, so that one lambda can both write it out and replace it in its
    /// array or list. The stream is a parameter because the lambdas are static and can't capture
    /// it.
    /// </summary>
    private delegate void Transfer<T>(BitStream stream, ref T value);

    /// <summary>Transfers a stack. Of the item's own data, only its level, or its charges and the time since its last use, are transferred.</summary>
    public static void Serialize(this BitStream stream, ref InventoryItem item)
    {
        // Clears what the receiver held before. The state that isn't transferred thus arrives as
        // default instead of staying from an older item.
        if (stream.IsReading) item = default;
        stream.Serialize(ref item.Config);
        stream.Serialize(ref item.StackSize);
        stream.Serialize(ref item.X);
        stream.Serialize(ref item.Y);
        stream.Serialize(ref item.InstanceId);
        stream.Serialize(ref item.Type);
        stream.Serialize(ref item.IsRotated);

        // Works on a copy, since writing must not change the item. `ItemData` holds the state of only one kind of item, and merely reading the property of
        // another kind would empty it.
        var data = item.Data;
        // `Type` has to be transferred before this point, since on reading it decides which values
        // follow. A weapon adds one value, a quick action item two, and a type without a case
        // none.
        switch (item.Type)
        {
            case ItemType.Weapon:
                stream.Serialize(ref data.Weapon.Level);
                break;
            case ItemType.Armor:
                stream.Serialize(ref data.Armor.Level);
                break;
            case ItemType.QuickActionItem:
                stream.Serialize(ref data.QuickActionItem.CurrentCharges);
                stream.Serialize(ref data.QuickActionItem.TimeSinceLastUse);
                break;
        }

        // What was read is still only in the copy; without this step it would be lost.
        if (stream.IsReading) item.Data = data;
    }

    /// <summary>
    /// Nothing is cleared on reading, so a field missing from this sequence would keep the
    /// receiver's old value. A new field must take the same place for writer and reader, because it
    /// shifts all that comes after it.
    /// </summary>
    public static void Serialize(this BitStream stream, ref UpgradeStats stats)
    {
        stream.Serialize(ref stats.DashAvailable);
        stream.Serialize(ref stats.DashCooldownModifier);
        stream.Serialize(ref stats.DodgeChanceModifier);
        stream.Serialize(ref stats.WeaponDamageModifier);
        stream.Serialize(ref stats.HealthModifier);
        stream.Serialize(ref stats.SpeedHealingModifier);
        stream.Serialize(ref stats.SpeedModifier);
        stream.Serialize(ref stats.ArmorSlotUnlock);
        stream.Serialize(ref stats.QuickItemSlotUnlock);
        stream.Serialize(ref stats.GearSlotUnlock);
        stream.Serialize(ref stats.PocketSlotUnlock);
        stream.Serialize(ref stats.SecondWeaponSlotUnlock);
        stream.Serialize(ref stats.ReloadSpeedModifier);
        stream.Serialize(ref stats.WeaponMovementPenaltyModifier);
        stream.Serialize(ref stats.BulletSpreadModifier);
        stream.Serialize(ref stats.DiscoverItemsModifier);
        stream.Serialize(ref stats.GoldStackModifier);
        stream.Serialize(ref stats.BackpackSlotModifier);
        stream.Serialize(ref stats.GoldPerEnemyModifier);
        stream.Serialize(ref stats.TrinketConversionModifier);
        stream.Serialize(ref stats.SquadManInfoUnlock);
        stream.Serialize(ref stats.HpGainWhenReviveModifier);
        stream.Serialize(ref stats.ReviveCooldownModifier);
        stream.Serialize(ref stats.CrawlSpeedModifier);
    }

    public static void Serialize(this BitStream stream, ref LootSpawnInfo info)
    {
        if (stream.IsReading) info = new LootSpawnInfo();
        stream.Serialize(ref info.Items);
        stream.Serialize(ref info.Position);
        stream.Serialize(ref info.Rotation);
        stream.Serialize(ref info.IsSolo);
        stream.Serialize(ref info.LootPointType);
    }

    public static void Serialize(this BitStream stream, ref SpawnData<AssetGuid> data)
    {
        // Slots of a newly made array are null, so an object is needed before its fields can be
        // filled. A new one starts with an empty `Positions`, whose length `Array` asks for even
        // when reading.
        if (stream.IsReading) data = new SpawnData<AssetGuid>();
        stream.Serialize(ref data.Data);
        stream.Serialize(ref data.Positions);
    }

    public static void Serialize(this BitStream stream, ref FPWeightedValue<InventoryItem> weighted)
    {
        stream.Serialize(ref weighted.Value);
        stream.Serialize(ref weighted.Weight);
    }

    public static void Serialize(this BitStream stream, ref ScoreStreakConfigStruct streak)
    {
        stream.Serialize(ref streak.Score);
        stream.Serialize(ref streak.Action);
    }

    // In each of the following methods, a number such as 32 says how many bits one element takes at least. A count of elements for which the rest of the stream
    // is too short is refused: otherwise, a wrong count could make a machine reserve memory for elements that never come.

    public static void Serialize(this BitStream stream, ref int[] values) =>
        Array(stream, ref values, 32, static (BitStream s, ref int value) => s.Serialize(ref value));

    public static void Serialize(this BitStream stream, ref FixedVector3[] values) =>
        Array(stream, ref values, 3 * 64, static (BitStream s, ref FixedVector3 value) => s.Serialize(ref value));

    /// <summary>
    /// The smallest size counts an `Items` list without entries, of which only the 32 bits of its
    /// count remain: 32 + 384 + 33 = 449 bits. Ten of these need at least 4490 bits in the rest of
    /// the stream.
    /// </summary>
    public static void Serialize(this BitStream stream, ref LootSpawnInfo[] values) =>
        Array(stream, ref values, 32 + (6 * 64) + 33, static (BitStream s, ref LootSpawnInfo value) => s.Serialize(ref value));

    public static void Serialize(this BitStream stream, ref SpawnData<AssetGuid>[] values) =>
        Array(stream, ref values, 64 + 32, static (BitStream s, ref SpawnData<AssetGuid> value) => s.Serialize(ref value));

    public static void Serialize(this BitStream stream, ref List<InventoryItem> values) =>
        List(stream, ref values, ItemBits, static (BitStream s, ref InventoryItem value) => s.Serialize(ref value));

    public static void Serialize(this BitStream stream, ref List<FPWeightedValue<InventoryItem>> values) =>
        List(stream, ref values, ItemBits + 32, static (BitStream s, ref FPWeightedValue<InventoryItem> value) => s.Serialize(ref value));

    public static void Serialize(this BitStream stream, ref List<AssetRefEntityPrototype> values) =>
        List(stream, ref values, 64, static (BitStream s, ref AssetRefEntityPrototype value) => s.Serialize(ref value));

    public static void Serialize(this BitStream stream, ref List<ScoreStreakConfigStruct> values) =>
        List(stream, ref values, 32 + 64, static (BitStream s, ref ScoreStreakConfigStruct value) => s.Serialize(ref value));

    public static void Serialize(this BitStream stream, ref List<FPWeightedValue<AssetRefEntityPrototype>> values) =>
        List(stream, ref values, 64 + 32, static (BitStream s, ref FPWeightedValue<AssetRefEntityPrototype> value) =>
        {
            s.Serialize(ref value.Value);
            s.Serialize(ref value.Weight);
        });

    /// <summary>
    /// An inner list may be empty, so only its count of 32 bits is sure. On reading, the inner
    /// lists are still null here, which `List` accepts.
    /// </summary>
    public static void Serialize(this BitStream stream, ref List<List<FPWeightedValue<AssetRefEntityPrototype>>> values) =>
        List(stream, ref values, 32,
            static (BitStream s, ref List<FPWeightedValue<AssetRefEntityPrototype>> value) => s.Serialize(ref value));

    public static void Serialize(this BitStream stream, ref List<RaidModifier> values) =>
        List(stream, ref values, 1 + (3 * 64) + (3 * 32), static (BitStream s, ref RaidModifier value) => value.Serialize(s));

    /// <summary>
    /// On reading, the slots of the new list are null, so a wave is made before it can read itself.
    /// On writing, a null entry is replaced in the sender's list too.
    /// </summary>
    public static void Serialize(this BitStream stream, ref List<EnemyWave> values) =>
        List(stream, ref values, 1 + (2 * 64) + (8 * 32), static (BitStream s, ref EnemyWave value) => (value ??= new()).Serialize(s));

    public static void Serialize(this BitStream stream, ref List<byte[]> values) =>
        List(stream, ref values, 32, static (BitStream s, ref byte[] value) =>
        {
            byte[]? bytes = value;
            s.Serialize(ref bytes);
            // A null array ends up as an empty one, on the side that writes as well, since `value`
            // is the slot in the list itself.
            value = bytes ?? [];
        });

    /// <summary>A null text becomes an empty one.</summary>
    public static void Serialize(this BitStream stream, ref List<string> values) =>
        List(stream, ref values, 17, static (BitStream s, ref string value) =>
        {
            string? text = value ?? "";
            s.Serialize(ref text);
            value = text ?? "";
        });

    /// <summary>
    /// The least that one item takes: 64 + 48 + 64 + 1 = 177 bits for the seven fields before the
    /// switch. The values of the single types are left out, as some items have none. If those
    /// fields change, this sum must follow: too high a figure would refuse valid lists.
    /// </summary>
    private const int ItemBits = 64 + (3 * 16) + (2 * 32) + 1;

    /// <summary>
    /// Needs an array that isn't null, even for reading, because its length is asked first. If the
    /// count is the same, the array is filled in place, and others who hold it see the new values.
    /// With 3 elements here and a count of 5, a new array of 5 takes its place.
    /// </summary>
    private static void Array<T>(BitStream stream, ref T[] values, int smallest, Transfer<T> transfer)
    {
        var count = stream.SerializeCount(values.Length, smallest);
        if (count != values.Length) values = new T[count];
        foreach (ref var value in values.AsSpan()) transfer(stream, ref value);
    }

    /// <summary>A null list arrives as an empty one.</summary>
    private static void List<T>(BitStream stream, ref List<T> values, int smallest, Transfer<T> transfer)
    {
        var count = stream.SerializeCount(values?.Count ?? 0, smallest);
        if (stream.IsReading)
        {
            values = new List<T>(count);
            // The constructor only reserves room and leaves `Count` at 0, so the span below would
            // be empty and no element would be read. Unlike in `Array`, the list is new for each
            // read, and a list that the receiver had before stays untouched.
            CollectionsMarshal.SetCount(values, count);
        }

        // For a null list that is being written, the span is empty and the loop does nothing; the
        // count of 0 has already gone out. The span looks straight into the list's storage, so
        // `transfer` must not add or remove elements.
        foreach (ref var value in CollectionsMarshal.AsSpan(values)) transfer(stream, ref value);
    }
}
