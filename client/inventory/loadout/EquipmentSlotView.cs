using Draskel.Engine.Drawing;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>One of the slots for what the player wears. The item's tile fills it.</summary>
public sealed class EquipmentSlotView(EquipmentSlotType slotType) : ItemHolderView
{
    // The item that the slot shows. It is kept in an array, because `Items` returns a span of it.
    private readonly InventoryItem[] _worn = new InventoryItem[1];

    public static Notice<EquipmentSlotView> OnEquipmentSlotViewDisplayed { get; } = new();
    public static Notice<EquipmentSlotView> OnEquipmentSlotViewHidden { get; } = new();

    public EquipmentSlotType SlotType => slotType;
    public override EntityHandle Owner => Q.Me;
    public InventoryItemView? InventoryItemView => InventoryItemViews is [var tile, ..] ? tile : null;

    /// <summary>The player hasn't learnt to use this slot yet.</summary>
    public bool IsLocked => SkillTreeManager.Instance is { } skills && !EquipmentSlots.IsUnlocked(skills.UpgradeStats, slotType);

    /// <summary>The icon that the slot shows while nothing is worn.</summary>
    public int Icon { get; init; }

    protected override ReadOnlySpan<InventoryItem> Items
    {
        get
        {
            _worn[0] = PlayerDataManager.Worn(slotType);

            // Tiles in slots are never turned, but an item that lay turned in its grid may still be turned in the slot's data.
            _worn[0].IsRotated = false;
            return _worn[0].IsNull() ? [] : _worn;
        }
    }

    protected override void OnEnabled() => OnEquipmentSlotViewDisplayed.Raise(this);

    protected override void OnDisabled()
    {
        OnEquipmentSlotViewHidden.Raise(this);
        base.OnDisabled();
    }

    protected override void Lay(InventoryItemView tile, bool isNew) =>
        tile.Lay(Rectangle.Size / 2, Rectangle.Size, instantly: isNew);

    protected override void Paint(Painter paint, Rect area)
    {
        if (IsLocked) Slot.DrawLocked(paint, area, "Skills");
        else Slot.Draw(paint, area, InventoryItemView == null ? Icon : 0);
    }
}
