using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Advises the player at home what he should put on before a raid.</summary>
public sealed class InfoWarningStash : Component
{
    private readonly Text _infoText = HudParts.Label(Theme.Body);
    private UiRect _infoWarning = null!;

    public static UiRect Build(At at)
    {
        var warning = new InfoWarningStash();
        warning._infoWarning = HudParts.Pill("Words", At.Size(at.SizeDelta.X, at.SizeDelta.Y), warning._infoText, Corner.Middle, padding: 28);
        return new("Equip warning", at) { warning, warning._infoWarning.Inactive() };
    }

    /// <summary>Many parts of the game change what the player wears. Checking now and then is simpler than listening to all of them.</summary>
    protected override void OnStarted() => Invoke(CheckSlot, 0, every: .5f);

    private void CheckSlot()
    {
        if (!Q.IsRunning || !GameManager.IsAtHome || !Q.FP.Exists(Q.Me)) return;
        var (words, isUrgent) = Find();
        if (words == _infoText.Value && _infoWarning.Active == (words != "")) return;
        _infoText.Value = words;
        _infoText.Color = isUrgent ? Theme.Danger.Lighter(.3f) : Theme.Text;
        if (words != "") _infoWarning.PopIn();
        else _infoWarning.Active = false;
    }

    private static (string Words, bool IsUrgent) Find()
    {
        var belongings = PlayerDataManager.Instance!.Belongings;
        var stash = belongings.Stash;
        var skills = SkillTreeManager.Instance!.UpgradeStats;
        if (IsFree(EquipmentSlotType.Weapon) && belongings.Away.Any()) return ("Your gear is still in a raid", false);
        if (IsFree(EquipmentSlotType.Weapon))
            return (stash.WeaponInventory.InventoryItems.Count == 0 ? "Get a weapon in the shop" : "Equip a weapon first", true);
        if (stash.ArmorInventory.InventoryItems.Count > 0 && IsFree(EquipmentSlotType.Armor))
            return ("You have armor in your stash but none equipped", false);
        if (stash.ActionItemInventory.InventoryItems.Count == 0) return ("", false);
        if (!IsFree(EquipmentSlotType.Action1) && !IsFree(EquipmentSlotType.Action2)) return ("", false);
        var hasNone = IsEmpty(EquipmentSlotType.Action1) && IsEmpty(EquipmentSlotType.Action2);
        return hasNone
            ? ("You have quick items in your stash but none equipped", false)
            : ("You can equip another quick item from your stash", false);

        bool IsFree(EquipmentSlotType slot) => EquipmentSlots.IsUnlocked(skills, slot) && IsEmpty(slot);
        static bool IsEmpty(EquipmentSlotType slot) => EquipmentSlots.ItemOf(Q.FP, Q.Me, slot).IsNull();
    }
}
