namespace Draskel.Client.Tests;

public class MissionScreenTests : MenuTest
{
    private static Missions Missions => MissionManager.Instance!.Missions;
    private static MissionUIProgress Popup => Assert.Single(Scenes.FindAll<MissionUIProgress>());

    /// <summary>Keeps two missions on the board. Others would show popups, too.</summary>
    public MissionScreenTests()
    {
        foreach (var mission in Missions.ListCurrentMission[0].CurrentMission.ToArray())
            if (mission.IdMission is not ("normal_kills" or "normal_out")) mission.CancelMission();
    }

    [Fact]
    public void Half_done_and_done_missions_are_shown_one_after_the_other()
    {
        Kill(13);
        Frame(2);
        Assert.Equal(("Defeat 25 enemies", "0 / 25"), (Popup.Title, Popup.ProgressText.Value));
        Frame(70);
        Assert.Equal("13 / 25", Popup.ProgressText.Value);

        // Both missions have new progress, and wait until the popup is free. Daily missions, which would show popups too, haven't begun yet.
        Missions.Tell(new Extracted());
        Missions.Tell(new Extracted());
        Kill(12);
        Frame(160);
        Assert.Equal(("Extract 3 times", "0 / 3"), (Popup.Title, Popup.ProgressText.Value));
        Frame(230);
        Assert.Equal(("Defeat 25 enemies", "12 / 25"), (Popup.Title, Popup.ProgressText.Value));
        Frame(250);
        Assert.False(Popup.IsShown);
    }

    [Fact]
    public void A_mission_of_the_board_pays_as_soon_as_it_is_done()
    {
        var mission = Missions.ListCurrentMission[0].CurrentMission.OfType<MissionKillEnemies>().First();
        var gold = ResourceManager.Instance!.Gold;
        Kill(24);
        Assert.Equal(0, gold.Amount);
        Kill(2);
        Assert.Equal((mission.GoldAtOnce, true), (gold.Amount, gold.Amount > 0));
    }

    [Fact]
    public void A_popup_that_had_to_wait_shows_no_more_than_was_asked_for()
    {
        Popup.DisplayMissionProgress("Defeat 30 enemies", 35, 30);
        for (var (i, shown) = (0, 15); i < 70; i++)
        {
            // The number counts up to its end.
            var words = Popup.ProgressText.Value.Split(' ');
            Assert.Equal(("/", "30"), (words[1], words[2]));
            Assert.InRange(int.Parse(words[0]), shown, 30);
            shown = int.Parse(words[0]);
            Frame();
        }
        Assert.Equal("30 / 30", Popup.ProgressText.Value);
    }

    /// <summary>In a raid the popup stands lower while the character is near the upper edge.</summary>
    [Fact]
    public void Nothing_stays_of_a_popup_that_has_gone_wherever_it_stood()
    {
        ((UiRect)Popup.Node.Parent!).Anchored = new(0, -640);
        Kill(13);
        Frame(70);
        Assert.True(Popup.ProgressText.Node.ActiveInTree);
        Frame(250);
        Assert.False(Popup.IsShown || Popup.ProgressText.Node.ActiveInTree);
    }

    /// <summary>A session's end kills all tweens, and the popup would stand still for ever.</summary>
    [Fact]
    public void A_popup_that_the_end_of_a_session_stops_makes_room_for_the_next()
    {
        Kill(13);
        Missions.Tell(new Extracted());
        Frame(20);
        Tweens.KillAll();
        MultiplayerManager.OnDisconnectedEvent.Raise();
        Ui.HideLoading();
        Frame(64);
        Assert.Equal(("Extract 3 times", true), (Popup.Title, Popup.IsShown));
    }

    [Fact]
    public void Missions_of_the_battle_pass_pay_their_points_in_its_screen()
    {
        BuildingsManager.Instance!.Buildings.SetStateBuilding(BuildingsManager.BuildingMissionBoardId, Building.BuildingState.Open);
        Frame();
        Kill(20);
        var screen = Open<BattlePassScreen>();
        Click("Missions");
        var rows = screen.Missions.Displayers;
        var kills = rows.First(static row => row.Mission is MissionKillEnemies);
        Assert.Equal((17, "20 / 20", "50 points"), (rows.Count, kills.TextProgress, kills.TextReward));

        Click("Collect");
        Assert.Equal((50, Mission.MissionState.Ended), (BattlePassManager.Instance!.Current.XPBattlePass, kills.Mission.State));
        Assert.Equal(50, (int)SaveManager.SaveObject.Save["BattlePass"]!["CurrentXP"]!);
        Assert.Equal("Ended", (string?)SaveManager.SaveObject.Save["CurrentMission"]![1]!["CurrentMission"]![rows.ToList().IndexOf(kills)]!["State"]);

        // Daily missions come again on the next day, and no others.
        Kill(10);
        Frame();
        Click("Collect");
        Assert.Equal(("Done", "New tomorrow", "60 points"), (kills.Prospect, rows[7].Prospect, rows[8].Prospect));

        Click("Rewards");
        Assert.True(screen.Track!.Node.Active);
    }

    /// <summary>Points that were collected after the pass's last step would be lost. A mission that the next pass doesn't restart pays them there.</summary>
    [Fact]
    public void No_mission_is_collected_for_a_complete_pass()
    {
        BuildingsManager.Instance!.Buildings.SetStateBuilding(BuildingsManager.BuildingMissionBoardId, Building.BuildingState.Open);
        Frame();
        var pass = BattlePassManager.Instance!.Current;
        Kill(30);
        Assert.Equal(2, BattlePassMissionUI.CountCompleted());
        pass.AddXP(pass.MaxXP);
        Assert.Equal(0, BattlePassMissionUI.CountCompleted());

        Open<BattlePassScreen>();
        Click("Missions");
        var rows = Scenes.FindAll<BattlePassMissionDisplayerUI>().Where(static row => row.Mission is MissionKillEnemies).ToArray();
        Assert.Equal(["Next pass", "Pass complete"], rows.Select(static row => row.Prospect));
        foreach (var row in rows) row.ActionOnDisplayer();
        Assert.All(rows, static row => Assert.Equal(Mission.MissionState.Completed, row.Mission.State));
    }

    private static void Kill(int enemies)
    {
        for (var i = 0; i < enemies; i++) Missions.Tell(new EnemyKilled(default));
    }
}
