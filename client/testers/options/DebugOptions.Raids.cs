using System.ComponentModel;

namespace Draskel.Client;

// Options that choose a raid or spawn enemies.
public sealed partial class DebugOptions
{
    [Category(QuickPlayCategory)] public void DevScene() => MultiplayerManager.Instance!.StartDebug();
    [Category(QuickPlayCategory), DisplayName("Apo")] public void PlayApo() => Select("apo");
    [Category(QuickPlayCategory), DisplayName("Rome")] public void PlayRome() => Select("rome");
    [Category(QuickPlayCategory), DisplayName("Constru")] public void PlayConstru() => Select("constru");
    [Category(QuickPlayCategory), DisplayName("Resi")] public void PlayResi() => Select("resi");
    [Category(QuickPlayCategory), DisplayName("Scifi")] public void PlayScifi() => Select("scifi");
    [Category(QuickPlayCategory), DisplayName("Deathmatch")] public void PlayDeathmatch() => Select("arena");

    [Category(SpawnCategory), DisplayName("Fodder")] public void SpawnFodder() => Spawn(RaidManager.FodderEnemy);
    [Category(SpawnCategory), DisplayName("MediumFodder")] public void SpawnMediumFodder() => Spawn(RaidManager.MediumFodderEnemy);
    [Category(SpawnCategory), DisplayName("HardFodder")] public void SpawnHardFodder() => Spawn(RaidManager.HardFodderEnemy);
    [Category(SpawnCategory), DisplayName("Pistol")] public void SpawnPistol() => Spawn(RaidManager.PistolEnemy);
    [Category(SpawnCategory), DisplayName("BurstRifle")] public void SpawnBurstRifle() => Spawn(RaidManager.BurstRifleEnemy);
    [Category(SpawnCategory), DisplayName("Grenade")] public void SpawnGrenade() => Spawn(RaidManager.GrenadeEnemy);
    [Category(SpawnCategory), DisplayName("Shotgun")] public void SpawnShotgun() => Spawn(RaidManager.ShotgunEnemy);
    [Category(SpawnCategory), DisplayName("Sniper")] public void SpawnSniper() => Spawn(RaidManager.SniperEnemy);
    [Category(SpawnCategory), DisplayName("Brute")] public void SpawnBrute() => Spawn(RaidManager.BruteEnemy);
    [Category(SpawnCategory), DisplayName("Missile")] public void SpawnMissile() => Spawn(RaidManager.MissileEnemy);

    /// <summary>Chooses a raid. If the designers have removed it, the last choice stays.</summary>
    private static void Select(string id)
    {
        if (GameManager.Instance!.PlayDataInfo.GetPlayData(id) != null) SocialManager.Instance!.Choice.SelectRaid(id);
        else UIManager.Toast($"There is no raid \"{id}\" in content/modes");
    }

    private static void Spawn(AssetGuid enemy) => AtPlayer(place => Send(new SpawnEntityCommand { EntityPrototype = enemy, Position = place }));
}
