namespace Draskel.Client.Tests;

public sealed class GeneratedMapTests : ClientTest
{
    [Fact]
    public void A_map_made_here_reaches_the_session_with_its_new_walls()
    {
        Scenes.Load(GameScenes.Start);
        for (var i = 0; i < 2000 && GameManager.Instance?.LocalView.OrNone() == null; i++) Frame();

        MapGenerator.AddStaticBoxCollider(new(3, 4), new(2, 1), 90);
        AssetInjectionUtility.InjectAsset(Q.Game, 0, GeneratedMap.MapPath, MapGenerator.GenerateMap("desert"));
        MapAsset? map = null;
        for (var i = 0; i < 600 && map == null; i++)
        {
            Frame();
            map = Q.FV.FindAsset<MapAsset>(AssetGuid.Of(GeneratedMap.MapPath));
        }
        Assert.Equal(new FixedVector2(3, 4), map!.StaticColliders[0].Position.XZ);
    }
}
