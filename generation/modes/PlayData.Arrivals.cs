namespace Draskel.Generation;

public sealed partial class PlayData
{
    private static readonly List<FPWeightedValue<AssetRefEntityPrototype>> Groups =
    [
        new() { Value = AssetGuid.Of("pattern_ring"), Weight = 40 }, new() { Value = AssetGuid.Of("pattern_pack"), Weight = 35 },
        new() { Value = AssetGuid.Of("pattern_pincer"), Weight = 25 },
    ];

    /// <summary>What the simulation needs to send enemies and supplies during the raid, and the rules of each of the mode's modifiers. The simulation draws
    /// enemies and times with its own random numbers.</summary>
    public RaidArrivals ArrivalsIn(AssetDatabase assets)
    {
        var isRaid = gameMode == GameMode.Raid;
        var coming = new RaidArrivals
        {
            Modifiers = [.. gameModifiers.Select(modifier => assets.Find<GameModifier>(modifier.Value.Id)!.InRaid)],
            Waves = isRaid ? [.. spawningSequenceInfos.Select(static info => info.Wave)] : [],
            Groups = Groups, Enemies = [.. enemyTables.Select(table => assets.Find<EnemyTable>(table.Value.Id)!.enemyPool.ToWhole())],
            GroupsForNoise = surpriseAttackGroups, HelicopterRate = isRaid ? draskelSurpriseAttackRate : 0,
        };
        if (isRaid && constantSurpriseAttackWaitTimeInSeconds.x <= Never)
        {
            coming.AmbushesFrom = constantSurpriseAttackWaitTimeInSeconds.x;
            coming.AmbushesTo = constantSurpriseAttackWaitTimeInSeconds.y;
        }

        if (HasSupplies)
        {
            coming.SuppliesFrom = constantWaitDropTimeInSeconds.x;
            coming.SuppliesTo = constantWaitDropTimeInSeconds.y;
        }

        return coming;
    }

    internal bool HasSupplies => gameMode == GameMode.Raid && constantWaitDropTimeInSeconds.x <= Never;

    /// <summary>How many supply drops can fall in one raid.</summary>
    internal int MostSupplies => HasSupplies ? TimerRaid / constantWaitDropTimeInSeconds.x : 0;
}
