/*
 * Keeps a picture and a name label in step with the weapon in the local player's hands. OnBound
 * reads the weapon slot once to catch what was equipped earlier; after that, the equip and unequip
 * events bring the changes. Both ways end in UpdateDisplay, which shows or hides picture and label
 * together.
 */
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The weapon in the local player's hands, and its name.</summary>
public sealed class HUDWeaponPreviewDisplayer : EntityDisplayer
{
    public Image WeaponModel { get; } = new() { HitTarget = false };
    public Text WeaponName { get; } = HudParts.Label(Theme.Caption);

    public static UiRect Build(At at)
    {
        var preview = new HUDWeaponPreviewDisplayer { IsLocal = true };
        return new("Weapon", at)
        {
            preview, new UiRect("Model", At.Full(0, -8, 0, 8)) { preview.WeaponModel }.Inactive(),
            HudParts.Pill("Name", At.Bottom(0, 8, 100, 32), preview.WeaponName, Corner.Middle).Inactive(),
        };
    }

    /// <summary><c>weapon</c>: null if the player's hands are empty.</summary>
    public void UpdateDisplay(WeaponConfig? weapon)
    {
        // An item that yields no view is treated like empty hands.
        var view = weapon == null ? null : ItemManager.GetItem(weapon.ItemId);
        WeaponModel.Node.Active = WeaponName.Node.Active = view != null;
        WeaponModel.Sprite = view == null ? null : new(view.Model);
        WeaponName.Value = view?.Name ?? "";
    }

    protected override void OnCreated()
    {
        Subscribe<EventWeaponEquipped>(static e => e.Owner, equipped =>
        {
            // If the config can't be found, the previous weapon stays on show.
            if (Q.FP.FindAsset<WeaponConfig>(equipped.Weapon.Config.Id) is { } config) UpdateDisplay(config);
        });
        Subscribe<EventWeaponUnequipped>(static e => e.Owner, _ => UpdateDisplay(null));
        this.LogLife("HUD Weapon Preview Displayer Success");
        // The base class may bind at once and so call OnBound; by then the subscriptions are in
        // place.
        base.OnCreated();
    }

    protected override void OnBound() =>
        UpdateDisplay(Q.FP.TryGet(EntityRef, out WeaponSlot slot) ? slot.WeaponInventoryItem.Config.Find(Q.FP) as WeaponConfig : null);
}
