namespace Draskel.Accounts.Tests;

public class MissionTests
{
    private readonly Settler _player = new();
    private readonly List<string> _told = [];

    private Missions Missions => _player.Missions;
    private Mission Current => Missions.CurrentStoryMission!;

    [Fact]
    public void A_mission_tells_when_it_is_half_done_and_when_it_is_done_and_then_makes_room()
    {
        Listen();
        Start("defeat", new Mission_DefeatPlayer { TargetProgress = 4 });
        Do(5, new PlayerDefeated());
        Assert.Equal(["added defeat", "started", "1", "2", "half", "3", "4", "completed", "removed", "ended"], _told);
        Assert.Null(Missions.CurrentStoryMission);
    }

    [Fact]
    public void A_mission_with_rewards_waits_until_they_are_collected_once()
    {
        Start("defeat", new Mission_DefeatPlayer { Rewards = [new() { Type = TypeReward.Ressource, Amount = 70 }] });
        var mission = Current;
        mission.CollectMission();
        Do(2, new PlayerDefeated());
        Assert.Equal((Mission.MissionState.Completed, 0, 1), (mission.State, _player.Gold.amount, mission.CurrentProgress));

        mission.CollectMission();
        mission.CollectMission();
        Assert.Equal((Mission.MissionState.Ended, 70), (mission.State, _player.Gold.amount));
    }

    /// It could otherwise go on counting, and end in the next one's place.
    [Fact]
    public void The_next_mission_of_the_story_ends_the_one_before_it()
    {
        Start("walk", new Mission_MoveTo());
        var walk = Current;
        Start("stay", new Mission_DefeatPlayer { CanAutoComplete = false });
        var stay = Current;
        Listen();
        Start("dash", new Mission_UseDash());
        Do(1, new PlayerDefeated());

        Assert.Equal((1, 0, "dash"), (_told.Count(word => word == "removed"), stay.CurrentProgress, Current.IDMission));
        Assert.Equal((Mission.MissionState.Ended, Mission.MissionState.Ended), (walk.State, stay.State));
        Assert.DoesNotContain("completed", _told);
    }

    private void Start(string name, Mission mission)
    {
        var template = new MissionScriptable { Name = name, mission = mission };
        template.Loaded(_player.Rules.Assets);
        Missions.StartTemplateMission(template);
    }

    private void Do(int times, Deed deed)
    {
        for (var i = 0; i < times; i++) Missions.Tell(deed);
    }

    private void Listen()
    {
        Missions.OnAddCurrentStoryMission += mission => _told.Add($"added {mission.IDMission}");
        Missions.OnStarted += _ => _told.Add("started");
        Missions.OnProgressChanged += mission => _told.Add($"{mission.CurrentProgress}");
        Missions.OnProgressHalfChanged += _ => _told.Add("half");
        Missions.OnCompleted += _ => _told.Add("completed");
        Missions.OnRemoveCurrentStoryMission += _ => _told.Add("removed");
        Missions.OnEnded += _ => _told.Add("ended");
    }
}
