using System.Diagnostics.CodeAnalysis;
using System.Runtime.InteropServices;

namespace Draskel.Simulation;

/// <summary>The state that only one kind of item has. All kinds share the same memory, so an item holds one of them at a time.
/// Careful: merely reading the property of another kind replaces the present state by an empty one of that kind.</summary>
[StructLayout(LayoutKind.Explicit)]
public struct ItemData : IRecord<ItemData>
{
    public const int WEAPON = 1;
    public const int ARMOR = 2;
    public const int DRONE = 3;
    public const int PASSIVEITEM = 4;
    public const int QUICKACTIONITEM = 5;
    public const int OUTFIT = 6;

    [FieldOffset(0)] private int _field_used_;
    [FieldOffset(4)] private readonly int _gap;
    [FieldOffset(8)] private Weapon _weapon;
    [FieldOffset(8)] private Armor _armor;
    [FieldOffset(8)] private Drone _drone;
    [FieldOffset(8)] private PassiveItem _passiveItem;
    [FieldOffset(8)] private QuickActionItem _quickActionItem;
    [FieldOffset(8)] private Outfit _outfit;

    /// <summary>The present kind: <c>WEAPON</c>, <c>ARMOR</c> and so on. 0: none.</summary>
    public readonly int Kind => _field_used_;

    [UnscopedRef] public ref Weapon Weapon => ref Select(WEAPON, ref _weapon);
    [UnscopedRef] public ref Armor Armor => ref Select(ARMOR, ref _armor);
    [UnscopedRef] public ref Drone Drone => ref Select(DRONE, ref _drone);
    [UnscopedRef] public ref PassiveItem PassiveItem => ref Select(PASSIVEITEM, ref _passiveItem);
    [UnscopedRef] public ref QuickActionItem QuickActionItem => ref Select(QUICKACTIONITEM, ref _quickActionItem);
    [UnscopedRef] public ref Outfit Outfit => ref Select(OUTFIT, ref _outfit);

    public static void Serialize(ref ItemData record, FrameSerializer serializer)
    {
        serializer.Field("_field_used_", ref record._field_used_);
        switch (record._field_used_)
        {
            case WEAPON: serializer.Record("Weapon", ref record._weapon); break;
            case ARMOR: serializer.Record("Armor", ref record._armor); break;
            case DRONE: serializer.Record("Drone", ref record._drone); break;
            case PASSIVEITEM: serializer.Record("PassiveItem", ref record._passiveItem); break;
            case QUICKACTIONITEM: serializer.Record("QuickActionItem", ref record._quickActionItem); break;
            case OUTFIT: serializer.Record("Outfit", ref record._outfit); break;
        }
    }

    public static void ClearPointers(ref ItemData record) { }

    public override readonly int GetHashCode() => unchecked((_field_used_ * 31) + _field_used_ switch
    {
        WEAPON => _weapon.GetHashCode(),
        ARMOR => _armor.GetHashCode(),
        DRONE => _drone.GetHashCode(),
        PASSIVEITEM => _passiveItem.GetHashCode(),
        QUICKACTIONITEM => _quickActionItem.GetHashCode(),
        OUTFIT => _outfit.GetHashCode(),
        _ => 0,
    });

    [UnscopedRef]
    private ref T Select<T>(int kind, ref T member) where T : unmanaged
    {
        if (_field_used_ != kind)
        {
            member = default;
            _field_used_ = kind;
        }

        return ref member;
    }
}

/// <summary>How designers describe <c>ItemData</c>: the name of the kind, and its values.</summary>
public sealed class ItemData_Prototype : RecordPrototype<ItemData>
{
    /// <summary>WEAPON, ARMOR, DRONE, PASSIVEITEM, QUICKACTIONITEM, OUTFIT or empty.</summary>
    public string _field_used_ = "";

    public Weapon_Prototype? Weapon;
    public Armor_Prototype? Armor;
    public Drone_Prototype? Drone;
    public PassiveItem_Prototype? PassiveItem;
    public QuickActionItem_Prototype? QuickActionItem;
    public Outfit_Prototype? Outfit;

    public override void Materialize(Frame frame, ref ItemData record, PrototypeContext context)
    {
        switch (_field_used_)
        {
            case "": break;
            case "WEAPON": record.Weapon = Weapon?.Make(frame, context) ?? default; break;
            case "ARMOR": record.Armor = Armor?.Make(frame, context) ?? default; break;
            case "DRONE": record.Drone = Drone?.Make(frame, context) ?? default; break;
            case "PASSIVEITEM": record.PassiveItem = PassiveItem?.Make(frame, context) ?? default; break;
            case "QUICKACTIONITEM": record.QuickActionItem = QuickActionItem?.Make(frame, context) ?? default; break;
            case "OUTFIT": record.Outfit = Outfit?.Make(frame, context) ?? default; break;
            default:
                frame.Context.Log.Error(
                    $"Prototype \"{context.Prototype.Name}\" has item data of the unknown kind \"{_field_used_}\". "
                    + "Write WEAPON, ARMOR, DRONE, PASSIVEITEM, QUICKACTIONITEM or OUTFIT.");
                break;
        }
    }
}
