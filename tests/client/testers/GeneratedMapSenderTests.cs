namespace Draskel.Client.Tests;

public sealed class GeneratedMapSenderTests : PlayedTest
{
    [Fact]
    public void The_leader_gives_the_session_a_map_with_one_block_of_its_own()
    {
        Scenes.Load(GameScenes.Start);
        Frame();
        InScene(new GeneratedMapSender { MapTemplate = "desert" });
        MapAsset? map = null;
        for (var i = 0; i < 600 && map == null; i++)
        {
            Frame();
            if (Q.IsRunning) map = Q.FV.FindAsset<MapAsset>(AssetGuid.Of(GeneratedMapSender.MapPath));
        }

        // Four of the five walls are the map's edges.
        var walls = Array.FindAll(map!.StaticColliders, collider => collider.Layer == Layers.Walls);
        Assert.Equal(5, walls.Length);
        Assert.Single(walls, wall => Fixed.Abs(wall.Position.X) <= 10 && Fixed.Abs(wall.Position.Z) <= 10);
    }

    [Fact]
    public void The_leader_gives_the_session_a_ground_with_the_boxes_on_it()
    {
        StartAtHome();
        InScene(new NavMeshGenerate());
        Frame();
        Assert.True(Q.FV.MapAsset!.NavMeshes[0].TryFindNearest(new(2, 0, 2), out var place));
        var box = Q.FV.Create();
        Q.FV.Set(box, new Transform3D { Position = place });
        Q.FV.Set(box, new Container());

        SimulationEvents.Raise(new EventLeaderChanged { Leader = Q.FV.Global.Leader });
        Until(() => Q.FV.Context.Assets.All.OfType<NavMesh>().Any(), "The mesh");
        Assert.False(Q.FV.Context.Assets.All.OfType<NavMesh>().Single().Contains(place));
    }
}
