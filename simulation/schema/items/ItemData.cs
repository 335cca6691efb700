using System.Diagnostics.CodeAnalysis;
using System.Runtime.InteropServices;

namespace Draskel.Simulation;

/// <summary>The state that only one kind of item has. All kinds share the same memory, so an item holds one of them at a time.
/// Careful: merely reading the property of another kind replaces the present state by an empty one of that kind.</summary>
[StructLayout(LayoutKind.Explicit)]
public struct ItemData : IRecord<ItemData>
{
    public const int WeaponKind = 1;
    public const int ArmorKind = 2;
    public const int DroneKind = 3;
    public const int PassiveItemKind = 4;
    public const int QuickActionItemKind = 5;
    public const int OutfitKind = 6;

    [FieldOffset(0)] private int _kind;
    [FieldOffset(4)] private readonly int _gap;
    [FieldOffset(8)] private Weapon _weapon;
    [FieldOffset(8)] private Armor _armor;
    [FieldOffset(8)] private Drone _drone;
    [FieldOffset(8)] private PassiveItem _passiveItem;
    [FieldOffset(8)] private QuickActionItem _quickActionItem;
    [FieldOffset(8)] private Outfit _outfit;

    /// <summary>The present kind: <c>WeaponKind</c>, <c>ArmorKind</c> and so on. 0: none.</summary>
    public readonly int Kind => _kind;

    [UnscopedRef] public ref Weapon Weapon => ref Select(WeaponKind, ref _weapon);
    [UnscopedRef] public ref Armor Armor => ref Select(ArmorKind, ref _armor);
    [UnscopedRef] public ref Drone Drone => ref Select(DroneKind, ref _drone);
    [UnscopedRef] public ref PassiveItem PassiveItem => ref Select(PassiveItemKind, ref _passiveItem);
    [UnscopedRef] public ref QuickActionItem QuickActionItem => ref Select(QuickActionItemKind, ref _quickActionItem);
    [UnscopedRef] public ref Outfit Outfit => ref Select(OutfitKind, ref _outfit);

    public static void Serialize(ref ItemData record, FieldVisitor visitor)
    {
        visitor.Field("Kind", ref record._kind);
        switch (record._kind)
        {
            case WeaponKind: visitor.Record("Weapon", ref record._weapon); break;
            case ArmorKind: visitor.Record("Armor", ref record._armor); break;
            case DroneKind: visitor.Record("Drone", ref record._drone); break;
            case PassiveItemKind: visitor.Record("PassiveItem", ref record._passiveItem); break;
            case QuickActionItemKind: visitor.Record("QuickActionItem", ref record._quickActionItem); break;
            case OutfitKind: visitor.Record("Outfit", ref record._outfit); break;
        }
    }

    public static void ClearPointers(ref ItemData record) { }

    public override readonly int GetHashCode() => unchecked((_kind * 31) + _kind switch
    {
        WeaponKind => _weapon.GetHashCode(),
        ArmorKind => _armor.GetHashCode(),
        DroneKind => _drone.GetHashCode(),
        PassiveItemKind => _passiveItem.GetHashCode(),
        QuickActionItemKind => _quickActionItem.GetHashCode(),
        OutfitKind => _outfit.GetHashCode(),
        _ => 0,
    });

    [UnscopedRef]
    private ref T Select<T>(int kind, ref T member) where T : unmanaged
    {
        if (_kind != kind)
        {
            member = default;
            _kind = kind;
        }

        return ref member;
    }
}

/// <summary>How designers describe <c>ItemData</c>: the name of the kind, and its values.</summary>
public sealed class ItemDataPrototype : RecordPrototype<ItemData>
{
    /// <summary>Weapon, Armor, Drone, PassiveItem, QuickActionItem, Outfit or empty.</summary>
    public string Kind = "";

    public WeaponPrototype? Weapon;
    public ArmorPrototype? Armor;
    public DronePrototype? Drone;
    public PassiveItemPrototype? PassiveItem;
    public QuickActionItemPrototype? QuickActionItem;
    public OutfitPrototype? Outfit;

    public override void Materialize(Frame frame, ref ItemData record, PrototypeContext context)
    {
        switch (Kind)
        {
            case "": break;
            case "Weapon": record.Weapon = Weapon?.Make(frame, context) ?? default; break;
            case "Armor": record.Armor = Armor?.Make(frame, context) ?? default; break;
            case "Drone": record.Drone = Drone?.Make(frame, context) ?? default; break;
            case "PassiveItem": record.PassiveItem = PassiveItem?.Make(frame, context) ?? default; break;
            case "QuickActionItem": record.QuickActionItem = QuickActionItem?.Make(frame, context) ?? default; break;
            case "Outfit": record.Outfit = Outfit?.Make(frame, context) ?? default; break;
            default:
                frame.Context.Log.Error(
                    $"Prototype \"{context.Prototype.Name}\" has item data of the unknown kind \"{Kind}\". "
                    + "Write Weapon, Armor, Drone, PassiveItem, QuickActionItem or Outfit.");
                break;
        }
    }
}
