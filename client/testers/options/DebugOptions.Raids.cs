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

    [Category(SpawnCategory), DisplayName("Fodder")] public void SpawnFodder() => Spawn(RaidManager.fodderEnemy);
    [Category(SpawnCategory), DisplayName("MediumFodder")] public void SpawnMediumFodder() => Spawn(RaidManager.mediumFodderEnemy);
    [Category(SpawnCategory), DisplayName("HardFodder")] public void SpawnHardFodder() => Spawn(RaidManager.hardFodderEnemy);
    [Category(SpawnCategory), DisplayName("Pistol")] public void SpawnPistol() => Spawn(RaidManager.pistolEnemy);
    [Category(SpawnCategory), DisplayName("BurstRifle")] public void SpawnBurstRifle() => Spawn(RaidManager.burstRifleEnemy);
    [Category(SpawnCategory), DisplayName("Grenade")] public void SpawnGrenade() => Spawn(RaidManager.grenadeEnemy);
    [Category(SpawnCategory), DisplayName("Shotgun")] public void SpawnShotgun() => Spawn(RaidManager.shotgunEnemy);
    [Category(SpawnCategory), DisplayName("Sniper")] public void SpawnSniper() => Spawn(RaidManager.sniperEnemy);
    [Category(SpawnCategory), DisplayName("Brute")] public void SpawnBrute() => Spawn(RaidManager.bruteEnemy);
    [Category(SpawnCategory), DisplayName("Missile")] public void SpawnMissile() => Spawn(RaidManager.missileEnemy);

    /// <summary>Chooses a raid. If the designers have removed it, the last choice stays.</summary>
    static void Select(string id)
    {
        if (GameManager.Instance!.PlayDataInfo.GetPlayData(id) != null) SocialManager.Instance!.Choice.SelectRaid(id);
        else UIManager.Toast($"There is no raid \"{id}\" in content/modes");
    }

    static void Spawn(AssetGuid enemy) => AtPlayer(place => Send(new SpawnEntityCommand { entityPrototype = enemy, position = place }));
}
