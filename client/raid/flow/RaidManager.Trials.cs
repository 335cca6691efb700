namespace Draskel.Client;

// What testers and lessons can call.
public sealed partial class RaidManager
{
    public static readonly AssetGuid
        fodderEnemy = AssetGuid.Of("enemy_fodder"), mediumFodderEnemy = AssetGuid.Of("enemy_medium"),
        hardFodderEnemy = AssetGuid.Of("enemy_hard"), pistolEnemy = AssetGuid.Of("enemy_pistol"),
        burstRifleEnemy = AssetGuid.Of("enemy_burst"), grenadeEnemy = AssetGuid.Of("enemy_grenade"),
        shotgunEnemy = AssetGuid.Of("enemy_shotgun"), sniperEnemy = AssetGuid.Of("enemy_sniper"),
        bruteEnemy = AssetGuid.Of("enemy_brute"), missileEnemy = AssetGuid.Of("enemy_missile");

    const int SizeOfGroup = 4;

    static readonly AssetGuid[] enemies =
    [
        fodderEnemy, mediumFodderEnemy, hardFodderEnemy, pistolEnemy, burstRifleEnemy, grenadeEnemy, shotgunEnemy, sniperEnemy,
        bruteEnemy, missileEnemy,
    ];

    /// <summary>Lets testers fill the next raids with a single kind of enemy: its index in <c>enemies</c>. 0: all kinds, as usual. This only works in raids
    /// that the player plays alone.</summary>
    public static int overrideSpawnType { get; set => field = Math.Clamp(value, 0, enemies.Length - 1); }

    /// <summary>Spawns a random group of enemies at this place. Does nothing at home, where the simulation ignores the command.</summary>
    public void SpawnRandomPattern(FixedVector3 position)
    {
        if (Q.FP.RuntimeConfig.Arrivals.Groups is not { Count: > 0 } groups || enemyTable is not { } table) return;
        Send(new SpawnPatternCommand
        {
            Pattern = Random.Pick(groups).Value, Position = position,
            Prototypes = [.. Enumerable.Range(0, SizeOfGroup).Select(_ => table.enemyPool.WeightedRandomValue(Random))],
        });
    }

    public void SpawnDrop(FixedVector3 position)
    {
        foreach (var item in lootTable!.GetLootDropItems(1, GameAssets.Only<ItemDatabase>(), Mode.id, Random))
            SpawnDrop(position, item with { InstanceID = ItemIdGenerator.Next() });
    }

    public void SpawnDrop(FixedVector3 position, InventoryItem item) => Send(new SpawnDropCommand
    {
        Map = Q.FP.MapAsset!.Id,
        DropLootSpawnInfo = new() { Position = position, Items = [item], IsSolo = true, LootPointType = LootPointType.Drop },
    });
}
