/*
 * Follows missions through their whole life: begun, counted, completed, paid, replaced, saved and
 * loaded. Start makes a mission the current one of the story, and Do tells a deed several times,
 * which can count for the story and for the lists that the game fills by itself. Tests about those
 * lists call Restart first, and open the mission board when the battle pass has to run. Restart
 * and Wait can also move the clock, on which midnights and the end of a pass depend.
 */
using System.Text.Json.Nodes;

namespace Draskel.Accounts.Tests;

public class MissionTests
{
    private readonly HomePlayer _player = new();
    private readonly List<string> _told = [];

    private Missions Missions => _player.Missions;
    /// <summary>
    /// Null once the mission has ended, so tests that look at it later keep it in a variable first.
    /// </summary>
    private Mission Current => Missions.CurrentStoryMission!;

    [Fact]
    public void A_mission_tells_when_it_is_half_done_and_when_it_is_done_and_then_makes_room()
    {
        Listen();
        Start("defeat", new MissionDefeatPlayer { TargetProgress = 4 });
        // The target is 4, so the fifth deed finds no mission and must leave no trace in the list.
        Do(5, new PlayerDefeated());
        Assert.Equal(["added defeat", "started", "1", "2", "half", "3", "4", "completed", "removed", "ended"], _told);
        Assert.Null(Missions.CurrentStoryMission);
    }

    [Fact]
    public void A_mission_with_rewards_waits_until_they_are_collected_once()
    {
        Start("defeat", new MissionDefeatPlayer { Rewards = [new() { Type = TypeReward.Resource, Amount = 70 }] });
        var mission = Current;
        mission.CollectMission();
        Do(2, new PlayerDefeated());
        Assert.Equal((Mission.MissionState.Completed, 0, 1), (mission.State, _player.Gold.Amount, mission.CurrentProgress));

        mission.CollectMission();
        // The second call pays nothing, or there would be 140 gold.
        mission.CollectMission();
        Assert.Equal((Mission.MissionState.Ended, 70), (mission.State, _player.Gold.Amount));
    }

    /// <summary>A new mission of the story ends the current one. Otherwise, the old mission could go on counting, and the mission that follows it could replace
    /// the new one.</summary>
    [Fact]
    public void The_next_mission_of_the_story_ends_the_one_before_it()
    {
        Start("walk", new MissionMoveTo());
        var walk = Current;
        Start("stay", new MissionDefeatPlayer { CanAutoComplete = false });
        var stay = Current;
        // Listening starts only now, so that the end of walk is not counted among the removed.
        Listen();
        Start("dash", new MissionUseDash());
        // This deed would count for stay if that were still running.
        Do(1, new PlayerDefeated());

        Assert.Equal((1, 0, "dash"), (_told.Count(word => word == "removed"), stay.CurrentProgress, Current.IdMission));
        Assert.Equal((Mission.MissionState.Ended, Mission.MissionState.Ended), (walk.State, stay.State));
        Assert.DoesNotContain("completed", _told);
    }

    [Fact]
    public void A_restart_goes_on_with_all_missions_but_those_of_the_raid()
    {
        _player.Restart();
        var others = Missions.ListCurrentMission[0].CurrentMission.Where(mission => mission.IdMission != "normal_kills");
        // In this list, kills then move only normal_kills. ToArray has made a copy, so the list
        // may change during the loop.
        foreach (var other in others.ToArray()) other.CancelMission();
        var all = Counts;
        Do(12, new EnemyKilled(default));
        Start("raid", new MissionUseDash { IsOnlyRaid = true });
        _player.Restart();
        Assert.Null(Missions.CurrentStoryMission);
        Assert.Equal(12, Find("normal_kills").CurrentProgress);
        Assert.Equal(all, Counts);

        Do(20, new EnemyKilled(default));
        _player.Restart();
        // After 12 + 20 = 32 kills, normal_more_kills stands at the end of the list. It takes a
        // place that has become free, so the count stays the same.
        Assert.Equal("normal_more_kills", Missions.ListCurrentMission[0].CurrentMission[^1].IdMission);
        Assert.Equal(all, Counts);
    }

    [Fact]
    public void Missions_of_the_battle_pass_count_while_it_runs_and_pay_points_for_it()
    {
        _player.Restart();
        _player.Reach(3);
        Do(20, new EnemyKilled(default));
        // Before the mission board is open, the same 20 kills that are enough later count for
        // nothing.
        Assert.Equal((0, Mission.MissionState.Started), (Find("starter_kills").CurrentProgress, Find("starter_level").State));

        // The level of `starter_level` had been reached before, and counts as soon as the pass begins.
        _player.Open(Buildings.BuildingMissionBoardId);
        Do(20, new EnemyKilled(default));
        Assert.Equal((Mission.MissionState.Completed, Mission.MissionState.Completed), (Find("starter_kills").State, Find("starter_level").State));

        _player.Restart();
        Find("starter_kills").CollectMission();
        Assert.Equal((50, Mission.MissionState.Ended), (_player.Passes.Current.XPBattlePass, Find("starter_kills").State));
        // An ended mission must stay ended after loading, or its 50 points could be collected
        // again.
        _player.Restart();
        Assert.Equal(Mission.MissionState.Ended, Find("starter_kills").State);
    }

    /// <summary>It is noon. <c>hours</c>: how long until the player looks at his missions again. This is tried with the game closed for that time, and then
    /// with it open.</summary>
    [Theory]
    [InlineData(11.9, 30)]
    [InlineData(12.1, 0)]
    [InlineData(60.1, 0)]
    public void Daily_missions_begin_anew_at_midnight(double hours, int kills)
    {
        _player.Restart();
        _player.Open(Buildings.BuildingMissionBoardId);
        foreach (var isClosed in new[] { true, false })
        {
            Do(30, new EnemyKilled(default));
            // Either the restart or the wait moves the clock, never both. From noon, 11.9 hours
            // lead to 23:54 and 12.1 to 0:06, while 60.1 lead to 0:06 after three midnights.
            if (isClosed) _player.Restart(secondsAway: 3600 * hours);
            _player.Wait(isClosed ? 0 : 3600 * hours);
            Assert.Equal(kills, Find("daily_kills").CurrentProgress);
            // This goes on to the next noon, for example 24 - 60.1 % 24 = 11.9 hours. Midnight has
            // passed by then in each case, so the second turn starts without the kills of the
            // first.
            _player.Wait(3600 * (24 - hours % 24));
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_was_earned_and_not_fetched_by_midnight_is_paid_all_the_same(bool isClosed)
    {
        _player.Restart();
        _player.Open(Buildings.BuildingMissionBoardId);
        Do(30, new EnemyKilled(default));
        // These 50 points are fetched in time. The 60 of daily_kills are left to be paid at
        // midnight.
        Find("starter_kills").CollectMission();
        if (isClosed) _player.Restart(secondsAway: 3600 * 13);
        _player.Wait(isClosed ? 0 : 3600 * 13);
        Assert.Equal((50 + 60, Mission.MissionState.Started), (_player.Passes.Current.XPBattlePass, Find("daily_kills").State));
    }

    [Fact]
    public void What_was_earned_before_the_pass_was_over_counts_until_the_next_one_begins()
    {
        _player.Restart();
        _player.Open(Buildings.BuildingMissionBoardId);
        _player.Passes.TryAddXP(60);
        Do(20, new EnemyKilled(default));
        _player.Wait(3600 * 24 * 15);
        Do(20, new EnemyKilled(default));

        Find("starter_kills").CollectMission();
        // The pass is over, but still takes the 50 points of starter_kills on top of the 60 from
        // before.
        Assert.Equal((BattlePass.StateBP.End, 110), (_player.Passes.Current.CurrentState, _player.Passes.Current.XPBattlePass));
        // The parts of the tuple are worked out from left to right, so TryBeginNext has run when
        // daily_kills is looked up.
        Assert.Equal((4, 0), (_player.Passes.TryBeginNext(), Find("daily_kills").CurrentProgress));
    }

    [Fact]
    public void What_was_earned_on_missions_of_a_season_and_not_fetched_counts_for_the_next_one()
    {
        _player.Restart();
        _player.Open(Buildings.BuildingMissionBoardId);
        Do(1, new FriendAdded());
        _player.Restart(secondsAway: 3600 * 24 * 15);
        _player.Wait(1);
        _player.Passes.TryBeginNext();
        // Here nobody collects before the next pass begins. The 100 points go to that pass, and
        // the mission starts afresh in it.
        Assert.Equal((100, Mission.MissionState.Started), (_player.Passes.Current.XPBattlePass, Find("season_new_friend").State));
    }

    [Fact]
    public void In_the_first_raid_only_the_story_counts_and_at_home_nothing_that_belongs_to_raids()
    {
        _player.Restart();
        Start("story", new MissionKillEnemies { TargetProgress = 9, ProgressOnlyRaid = true });
        Missions.IsFirstRaid = () => true;
        Do(2, new EnemyKilled(default));
        // At home the story mission stops as well, because of ProgressOnlyRaid. It stays at the 2
        // kills from the raid.
        Missions.IsHome = () => true;
        Do(3, new EnemyKilled(default));
        Assert.Equal((2, 0), (Current.CurrentProgress, Find("normal_kills").CurrentProgress));
    }

    [Fact]
    public void After_the_last_lesson_all_lists_are_full_again()
    {
        _player.Restart();
        var all = Counts;
        Missions.CleanAllMissions();
        _player.Progress.Story.Set(Story.LastChapter - 1);
        Assert.All(Missions.ListCurrentMission, list => Assert.Empty(list.CurrentMission));
        _player.Progress.Story.Set(Story.LastChapter);
        Assert.Equal(all, Counts);
    }

    /// <summary>Since the player last saved, designers have added the last mission of each list. That of the season stood among the daily ones before. He has
    /// completed <c>normal_crates</c>, which must not come again.</summary>
    [Fact]
    public void New_missions_come_to_players_who_have_begun_before()
    {
        _player.Restart();
        var all = Counts;
        _player.Open(Buildings.BuildingMissionBoardId);
        Do(3, new EnemyKilled(default));
        var saved = Missions.ToSave();
        foreach (var list in saved)
        {
            list!["CurrentMission"]!.AsArray().RemoveAt(list["CurrentMission"]!.AsArray().Count - 1);
            // Known holds the missions that the player has been given before. One that is missing
            // there counts as new and is added on loading.
            list["Known"]!.AsArray().RemoveAt(list["Known"]!.AsArray().Count - 1);
        }
        // This one stays in Known, so it counts as completed and the first list remains one short.
        saved[0]!["CurrentMission"]!.AsArray().RemoveAt(1);
        // An old record in the daily list must not make the mission of the season look completed.
        saved[2]!["CurrentMission"]!.AsArray().Add(new JsonObject { ["ID"] = "season_new_friend", ["State"] = "Completed" });

        Missions.FromSave(saved);

        Assert.Equal([all[0] - 1, .. all[1..]], Counts);
        Assert.Equal((3, Mission.MissionState.Started), (Find("daily_kills").CurrentProgress, Find("season_new_friend").State));
    }

    [Fact]
    public void A_damaged_record_costs_no_other_mission_and_stays_in_the_save()
    {
        _player.Restart();
        var all = Counts;
        var saved = Missions.ToSave();
        // Three kinds of damage follow: an unknown state, a list of an unknown type, and a mission
        // that is not in the data. The first two are kept as unread, and the last brings a
        // complaint.
        saved[0]!["CurrentMission"]![1]!["State"] = "Lost";
        saved[1]!["TypeMission"] = "FromTheFuture";
        saved[2]!["CurrentMission"]![0]!["ID"] = "taken_out";
        Missions.FromSave(saved);
        // The list of the unknown type is filled anew, so its count stays whole. The two single
        // missions are not replaced.
        Assert.Equal([all[0] - 1, all[1], all[2] - 1, all[3]], Counts);
        Assert.Equal(2, Missions.UnreadCount);
        Assert.Contains("Lost", Missions.ToSave().ToJsonString());
        Assert.Contains("FromTheFuture", Missions.ToSave().ToJsonString());
        Assert.Contains("Mission not found in data (taken_out)", _player.Complaints);
    }

    /// <summary>How many missions are in each list.</summary>
    private int[] Counts => [.. Missions.ListCurrentMission.Select(list => list.CurrentMission.Count)];

    private void Start(string name, Mission mission) => _player.Begin(mission, name);

    /// <summary>The mission of this name in the lists that the game fills by itself.</summary>
    private Mission Find(string name) => Missions.ListCurrentMission.SelectMany(list => list.CurrentMission).First(mission => mission.IdMission == name);

    private void Do(int times, Deed deed)
    {
        for (var i = 0; i < times; i++) Missions.Tell(deed);
    }

    /// <summary>
    /// Call this once, and before the step whose events are wanted. A second call would write each
    /// event twice.
    /// </summary>
    private void Listen()
    {
        Missions.OnAddCurrentStoryMission += mission => _told.Add($"added {mission.IdMission}");
        Missions.OnStarted += _ => _told.Add("started");
        Missions.OnProgressChanged += mission => _told.Add($"{mission.CurrentProgress}");
        Missions.OnProgressHalfChanged += _ => _told.Add("half");
        Missions.OnCompleted += _ => _told.Add("completed");
        Missions.OnRemoveCurrentStoryMission += _ => _told.Add("removed");
        Missions.OnEnded += _ => _told.Add("ended");
    }
}
