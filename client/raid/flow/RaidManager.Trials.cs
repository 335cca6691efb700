namespace Draskel.Client;

// What testers and lessons can call.
public sealed partial class RaidManager
{
    public static readonly AssetGuid
        FodderEnemy = AssetGuid.Of("enemy_fodder"), MediumFodderEnemy = AssetGuid.Of("enemy_medium"),
        HardFodderEnemy = AssetGuid.Of("enemy_hard"), PistolEnemy = AssetGuid.Of("enemy_pistol"),
        BurstRifleEnemy = AssetGuid.Of("enemy_burst"), GrenadeEnemy = AssetGuid.Of("enemy_grenade"),
        ShotgunEnemy = AssetGuid.Of("enemy_shotgun"), SniperEnemy = AssetGuid.Of("enemy_sniper"),
        BruteEnemy = AssetGuid.Of("enemy_brute"), MissileEnemy = AssetGuid.Of("enemy_missile");

    private const int SizeOfGroup = 4;

    private static readonly AssetGuid[] Enemies =
    [
        FodderEnemy, MediumFodderEnemy, HardFodderEnemy, PistolEnemy, BurstRifleEnemy, GrenadeEnemy, ShotgunEnemy, SniperEnemy,
        BruteEnemy, MissileEnemy,
    ];

    /// <summary>Lets testers fill the next raids with a single kind of enemy: its index in <c>Enemies</c>. 0: all kinds, as usual. This only works in raids
    /// that the player plays alone.</summary>
    public static int OverrideSpawnType { get; set => field = Math.Clamp(value, 0, Enemies.Length - 1); }

    /// <summary>Spawns a random group of enemies at this place. Does nothing at home, where the simulation ignores the command.</summary>
    public void SpawnRandomPattern(FixedVector3 position)
    {
        if (Q.FP.RuntimeConfig.Arrivals.Groups is not { Count: > 0 } groups || EnemyTable is not { } table) return;
        Send(new SpawnPatternCommand
        {
            Pattern = Random.Pick(groups).Value, Position = position,
            Prototypes = [.. Enumerable.Range(0, SizeOfGroup).Select(_ => table.EnemyPool.WeightedRandomValue(Random))],
        });
    }

    public void SpawnDrop(FixedVector3 position)
    {
        foreach (var item in LootTable!.GetLootDropItems(1, GameAssets.Only<ItemDatabase>(), Mode.RaidId, Random))
            SpawnDrop(position, item with { InstanceId = ItemIdGenerator.Next() });
    }

    public void SpawnDrop(FixedVector3 position, InventoryItem item) => Send(new SpawnDropCommand
    {
        Map = Q.FP.MapAsset!.Id,
        DropLootSpawnInfo = new() { Position = position, Items = [item], IsSolo = true, LootPointType = LootPointType.Drop },
    });
}
