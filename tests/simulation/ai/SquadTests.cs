/*
 * Places a bot among mates, foes and extractions on a `Stage`, asks it single conditions and runs
 * single actions. The scene lists who is there and in what state, and `Things` holds them in the
 * order of the scene, so the indices in the tests follow that text. `Run` and `Step` leave the
 * raised events to be compared by name or by content. Where a text of all events is compared,
 * `Forget` first drops those that the setup has raised.
 */
namespace Draskel.Simulation.Tests;

/// <summary>How a bot looks after itself and its mates, finishes foes off and leaves.</summary>
public sealed class SquadTests
{
    private const string Finish = "ExecutePlayer(Threshold=2)";

    /// <summary>
    /// Distances include their limit: a leader at 5 is near for 5 but not for 4.9. A bot whose
    /// leader is gone counts as near even for 0, so it isn't kept waiting for him; a dead leader
    /// who is still there does count as far.
    /// </summary>
    [Theory]
    [InlineData("leader 5 0", "IsNearTeamLeader(MaxDistance=5) and not IsNearTeamLeader(MaxDistance=4.9) and IsTeamLeaderAlive", true)]
    [InlineData("dead-leader 9 0, mate 1 0", "IsNearTeamLeader(MaxDistance=5) or IsTeamLeaderAlive", false)]
    [InlineData("", "IsNearTeamLeader(MaxDistance=0) and not IsTeamLeaderAlive", true)] // the leader has left the raid
    [InlineData("down-mate 9 0", "IsThereAnyAllyDown", true)]
    [InlineData("down-foe 1 0, mate 1 1", "IsThereAnyAllyDown or IsNextToDownAlly(DistanceThreshold=2)", false)]
    [InlineData("down-mate 2 0", "IsNextToDownAlly(DistanceThreshold=2)", true)]
    [InlineData("down-mate 9 0, down-mate 1 0", "IsNextToDownAlly(DistanceThreshold=2)", false)] // it goes to the first one
    [InlineData("down-foe 2 0", "IsNearExecutableEnemy(Threshold=2)", true)]
    [InlineData("down-foe 3 0, down-mate 1 0, foe 1 1", "IsNearExecutableEnemy(Threshold=2)", false)]
    public void A_bot_knows_how_the_others_are(string scene, string question, bool answer)
    {
        using var stage = new Stage(scene: scene);
        Assert.Equal(answer, stage.Ask(question));
    }

    [Fact]
    public void A_leader_is_near_himself_and_follows_nobody()
    {
        using var stage = new Stage(scene: "mate 5 0");
        // The bot takes over the name that stands first in the team's list, which makes it the
        // leader.
        stage.Own<PlayerLink>().UserId = "leader";
        Assert.True(stage.Ask("IsNearTeamLeader(MaxDistance=0) and IsTeamLeaderAlive"));
        Assert.Equal("", stage.Run("MoveTowardTeamLeader", turns: 60).Goal);
    }

    /// <summary>The leader has left, so his place in the team's list has an empty name. A thrown wall belongs to a team, too, and its name is also empty: the
    /// bot mustn't take the wall for its leader.</summary>
    [Fact]
    public void A_bot_whose_leader_has_left_follows_no_wall_that_somebody_has_thrown()
    {
        using var stage = new Stage();
        stage.Frame.Heap.List(stage.Frame.Global.Teams)[0].Members[0] = default;
        stage.Frame.SpawnAt(AssetGuid.Of("thrown_wall"), new(9, 0, 0), 0);
        Assert.False(stage.Ask("IsTeamLeaderAlive"));
        Assert.Equal("", stage.Run("MoveTowardTeamLeader", turns: 60).Goal);
    }

    /// <summary>
    /// With a full health of 100, the bandage fails and the pills are tried next, which gives two
    /// failures. A grenade isn't a healing item, so it is passed over without an event.
    /// </summary>
    [Theory]
    [InlineData("grenade", "pills", 50, "QuickActionItemAnticipation", "")] // pills can't be broken off
    [InlineData("bandage", "pills", 50, "HealingOverTimeStarted QuickActionItemActivated", "QuickActionItemCancelled")]
    [InlineData("", "heal_kit", 50, "QuickActionItemActivated", "QuickActionItemCancelled")]
    [InlineData("bandage", "pills", 100, "QuickActionFailed QuickActionFailed", "")]
    [InlineData("grenade", "", 50, "", "")]
    public void A_bot_uses_its_first_healing_item_and_can_break_off(string first, string second, int health, string begun, string last)
    {
        using var stage = new Stage();
        stage.Wear<QuickActionItemSlot1>(first);
        stage.Wear<QuickActionItemSlot2>(second);
        stage.Own<Health>().CurrentValue = health;
        // Drops the events of putting the items on, so that only those of the healing are
        // compared.
        stage.Forget();
        Assert.Equal(begun, stage.Run("TryUseHealItem").Events);

        stage.Forget();
        // Only the last event matters here. Splitting an empty text gives one empty string, so the
        // index is valid even if nothing was raised.
        Assert.Equal(last, stage.Run("StopTryingToHeal").Events.Split(' ')[^1]);
        Assert.False(stage.Ask("IsBeingHealedOverTime"));
    }

    [Fact]
    public void A_bot_helps_all_mates_in_reach_and_lets_go_of_them()
    {
        using var stage = new Stage(scene: "down-mate 1 0, down-mate 0 2, down-mate 3 0, down-foe 1 1, mate -1 0");
        ref var far = ref stage.Frame.Ref<LastStand>(stage.Things[2]);
        // Two mates have a helper already: the one in reach at 1 0 and the one out of reach at 3
        // 0. The bot must take over the first and leave the second alone.
        far.AssistingEntity = stage.Frame.Ref<LastStand>(stage.Things[0]).AssistingEntity = stage.Things[4];

        stage.Run("StartAssistingAlly(DistanceThreshold=2)");
        Assert.Equal(stage.Things[..2], stage.Raised<EventStartedAssistingCharacterInLastStand>().Select(help => help.Target));
        // Mates whom the bot itself is helping still count as down. If they didn't, its own help
        // would take away the reason for it.
        Assert.True(stage.Ask("IsThereAnyAllyDown"));

        stage.Run("StopAssistingAlly");
        Assert.Equal(2, stage.Raised<EventStoppedAssistingCharacterInLastStand>().Count());
        var helpers = stage.Things[..3].Select(mate => stage.Frame.Ref<LastStand>(mate).AssistingEntity);
        // Letting go clears only the bot's own two; the far mate keeps the other helper.
        Assert.Equal([default, default, stage.Things[4]], helpers);

        foreach (var mate in stage.Things[..2]) stage.Frame.Destroy(mate);
        Assert.False(stage.Ask("IsThereAnyAllyDown")); // the last one has help
    }

    [Fact]
    public void A_warning_reaches_those_of_the_same_kind_nearby()
    {
        using var stage = new Stage("enemy_fodder", "enemy_fodder 8 0, enemy_fodder 0 -9, enemy_pistol 1 0, foe 0 5");
        stage.Run("WarnCloseAllies(WarnDistance=8)");
        // A distance of exactly 8 is still reached and 9 isn't. The pistol enemy is closer but of
        // another kind, and the one who warns doesn't get the event himself.
        Assert.Equal([stage.Things[0]], stage.All<HFSMAgent>().Where(agent => stage.HasPendingEvent(agent, "Warned")));
        // The warning also hands on the target: the warned enemy now hunts the same foe.
        Assert.Equal(stage.Things[3], stage.Frame.Ref<TargetProvider>(stage.Things[0]).TargetEntity);
    }

    [Fact]
    public void A_bot_finishes_the_nearest_foe_off_once_and_hears_when_it_is_done()
    {
        using var stage = new Stage(scene: "down-foe 2 0, down-foe 0 1, foe 20 20"); // without a mate they would die at once
        // Ten turns raise one start only, so running the action again doesn't begin anew.
        Assert.Equal("Interaction ExecutionStarted", stage.Run(Finish, turns: 10).Events);
        Assert.Equal(stage.Things[1], stage.Raised<EventExecutionStarted>().Single().Victim);

        // Steps past the end of the execution. No second one starts, and the bot gets
        // `StopExecuting` as an event for its state machine.
        var again = Enumerable.Range(0, 140).Sum(_ => stage.Step().Raised<EventExecutionStarted>().Count());
        Assert.Equal((0, true), (again, stage.HasPendingEvent(stage.Self, "StopExecuting")));

        // From 3 0, the other foe is one unit away and in reach. Still, nothing starts until
        // `StopExecutingEnemy` has closed the first execution; after that, the same action works
        // again.
        stage.Move(stage.Self, 3, 0);
        Assert.Empty(stage.Run(Finish).Raised<EventExecutionStarted>());
        Assert.Equal(stage.Things[0], stage.Run($"StopExecutingEnemy; {Finish}").Raised<EventExecutionStarted>().Single().Victim);
    }

    /// <summary>
    /// Another team's extraction counts in just one answer: `IsThereAnyExtractionWaitingOrReady` is
    /// true if it is ready, but not if it is waiting. Once triggered, an extraction is neither,
    /// even for its own team.
    /// </summary>
    [Theory]
    [InlineData("own-waiting 1 0", "IsThereAnyExtractionWaiting IsThereAnyExtractionWaitingOrReady IsNextToExtraction")]
    [InlineData("own-waiting 2 0", "IsThereAnyExtractionWaiting IsThereAnyExtractionWaitingOrReady")]
    [InlineData("own-triggered 0 0, other-waiting 0 0", "")]
    [InlineData("own-ready 1 0", "IsThereAnyExtractionReady IsThereAnyExtractionWaitingOrReady IsNextToHelicopter")]
    [InlineData("other-ready 0 0", "IsThereAnyExtractionWaitingOrReady")]
    public void A_bot_knows_its_way_out(string scene, string answers)
    {
        using var stage = new Stage(scene: scene);
        string[] questions =
        [
            "IsThereAnyExtractionWaiting", "IsThereAnyExtractionReady", "IsThereAnyExtractionWaitingOrReady", "IsNextToExtraction",
            "IsNextToHelicopter",
        ];
        // The answers come in the order of `questions`, which the cases must follow.
        Assert.Equal(answers, string.Join(' ', questions.Where(stage.Ask)));
    }

    /// <summary>
    /// The chance rises evenly from the first value to 100 percent at 100 seconds. After 50
    /// seconds, it is 50 percent if it began at 0, so about 200 of 400, and 75 percent if it began
    /// at 50, so about 300. Exactly ten seconds since the last decision are enough, and an
    /// unverified frame decides nothing.
    /// </summary>
    [Theory]
    [InlineData(true, 10, 0, 0, 0, 0)]
    [InlineData(true, 10, 50, 0, 150, 250)]
    [InlineData(true, 10, 50, 50, 260, 340)]
    [InlineData(true, 10, 100, 0, 400, 400)]
    [InlineData(true, 9, 100, 0, 0, 0)] // its last decision was less than ten seconds ago
    [InlineData(false, 10, 100, 0, 0, 0)]
    public void The_will_to_leave_grows_with_the_raid(bool verified, int sinceCheck, int sinceStart, int firstChance, int least, int most)
    {
        using var stage = new Stage(verified: verified);
        stage.Frame.Global.GameStartFrame = stage.Frame.Clock - (sinceStart * 60);
        Assert.InRange(Enumerable.Range(0, 400).Count(_ => Decides()), least, most);

        // Resets the will and the time of the last check before each draw. Otherwise, the first
        // yes would remain and the delay of ten seconds would block all later decisions.
        bool Decides()
        {
            ref var bot = ref stage.Own<PlayerCharacter>();
            bot.WantToExtract = false;
            bot.LastExtractCheckFrameNumber = stage.Frame.Clock - (sinceCheck * 60);
            var values = $"DelayBetweenExtractionChecks=10, InitialChanceOfBeingWillingToExtract={firstChance}";
            return stage.Run($"CheckForExtraction({values}, TimeUntilSureToBeWillingToExtract=100)", turns: 5).Ask("IsWillingToExtract");
        }
    }

    [Theory]
    [InlineData(20, 60)]
    [InlineData(90, 20)]
    public void A_helicopter_that_is_called_in_the_first_minute_takes_longer(int seconds, int wait)
    {
        using var stage = new Stage(scene: "other-waiting 5 0, own-waiting 0 0");
        stage.Frame.Global.TimeSpentInRaid = seconds;
        // Two turns may raise only one call: once it is triggered, the extraction isn't waiting
        // any more.
        var call = Assert.Single(stage.Run("CallHelicopter", turns: 2).Raised<EventExtractionTriggered>());
        // The other team's extraction comes first in the scene, so the bot must choose by team and
        // not by order.
        Assert.Equal((stage.Things[1], stage.Self), (call.ExtractionEntity, call.PlayerEntity));
        Assert.Equal((ExtractionState.Triggered, (Fixed)wait), (call.Extraction.State, call.Extraction.DelayBeforeReady));
    }

    [Theory]
    [InlineData("own-ready 0 0", true)]
    [InlineData("other-ready 0 0", false)]
    public void A_bot_that_boards_is_out_of_play_at_once(string scene, bool boards)
    {
        using var stage = new Stage(scene: scene);
        var (frame, bot) = (stage.Frame, stage.Self);
        // `ClearTarget` runs right after boarding. It raises `TargetChanged` only for the bot that
        // stayed behind; for the one on board, there is no target left to clear.
        Assert.Equal(boards ? "PlayerCommittedExtraction" : "TargetChanged", stage.Run("BoardHelicopter; ClearTarget").Events);
        Assert.Equal(boards, frame.Heap.List(frame.Ref<Extraction>(stage.Things[0]).ExtractedPlayers).Contains(bot));
        Assert.Equal(boards, (bool)stage.Own<PlayerCharacter>().Extracted);
        // After boarding, all three components must be gone, so the bot can't be aimed at, touched
        // or sent anywhere. If it didn't board, one that is left is enough for this check.
        Assert.Equal(!boards, frame.Has<Target>(bot) || frame.Has<PhysicsCollider3D>(bot) || frame.Has<NavMeshPathfinder>(bot));
    }
}
