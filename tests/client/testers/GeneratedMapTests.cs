namespace Draskel.Client.Tests;

public sealed class GeneratedMapTests : ClientTest
{
    [Fact]
    public void The_leader_gives_the_session_a_map_with_one_block_of_its_own()
    {
        Scenes.Load(GameScenes.Start);
        Frame();
        InScene(new GeneratedMap { m_MapTemplate = "desert" });
        MapAsset? map = null;
        for (var i = 0; i < 600 && map == null; i++)
        {
            Frame();
            if (Q.IsRunning) map = Q.FV.FindAsset<MapAsset>(AssetGuid.Of(GeneratedMap.MapPath));
        }

        // Four are the map's edges.
        var walls = Array.FindAll(map!.StaticColliders, collider => collider.Layer == Layers.Walls);
        Assert.Equal(5, walls.Length);
        Assert.Single(walls, wall => Fixed.Abs(wall.Position.X) <= 10 && Fixed.Abs(wall.Position.Z) <= 10);
    }
}
