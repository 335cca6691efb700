using static Draskel.Client.GameSettings;

namespace Draskel.Client;

/// <summary>Words that say why a player doesn't shoot now: he reloads, or his weapon cools down.</summary>
public sealed class ReloadingFeedbackView
{
    /// <summary>Empty: the player neither reloads nor waits for his weapon to cool down.</summary>
    public string Text { get; private set; } = "";
    public ColorGradientType Gradient { get; private set; }

    public void Follow(Frame frame, EntityHandle entity) => (Text, Gradient) = Read(frame, entity);

    private static (string, ColorGradientType) Read(Frame frame, EntityHandle entity)
    {
        if (!frame.Has<WeaponSlot>(entity) || !frame.Has<PlayerCharacter>(entity)) return ("", default);
        ref readonly var held = ref frame.Ref<WeaponSlot>(entity).WeaponInventoryItem;
        if (held.IsNull() || held.Config.Find(frame) is not WeaponConfig config) return ("", default);
        ref readonly var weapon = ref held.Data.Weapon;
        var isReloading = frame.Ref<PlayerCharacter>(entity).IsReloading;
        if (weapon.OverHeatTimer > 0 || isReloading && config.CanOverHeat && weapon.CurrentAmmo == 0)
            return ("OVERHEAT...", ColorGradientType.EnergyRed);
        if (!isReloading) return ("", default);
        return (config.CanOverHeat ? "COOLING..." : "RELOADING...", ColorGradientType.Ammo);
    }
}
