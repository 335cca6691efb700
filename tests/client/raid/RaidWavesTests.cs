namespace Draskel.Client.Tests;

public sealed class RaidWavesTests
{
    static readonly PlayData mode = GameAssets.Find<PlayData>("mode_desert");

    readonly RaidWaves waves = new(mode, GameAssets.Find<EnemyTable>("foes_militia"), GameAssets.Find<Generation.LootTable>("loot_easy"),
        GameAssets.Only<ItemDatabase>(), GameAssets.All, new ClientRandom(1));

    [Fact]
    public void Some_waves_come_again_and_again_and_some_once()
    {
        var came = new Dictionary<SpawningSequenceInfo, List<int>>();
        for (var second = 0; second < 600; second++)
            foreach (var wave in waves.Step(second, 1))
            {
                if (!came.TryGetValue(wave, out var times)) came[wave] = times = [];
                times.Add(second);
            }

        var (again, once, last) =
            (came[mode.spawningSequenceInfos[0]], came[mode.spawningSequenceInfos[1]], came[mode.spawningSequenceInfos[2]]);
        Assert.Equal(60, again[0]);
        Assert.All(again.Zip(again.Skip(1)), pair => Assert.InRange(pair.Second - pair.First, 45, 76));
        Assert.Equal([121], once);
        Assert.Equal([241], last);
    }

    [Fact]
    public void Every_place_of_an_ambush_gets_somebody_and_drops_have_numbers_of_their_own()
    {
        var ambush = waves.Ambush(new(5, 0, 5));
        Assert.Equal(4, ambush.Prototypes.Count);
        AssetRefMapAsset map = AssetGuid.Of("desert");
        Assert.Equal([6100, 6200],
            new[] { waves.Drop(default, map), waves.Drop(default, map) }.Select(drop => drop!.DropLootSpawnInfo.Items[0].InstanceID));
    }
}
