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

    /// They fell on the middle of the map instead.
    [Theory]
    [InlineData(56, 55)]
    [InlineData(300, 400)] // where there is no ground far and wide
    public void A_wave_comes_to_whom_it_is_for_also_at_the_edge_of_the_map(int edge, int farthest)
    {
        var ground = GameAssets.Find<MapDrawing>("desert").NavMeshes.First();
        var centre = new FixedVector3(edge, 0, edge);
        foreach (var wave in Enumerable.Repeat(mode.spawningSequenceInfos, 40).SelectMany(static each => each))
        {
            var places = waves.Wave(wave, centre, ground, default).EnemySpawnData.SelectMany(static group => group.Positions);
            Assert.All(places, place =>
            {
                Assert.InRange(FixedVector3.Distance(place, centre).ToInt(), 0, farthest);
                Assert.True(ground.TryFindNearest(place, out var outside, NavMesh.NoRegion) && FixedVector3.Distance(place, outside) < 1, "In a house.");
            });
        }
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

    [Fact]
    public void Supplies_fall_on_open_ground_more_often_than_beside_rocks()
    {
        var ground = GameAssets.Find<MapDrawing>("desert").NavMeshes.First();
        var sizes = Enumerable.Range(0, ground.TriangleCount).Select(ground.Triangle).Select(SizeOf).Order().ToArray();
        var small = sizes[sizes.Length / 2];
        var beside = Enumerable.Range(0, 400).Select(_ => waves.DropPlace(ground)).Count(place =>
            Enumerable.Range(0, ground.TriangleCount).Select(ground.Triangle).Where(triangle => SizeOf(triangle) <= small)
                .Any(triangle => Holds(triangle, place)));
        Assert.InRange(beside, 0, 100);   // half of all triangles, but little ground

        static double SizeOf((FixedVector3 A, FixedVector3 B, FixedVector3 C, int, int) t) => Math.Abs(Turn(t.A, t.B, t.C));
        static double Turn(FixedVector3 a, FixedVector3 b, FixedVector3 c) =>
            ((double)(b.X - a.X).Raw * (c.Z - a.Z).Raw) - ((double)(b.Z - a.Z).Raw * (c.X - a.X).Raw);
        static bool Holds((FixedVector3 A, FixedVector3 B, FixedVector3 C, int, int) t, FixedVector3 p)
        {
            var (x, y, z) = (Turn(t.A, t.B, p), Turn(t.B, t.C, p), Turn(t.C, t.A, p));
            return (x >= 0 && y >= 0 && z >= 0) || (x <= 0 && y <= 0 && z <= 0);
        }
    }
}
