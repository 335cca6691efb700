/*
 * Checks the life of a battle pass through a `HomePlayer`, whose clock the tests move with `Wait`
 * while the game is open and with `Restart` while it is closed. Opening the mission board starts
 * the first pass, so the tests begin there. `Check` lets a pass notice that its time is up, and
 * `TryBeginNext` pays the rewards left over and starts the next season.
 */
namespace Draskel.Accounts.Tests;

public class BattlePassTests
{
    /// <summary>
    /// In seconds. `TwoWeeks` is 14 * 86,400, the time that the first pass has left when the board
    /// opens. `Quarter` is a little over 91 days (7,862,400 seconds), enough to go from the start
    /// of one season into the next.
    /// </summary>
    private const int TwoWeeks = 1_209_600, Quarter = 7_900_000;

    private readonly HomePlayer _player = new();

    /// <summary>
    /// Asks for the current pass at each use, because a restart or a new season may change which
    /// one that is.
    /// </summary>
    private BattlePass Pass => _player.Passes.Current;

    [Fact]
    public void Points_count_from_the_day_on_which_the_mission_board_opens()
    {
        _player.Passes.TryAddXP(100);
        _player.Open(Buildings.BuildingShopId);
        Assert.Equal((0, BattlePass.StateBP.NoStarted), (Pass.XPBattlePass, Pass.CurrentState));

        _player.Open(Buildings.BuildingMissionBoardId);
        for (var i = 0; i < 3; i++) _player.Passes.TryAddXP(40);
        Assert.Equal((120, 2), (Pass.XPBattlePass, Pass.GetLevelBattlePass()));
        Assert.Equal(TimeSpan.FromSeconds(TwoWeeks), _player.Passes.GetTimeLeft());

        // Far more points than the pass can hold: they stop at 2700, on level 10.
        _player.Passes.TryAddXP(1_000_000);
        Assert.Equal((2700, 10), (Pass.XPBattlePass, Pass.GetLevelBattlePass()));
    }

    [Fact]
    public void Rewards_are_given_once_and_only_for_steps_that_are_reached()
    {
        _player.Open(Buildings.BuildingMissionBoardId);
        var told = 0;
        _player.Passes.OnStaticCollectReward += _ => told++;

        // Without any points, both rewards of the first step are open, but none of the second.
        // Collecting the free one leaves 1.
        Assert.Equal(2, Pass.GetAvailableRewardCount());
        Assert.True(_player.Passes.Collect(Pass.ListStep[0].FreeReward));
        Assert.False(_player.Passes.Collect(Pass.ListStep[0].FreeReward));
        Assert.False(_player.Passes.Collect(Pass.ListStep[1].FreeReward));

        Assert.Equal((100, 1, 1), (_player.Gold.Amount, told, Pass.GetAvailableRewardCount()));
    }

    [Fact]
    public void A_restart_keeps_points_rewards_and_the_time_that_is_left()
    {
        _player.Open(Buildings.BuildingMissionBoardId);
        _player.Passes.TryAddXP(300);
        _player.Passes.Collect(Pass.ListStep[1].PremiumReward);

        _player.Restart(secondsAway: 600);

        // 300 points open six rewards; one was collected before the restart.
        Assert.Equal((300, BattlePass.StateBP.OnGoing, 5), (Pass.XPBattlePass, Pass.CurrentState, Pass.GetAvailableRewardCount()));
        Assert.Equal(TimeSpan.FromSeconds(TwoWeeks - 600), _player.Passes.GetTimeLeft());
        Assert.False(_player.Passes.Collect(Pass.ListStep[1].PremiumReward));
    }

    /// <summary><c>restarts</c>. 0: the game stays open. 1: it is closed when the pass ends. 2: it is closed once more before the player is at home.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    public void The_next_season_begins_at_home_and_pays_what_was_won_on_the_last_one(int restarts)
    {
        _player.Open(Buildings.BuildingMissionBoardId);
        _player.Passes.Collect(Pass.ListStep[0].FreeReward);
        // With 100 points, two steps are reached, whose four rewards are worth 400 gold. In the
        // first round, one of them (100 gold) is already collected, so 3 are paid and the gold
        // grows from 100 to 400. In the second round all 4 are paid, which makes 800.
        foreach (var (season, time, rewards, gold) in new[] { ("season_2031_2", TwoWeeks + 1, 3, 400), ("season_2031_3", Quarter, 4, 800) })
        {
            _player.Passes.TryAddXP(100);
            Assert.Null(_player.Passes.TryBeginNext());
            if (restarts == 0) _player.Wait(time);
            for (var i = 0; i < restarts; i++)
            {
                _player.Restart(i == 0 ? time : 0);
                _player.Wait(1);
            }

            _player.Passes.Check();

            Assert.Equal((BattlePass.StateBP.End, 100), (Pass.CurrentState, Pass.XPBattlePass));
            // The order in the tuple matters: `TryBeginNext` runs first, so the gold is read after
            // the payment.
            Assert.Equal((rewards, gold), (_player.Passes.TryBeginNext(), _player.Gold.Amount));
            Assert.Equal((season, BattlePass.StateBP.OnGoing, 0, 2), (Pass.IdBattlePass, Pass.CurrentState, Pass.XPBattlePass, Pass.GetAvailableRewardCount()));
            Assert.Null(_player.Passes.TryBeginNext());
        }
    }

    [Fact]
    public void Whose_pass_has_lost_its_last_steps_keeps_the_others()
    {
        _player.Open(Buildings.BuildingMissionBoardId);
        _player.Passes.TryAddXP(2000);
        _player.Passes.Collect(Pass.ListStep[1].PremiumReward);
        var saved = _player.Passes.ToSave();
        // Makes a save with two steps more than the pass has now. The clone is needed because a
        // JSON node can't have two parents.
        for (var i = 0; i < 2; i++) saved["ListStep"]!.AsArray().Add(saved["ListStep"]![0]!.DeepClone());
        saved["CurrentXP"] = 4000;

        _player.Passes.FromSave(saved);
        Assert.Equal((2700, true), (Pass.XPBattlePass, Pass.ListStep[1].PremiumReward.IsCollected));
    }

    /// <summary>Players must not collect the same rewards again by setting their clocks forward and back.</summary>
    [Fact]
    public void Setting_the_clock_forth_and_back_pays_nothing_twice()
    {
        _player.Open(Buildings.BuildingMissionBoardId);
        _player.Wait(TwoWeeks + 1);
        _player.Passes.TryBeginNext();
        _player.Passes.Collect(Pass.ListStep[0].FreeReward);

        _player.Wait(Quarter);
        _player.Passes.Check();
        Assert.Equal(BattlePass.StateBP.End, Pass.CurrentState);
        // The ended pass is still the current one, as `TryBeginNext` wasn't called after its end.
        // The clock is back at the moment when the reward was collected.
        _player.Restart(-Quarter);

        Assert.Equal("season_2031_2", Pass.IdBattlePass);
        Assert.False(_player.Passes.Collect(Pass.ListStep[0].FreeReward));
    }

    /// <summary>A player whose clock is wrong may open the game on a day that is still to come.</summary>
    [Fact]
    public void A_season_is_as_it_was_left_after_days_in_the_next_ones()
    {
        _player.Open(Buildings.BuildingMissionBoardId);
        _player.Wait(TwoWeeks + 1);
        _player.Passes.TryBeginNext();
        _player.Passes.TryAddXP(300);
        _player.Passes.Collect(Pass.ListStep[0].FreeReward);

        // The first round goes one quarter ahead and back. The second goes ahead in two steps and
        // returns in a single jump of 15,800,000 seconds, so the season must survive more than one
        // change.
        for (var quarters = 1; quarters <= 2; quarters++)
        {
            for (var i = 0; i < quarters; i++)
            {
                _player.Restart(Quarter);
                _player.Passes.TryBeginNext();
            }

            _player.Restart(-Quarter * quarters);
            Assert.Equal(("season_2031_2", BattlePass.StateBP.OnGoing, 300), (Pass.IdBattlePass, Pass.CurrentState, Pass.XPBattlePass));
            Assert.False(_player.Passes.Collect(Pass.ListStep[0].FreeReward));
        }
    }
}
