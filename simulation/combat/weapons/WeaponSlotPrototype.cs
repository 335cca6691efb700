namespace Draskel.Simulation;

public sealed partial class WeaponSlotPrototype : IChecked
{
    /// <summary>Checks the weapon that an entity has from the start. If the prototype gives the weapon's data, such as <c>CurrentAmmo</c>, that must describe a
    /// weapon with a full clip. The game fills the clip only of weapons without data, and of those that are put on later.</summary>
    public void Check(CheckReport report)
    {
        if (WeaponInventoryItem?.Data?.Weapon is not { } weapon) return;

        const string place = $"{nameof(WeaponInventoryItem)}.{nameof(InventoryItem.Data)}.{nameof(ItemData.Weapon)}";
        if (report.Assets.Find<WeaponConfig>(weapon.Config.Id) is not { } config)
        {
            report.Problem($"{place}.{nameof(weapon.Config)}", "is missing. Name the weapon.");
            return;
        }

        var clip = config.ClipSize == -1 ? int.MaxValue : config.ClipSize;
        if (weapon.CurrentAmmo != clip)
            report.Problem($"{place}.{nameof(weapon.CurrentAmmo)}", $"has to be {clip}, a full clip of {config.Name}.");
        if (weapon.FireTimer < config.UseInterval)
            report.Problem($"{place}.{nameof(weapon.FireTimer)}", $"has to be {config.UseInterval} or more, or the first shot waits.");
        if (weapon.Owner == default) report.Problem($"{place}.{nameof(weapon.Owner)}", "has to be \"self\".");
    }
}
