/*
 * Turns a hand-written map drawing into game content and checks both outcomes: a good drawing
 * yields colliders, door entities and a nav mesh, a spoiled one yields a problem text. Read writes
 * the drawing into the test's own temporary folder and reads that folder as content, so the
 * asset's name, yard, comes from the file name. Spoiled drawings are Yard with one piece replaced,
 * so Yard itself has to stay free of problems. The last test surveys the maps in the game's own
 * content folder instead.
 */
namespace Draskel.Simulation.Tests;

public sealed class MapTests : IDisposable
{
    /// <summary>Four spawn points, an exit, a turned wall, a round one, a low one, and a house with two doors.</summary>
    private const string Yard = """
        {
          "size": [60, 60], "biome": "desert",
          "blocks": [[10, 0, 4, 2, 90]],
          "rounds": [[-10, 0, 1.5]],
          "low": [[0, 10, 4, 0.8]],
          "houses": [[0, -20, 10, 8, "NE"]],
          "spawns": [[-20, 20], [20, 20], [-20, -20], [20, -20]],
          "exits": [[0, 20]],
          "props": [["ruin", 10, 0, 90, [4, 2]], ["well", -10, 0, 0, 3], ["fence", 0, 10, 0, [4, 0.8]], ["house", 0, -20, 0, [10, 8]]]
        }
        """;

    /// <summary>
    /// xUnit builds a new instance for each test case, so no case finds the drawing of another one
    /// here.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("maps").FullName;

    [Fact]
    public void A_drawing_becomes_colliders_entities_and_ground()
    {
        var content = Read(Yard);
        Assert.Empty(content.Problems);
        var map = content.Assets.Find<MapAsset>("yard")!;

        // First come the colliders of the turned, the round and the low wall, then the house's walls, the walls around the map, and the floor.
        Assert.Equal([Layers.Walls, Layers.Walls, Layers.Props], map.StaticColliders[..3].Select(collider => collider.Layer));
        Assert.Equal(3 + 4 + 4 + 1, map.StaticColliders.Length);
        // The block is drawn with a turn of 90, so its forward axis has to point right.
        Assert.Equal(FixedVector3.Right, map.StaticColliders[0].Rotation * FixedVector3.Forward);

        Assert.Equal(4, map.EntityPrototypes[0].Find<GameMapPrototype>()!.Layout!.Spawns.Length);
        var doors = map.EntityPrototypes[1..].Select(entity => entity.Find<DoorPrototype>()!).ToArray();
        // Links count from one. The door at index 1 has link 3 and leads to index 2, whose link 2
        // leads back; indices 3 and 4 are paired in the same way by 5 and 4.
        Assert.Equal([(3, false), (2, true), (5, false), (4, true)],
            doors.Select(door => (door.DoorLink.SceneIndexPlusOne, (bool)door.IsInside)));

        var mesh = content.Assets.Find<NavMesh>(map.FindNavMesh("Navmesh")!.Id)!;
        // The house's floor belongs to the mesh, but to a region of its own: no way leads from it
        // to the origin on foot.
        Assert.True(mesh.Contains(new(0, 0, -20)) && !mesh.Contains(new(0, 0, -20), NavMesh.NoRegion));
        Assert.False(mesh.TryFindWay(new(0, 0, -20), default, []));
        var outside = map.EntityPrototypes[1].Find<Transform3DPrototype>()!.Position;
        Assert.True(mesh.TryFindNearest(outside, out var nearest) && FixedVector3.Distance(nearest, outside) > Fixed.Ratio(99, 100));
    }

    /// <summary>
    /// Several rows rest on Yard's numbers. An exit at (0, 12) has 1.6 free because the low wall
    /// ends at 10 + 0.8 / 2 = 10.4, and a spawn at (-11, 0) lies within the round wall's radius of
    /// 1.5. Moving the ruin from 10 to 12 spoils two things at once, hence two rows.
    /// </summary>
    [Theory]
    [InlineData("\"blocks\": [", "\"blocks\": [[0, 0, 3, 3], ", "cover the origin")]
    [InlineData("\"blocks\": [", "\"blocks\": [[0, 0.4, 60, 0.4], ", "thinner than 0.5")]
    [InlineData("\"blocks\": [", "\"blocks\": [[0, 3, 60, 1], ", "shut off ground")]
    [InlineData("\"blocks\": [", "\"blocks\": [[11, 1, 4, 4], ", "stands in the obstacle")]
    [InlineData("[60, 60]", "[60, 5000]", "within 256 units of the origin")]
    [InlineData("\"blocks\": [", "\"blocks\": [[0, 0, 140737488355327, 1], ", "reaches 256 units from the origin")]
    [InlineData("10, 8, \"NE\"", "10, 1, \"NE\"", "smaller than 3")]
    [InlineData("\"ruin\", 10", "\"ruin\", 12", "at (10, 0) can't be seen")]
    [InlineData("\"ruin\", 10", "\"ruin\", 12", "at (12, 0) looks solid")]
    [InlineData("\"ruin\"", "\"riun\"", "\"riun\", which is no prop")]
    [InlineData("\"NE\"", "\"NX\"", "Write the sides with a door")]
    [InlineData("[-20, 20]", "[-11, 0]", "at (-11, 0) can't be reached")]
    [InlineData("[-20, 20]", "[0, -20]", "is in a house")]
    [InlineData("\"exits\": [[0, 20]]", "\"exits\": [[0, 12]]", "has 1.6 free around it and needs 3.5")]
    [InlineData("\"exits\": [[0, 20]]", "\"exits\": []", "Add a landing site")]
    [InlineData("\"exits\"", "\"loot\": [[5, 5, \"Crate\", \"Small\"]], \"exits\"", "would stay empty and unguarded")]
    [InlineData("\"exits\"", "\"loot\": [[5, 5, \"Crate\", \"Big\"]], \"exits\"", "shares the exit at (0, 20)")]
    [InlineData("\"exits\"", "\"triggers\": [{\"name\": \"yard\", \"at\": [0, 0, 0]}], \"exits\"", "needs either a size or a radius")]
    public void A_map_that_could_not_be_played_is_refused(string part, string wrong, string problem)
    {
        // Replace leaves the text as it is when it doesn't find the part, so a row that no longer
        // matches Yard is caught here.
        Assert.Contains(part, Yard);
        Assert.Contains(Read(Yard.Replace(part, wrong)).Problems, found => found.Text.Contains(problem));
    }

    [Fact]
    public void Every_raid_map_gives_all_squads_the_same_chances()
    {
        var maps = GameContent.Read(GameContent.Folder, new DraskelGame()).Assets.All.OfType<MapDefinition>()
            .Where(map => map.Loot.Length > 0).ToArray();
        // Assert.All passes on an empty array, so without this line the test would succeed with no
        // raid map at all.
        Assert.NotEmpty(maps);
        Assert.All(maps, map => Assert.Empty(new MapSurvey(map).Problems));
    }

    public void Dispose() => Directory.Delete(_folder, true);

    private GameContent Read(string map)
    {
        Directory.CreateDirectory(Path.Combine(_folder, "maps"));
        File.WriteAllText(Path.Combine(_folder, "maps", "yard.map.json"), map);
        return GameContent.Read(_folder, new DraskelGame());
    }
}
