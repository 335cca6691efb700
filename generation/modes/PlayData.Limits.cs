/*
 * Gathers what a mode could bring into a raid from each table, modifier and wave it lists, without
 * drawing any, so the result covers whichever of them a raid gets.
 */
namespace Draskel.Generation;

public sealed partial class PlayData
{
    /// What the raid's leader may bring in where others play with him.
    public RaidLimits LimitsIn(AssetDatabase assets)
    {
        // Weights play no part, so a row of weight 0 counts too. Each id has to resolve: a missing
        // table would be null here and fail when its members are read below.
        EnemyTable[] tables = [.. enemyTables.Select(table => assets.Find<EnemyTable>(table.Value.Id)!)];
        LootTable[] loot = [.. lootTables.Select(table => assets.Find<LootTable>(table.Value.Id)!)];
        return new()
        {
            BoxGold = loot.Max(static table => table.MostGold),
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

        // Takes the lower end of the range. Above `Never` it gives 0: (10001, 10002) becomes 0,
        // while a wait from 10000 stays 10000.
        static int Seconds(IntPair wait) => wait.x > Never ? 0 : wait.x;
    }
}
