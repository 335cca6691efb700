namespace Draskel.Client;

// The enemies that testers can call.
public sealed partial class RaidManager
{
    public static readonly AssetGuid
        fodderEnemy = AssetGuid.Of("enemy_fodder"), mediumFodderEnemy = AssetGuid.Of("enemy_medium"),
        hardFodderEnemy = AssetGuid.Of("enemy_hard"), pistolEnemy = AssetGuid.Of("enemy_pistol"),
        burstRifleEnemy = AssetGuid.Of("enemy_burst"), grenadeEnemy = AssetGuid.Of("enemy_grenade"),
        shotgunEnemy = AssetGuid.Of("enemy_shotgun"), sniperEnemy = AssetGuid.Of("enemy_sniper"),
        bruteEnemy = AssetGuid.Of("enemy_brute"), missileEnemy = AssetGuid.Of("enemy_missile");

    static readonly AssetGuid[] enemies =
    [
        fodderEnemy, mediumFodderEnemy, hardFodderEnemy, pistolEnemy, burstRifleEnemy, grenadeEnemy, shotgunEnemy, sniperEnemy,
        bruteEnemy, missileEnemy,
    ];

    /// The place in that list of the only kind that the next raids are filled with. Zero: as usual.
    public static int overrideSpawnType { get; set => field = Math.Clamp(value, 0, enemies.Length - 1); }
}
