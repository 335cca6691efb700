using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The weapon in the local player's hands, and its name.</summary>
public sealed class HUDWeaponPreviewDisplayer : EntityDisplayer
{
    public Image _weaponModel { get; } = new() { HitTarget = false };
    public Text _weaponName { get; } = HudParts.Label(Theme.Caption);

    public static UiRect Build(At at)
    {
        var preview = new HUDWeaponPreviewDisplayer { _isLocal = true };
        return new("Weapon", at)
        {
            preview, new UiRect("Model", At.Full(0, -8, 0, 8)) { preview._weaponModel }.Inactive(),
            HudParts.Pill("Name", At.Bottom(0, 8, 100, 32), preview._weaponName, Corner.Middle).Inactive(),
        };
    }

    /// <summary><c>weapon</c>: null if the player's hands are empty.</summary>
    public void UpdateDisplay(WeaponConfig? weapon)
    {
        var view = weapon == null ? null : ItemManager.GetItem(weapon.ID);
        _weaponModel.Node.Active = _weaponName.Node.Active = view != null;
        _weaponModel.Sprite = view == null ? null : new(view.Model);
        _weaponName.Value = view?.Name ?? "";
    }

    protected override void OnCreated()
    {
        Subscribe<EventWeaponEquipped>(static e => e.owner, equipped =>
        {
            if (Q.FP.FindAsset<WeaponConfig>(equipped.Weapon.Config.Id) is { } config) UpdateDisplay(config);
        });
        Subscribe<EventWeaponUnequipped>(static e => e.owner, _ => UpdateDisplay(null));
        this.LogLife("HUD Weapon Preview Displayer Success");
        base.OnCreated();
    }

    protected override void OnBound() =>
        UpdateDisplay(Q.FP.TryGet(_entityRef, out WeaponSlot slot) ? slot.WeaponInventoryItem.Config.Find(Q.FP) as WeaponConfig : null);
}
