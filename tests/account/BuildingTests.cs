using System.Text.Json.Nodes;

namespace Draskel.Accounts.Tests;

public class BuildingTests
{
    private static readonly string[] Ids = ["HQ_Command", "HQ_MissionBoard", "HQ_Shop"];

    [Theory]
    [InlineData(0, 1, "Open Closed NextBuilding")]
    [InlineData(6, 9, "Open Closed NextBuilding")]
    [InlineData(7, 1, "Open Closed NextBuilding")]
    [InlineData(7, 2, "Open NextBuilding Open")]
    [InlineData(8, 2, "Open NextBuilding Open")]
    [InlineData(8, 3, "Open Open Open")]
    public void Buildings_open_with_the_story_and_the_players_level(int chapter, int level, string states)
    {
        var (home, _) = Arrive(new HomePlayer(level: level, chapter: chapter));

        Assert.Equal(states, string.Join(' ', Ids.Select(id => home.GetBuildingData(id)!.State)));
    }

    [Fact]
    public void The_next_building_opens_the_moment_its_last_need_is_met_and_is_told_once()
    {
        var player = new HomePlayer(chapter: 7);
        var (home, told) = Arrive(player);
        Assert.Equal(
        [
            "HQ_Command Closed > Closed", "HQ_Command Closed > Open", "HQ_MissionBoard Closed > Closed", "HQ_Shop Closed > Closed",
            "HQ_Shop Closed > NextBuilding",
        ], told);
        told.Clear();

        player.Reach(2);
        player.Reach(3);
        player.Progress.Story.Set(8);

        Assert.Equal(["HQ_Shop NextBuilding > Open", "HQ_Shop built", "HQ_MissionBoard Closed > Open"], told);
    }

    /// <summary>If a building's requirements are met during a raid, it opens when the player comes home.</summary>
    [Fact]
    public void Nothing_opens_while_nobody_is_there_and_saves_keep_what_is_open()
    {
        var player = new HomePlayer(chapter: 7);
        var (home, told) = Arrive(player);
        home.Leave();
        told.Clear();
        player.Reach(2);
        Assert.Empty(told);

        var later = new Buildings(player.Rules, player.Progress);
        later.FromSave(JsonNode.Parse(home.ToSave().ToJsonString()));
        Assert.True(later.IsNextBuilding(Buildings.BuildingShopId));
        later.OnBuildingUnlocked += building => told.Add(building.Id);
        later.Enter();
        Assert.Equal([Buildings.BuildingShopId], told);
        Assert.True(later.IsOpen(Buildings.BuildingShopId));
    }

    [Fact]
    public void The_builder_works_at_what_nobody_else_works_in()
    {
        var player = new HomePlayer(chapter: 7);
        var (home, _) = Arrive(player);
        Assert.Null(home.GetPriorityBuilding());

        player.Reach(2);
        home.PreviewNextBuilding();
        Assert.Equal(Buildings.BuildingMissionBoardId, home.GetPriorityBuilding()!.Id);
    }

    /// <summary>Designers have taken away the requirements of <c>HQ_Yard</c> since the last save.</summary>
    [Fact]
    public void The_builder_prefers_what_asks_for_nothing()
    {
        var assets = new AssetDatabase();
        foreach (var asset in GameData.Assets.All) assets.Add(asset);
        assets.Add(new BuildingData { Name = "HQ_Yard", Title = "Yard" });
        var home = new Buildings(new RuleContext(assets), new HomePlayer(chapter: 7).Progress);
        home.FromSave(JsonNode.Parse("""[{"id":"HQ_MissionBoard","state":1,"timerID":null},{"id":"HQ_Yard","state":1,"timerID":null}]"""));

        var chosen = new List<string>();
        home.OnStaticStateChange += (building, _, now) =>
        {
            if (building.Id == "HQ_Yard" && now == Building.BuildingState.NextBuilding) chosen.Add(home.GetPriorityBuilding()!.Id);
        };
        home.Enter();
        Assert.Equal(["HQ_Yard"], chosen);
    }

    [Fact]
    public void A_record_that_nobody_can_read_costs_no_other_and_stays()
    {
        var home = new Buildings(GameData.Rules(), new HomePlayer().Progress);
        var saved = JsonNode.Parse("""[{"id":"HQ_Gone","state":2,"timerID":null},{"state":1},{"id":"HQ_Shop","state":2,"timerID":null}]""");

        home.FromSave(saved);

        Assert.True(home.IsOpen(Buildings.BuildingShopId));
        Assert.Equal(["HQ_Gone", "HQ_Shop", null], home.ToSave().Select(record => (string?)record!["id"]));
    }

    private static (Buildings Home, List<string> Told) Arrive(HomePlayer player)
    {
        var home = new Buildings(player.Rules, player.Progress);
        var told = new List<string>();
        home.OnStaticStateChange += (building, before, now) => told.Add($"{building.Id} {before} > {now}");
        home.OnBuildingUnlocked += building => told.Add($"{building.Id} built");
        home.Enter();
        home.PreviewNextBuilding();
        return (home, told);
    }
}
