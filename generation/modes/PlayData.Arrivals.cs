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
        var isRaid = GameMode == GameMode.Raid;
        var coming = new RaidArrivals
        {
            Modifiers = [.. GameModifiers.Select(modifier => assets.Find<GameModifier>(modifier.Value.Id)!.InRaid)],
            Waves = isRaid ? [.. SpawningSequenceInfos.Select(static info => info.Wave)] : [],
            Groups = Groups, Enemies = [.. EnemyTables.Select(table => assets.Find<EnemyTable>(table.Value.Id)!.EnemyPool.ToWhole())],
            GroupsForNoise = SurpriseAttackGroups, HelicopterRate = isRaid ? DraskelSurpriseAttackRate : 0,
        };
        if (isRaid && ConstantSurpriseAttackWaitTimeInSeconds.X <= Never)
        {
            coming.AmbushesFrom = ConstantSurpriseAttackWaitTimeInSeconds.X;
            coming.AmbushesTo = ConstantSurpriseAttackWaitTimeInSeconds.Y;
        }

        if (HasSupplies)
        {
            coming.SuppliesFrom = ConstantWaitDropTimeInSeconds.X;
            coming.SuppliesTo = ConstantWaitDropTimeInSeconds.Y;
        }

        return coming;
    }

    internal bool HasSupplies => GameMode == GameMode.Raid && ConstantWaitDropTimeInSeconds.X <= Never;

    /// <summary>How many supply drops can fall in one raid.</summary>
    internal int MostSupplies => HasSupplies ? TimerRaid / ConstantWaitDropTimeInSeconds.X : 0;
}
