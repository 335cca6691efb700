namespace Draskel.Generation;

public sealed partial class PlayData
{
    /// What the raid's leader may bring in where others play with him.
    public RaidLimits LimitsIn(AssetDatabase assets)
    {
        EnemyTable[] tables = [.. enemyTables.Select(table => assets.Find<EnemyTable>(table.Value.Id)!)];
        LootTable[] loot = [.. lootTables.Select(table => assets.Find<LootTable>(table.Value.Id)!)];
        return new()
        {
            PotGold = loot.Max(static table => table.GoldPotGoldAmount.y), Pots = loot.Max(static table => table.GoldPotAmountPerSpawnPoint.y),
            BoxItems = itemCountRange.y, BoxGold = loot.Max(static table => table.MostGold),
            EnemyBudget = gameMode == GameMode.Raid ? enemyBudget : 0,
            SpawnDistance = assets.All.OfType<BalancingSettings>().FirstOrDefault()?.raduisSpawnExtractEnemies ?? 0,
            Maps = [.. mapPool], Seconds = TimerRaid, Devices = [.. InterectablePool.Select(static device => device.Value)],
            Enemies =
            [
                .. tables.SelectMany(static table => table.enemyPool).Select(static enemy => enemy.Value),
                .. tables.Select(static table => table.fillEnemy),
                .. spawningSequenceInfos.SelectMany(static wave => wave.enemyPool).Select(static enemy => enemy.Value),
                .. spawningSequenceInfos.SelectMany(static wave => wave.enemyPattern),
            ],
            Modifiers = [.. gameModifiers.Select(modifier => assets.Find<GameModifier>(modifier.Value.Id)!.Limits)],
            Waves = [.. spawningSequenceInfos.Select(static wave => wave.Limits)],
            SecondsBetweenAmbushes = Seconds(constantSurpriseAttackWaitTimeInSeconds),
            SecondsBetweenDrops = Seconds(constantWaitDropTimeInSeconds), GroupsForNoise = surpriseAttackGroups,
        };

        static int Seconds(IntPair wait) => wait.x > Never ? 0 : wait.x;
    }
}
