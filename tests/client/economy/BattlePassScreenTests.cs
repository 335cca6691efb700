/*
 * Gives points to the battle pass through its manager, and checks that the screen shows, collects
 * and saves the rewards. The first step takes 100 points, the second 150 and the third 200, and a
 * step can be collected from as soon as it has begun. So 120 points leave the player at 20 of 150
 * with two steps begun, each with a free and a premium reward: four rewards in all. Most tests
 * build on these numbers.
 */
namespace Draskel.Client.Tests;

/// <summary>Uses the battle pass's screen mostly with keys, like a player without a mouse.</summary>
public sealed class BattlePassScreenTests : MenuTest
{
    private static BattlePassScreen Screen => Ui.GetScreen<BattlePassScreen>()!;
    private static BattlePassManager Manager => BattlePassManager.Instance!;

    public BattlePassScreenTests() =>
        BuildingsManager.Instance!.Buildings.SetStateBuilding(BuildingsManager.BuildingMissionBoardId, Building.BuildingState.Open);

    [Fact]
    public void Keys_alone_collect_all_that_waits_and_save_it()
    {
        Manager.TryAddXP(120);
        Open<BattlePassScreen>();
        // Four rewards wait, so six strikes leave two to spare. The test doesn't save anything
        // itself: what the save object holds below got there while the rewards were collected.
        for (var i = 0; i < 6; i++) Strike(Key.F);

        Assert.Equal(0, Manager.Current.GetAvailableRewardCount());
        Assert.Equal((400, 5), (ResourceManager.Instance!.Gold.Amount, ResourceManager.Instance.HardCurrency.Amount));
        Assert.Equal(400, (int)SaveManager.SaveObject.Save["gold"]!["amount"]!);
        Assert.True((bool)SaveManager.SaveObject.Save["BattlePass"]!["ListStep"]![1]!["PremiumReward"]!["IsCollected"]!);

        // The lesson is saved as done at once, in case the program ends here.
        Assert.True((bool)SaveManager.SaveObject.Save["BattlePassTutorialDone"]!);

        Strike(Key.Escape);
        Assert.False(Screen.IsOpen);
    }

    [Fact]
    public void Keys_alone_reach_the_end_of_the_track()
    {
        // So many points reach the end of the track, so the keys have to get through all its
        // steps.
        Manager.TryAddXP(10_000);
        Open<BattlePassScreen>();
        for (var i = 0; i < 20; i++)
        {
            Strike(Key.F);
            Frame(20);
        }
        Assert.Equal(0, Manager.Current.GetAvailableRewardCount());
    }

    [Fact]
    public void What_is_reached_while_nobody_looks_can_be_collected_at_the_next_visit()
    {
        Open<BattlePassScreen>();
        Strike(Key.Escape);
        // The points come while the screen is closed, so the second opening has to bring the track
        // up to date: two steps with two rewards each.
        Manager.TryAddXP(120);
        Open<BattlePassScreen>();
        Assert.Equal(4, Screen.Track!.Rewards.Count(static reward => reward.ButtonCollect.Node.ActiveInTree));
    }

    [Fact]
    public void With_nothing_to_collect_the_next_step_is_in_view()
    {
        var begun = Manager.Current.ListStep[0];
        // The first step has begun without any points. When both its rewards are taken, nothing
        // waits any more, and the view must still start at the left edge.
        Assert.True(Manager.Passes.Collect(begun.FreeReward) && Manager.Passes.Collect(begun.PremiumReward));
        Ui.ShowPopup<BattlePassScreen>();
        Frame();

        // The track stands at its beginning from the first frame on, without a gap before the first step.
        var track = Screen.Node.InChildren<ScrollArea>()!.Content;
        Assert.Equal(0, track.Anchored.X, .1f);
        Frame(60);
        Assert.Equal(0, track.Anchored.X, .1f);
    }

    [Fact]
    public void Each_page_tells_how_much_waits_on_the_other()
    {
        Manager.TryAddXP(120);
        Open<BattlePassScreen>();
        MissionManager.Instance!.GetBattlePassMission()[0].CompleteMission();
        // The count is that of the page which isn't shown: one finished mission while the rewards
        // are in view, then four rewards while the missions are.
        Assert.Equal(1, Screen.News.NotificationCount);
        Click("Missions");
        Assert.Equal(4, Screen.News.NotificationCount);
    }

    /// <summary>When the player gets points, the gauge fills up for the old step before it begins the new one.</summary>
    [Fact]
    public void Points_that_come_while_the_player_looks_count_up()
    {
        Manager.TryAddXP(120);
        Open<BattlePassScreen>();
        Assert.Equal("20 / 150", Screen.Progress.Progress);

        // 20 + 180 = 200 points fill the 150 of the old step and leave 50 for the new one. After
        // 10 frames the gauge is still on its way through the old step, and 40 frames later it has
        // arrived.
        Manager.TryAddXP(180);
        Frame(10);
        Assert.EndsWith("/ 150", Screen.Progress.Progress);
        Assert.NotEqual("20 / 150", Screen.Progress.Progress);
        Frame(40);
        Assert.Equal("50 / 200", Screen.Progress.Progress);

        Manager.TryAddXP(10_000);
        Frame(60);
        Assert.Equal("MAX", Screen.Progress.Progress);
    }

    [Fact]
    public void Scrolling_leaves_no_garbage() => ScrollWithoutGarbage(Open<BattlePassScreen>());
}
