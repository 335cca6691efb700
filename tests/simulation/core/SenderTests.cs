/*
 * Checks when a player's command counts and when it is ignored. One test asks the raid's
 * definition directly, without sending anything, while the others send commands and look at what
 * the raid does in the ticks after. Slot 0 is ann's and slot 1 is bob's. A raid begins in two
 * rounds: the players say that they are ready, and then they answer the question that this raises.
 * Two tests hold the raid before its start to see that repeated messages neither complete a round
 * nor raise the question again.
 */
namespace Draskel.Simulation.Tests;

/// <summary>Which player may send which command, and when. Ann joins first and leads the raid, and bob joins second.</summary>
public sealed class SenderTests
{
    /// <summary>
    /// The test data names commands by these keys, since an attribute takes only constants. The
    /// commands keep their default values and are only passed to Accepts, so the cases can share
    /// them.
    /// </summary>
    private static readonly Dictionary<string, Command> Commands = new()
    {
        ["bark"] = new BarkCommand(), ["raid content"] = new SpawnLootCommand(), ["map"] = new InjectAssetCommand(),
        ["last of the content"] = new ReadyRaidCommand(), ["boss"] = new SpawnBossCommand(), ["cease-fire"] = new SetFriendlyCommand(),
        ["wave"] = new SpawnDroppingEnemiesCommand(), ["ambush"] = new SpawnPatternCommand(), ["supplies"] = new SpawnDropCommand(),
        ["skills"] = new UpgradeStatsCommand(), ["pause"] = new SetPauseStatusCommand(), ["death"] = new UnaliveCommand(),
    };

    /// <summary>
    /// The place matters as much as the sender: supplies from ann are refused while bob is in the
    /// raid, but accepted when she is alone.
    /// </summary>
    [Theory]
    [InlineData("bark", "bob", "in a raid", true)]
    [InlineData("raid content", "ann", "before a raid", false)]
    [InlineData("map", "ann", "before a raid", false)]
    [InlineData("map", "ann", "alone", true)]
    [InlineData("last of the content", "ann", "in a raid", false)]
    [InlineData("boss", "ann", "in a raid", false)]
    [InlineData("cease-fire", "ann", "in a raid", false)]
    [InlineData("wave", "ann", "in a raid", false)]
    [InlineData("ambush", "ann", "in a raid", false)]
    [InlineData("supplies", "ann", "in a raid", false)]
    [InlineData("supplies", "ann", "alone", true)]
    [InlineData("skills", "ann", "in a raid", false)]
    [InlineData("skills", "bob", "at home", true)]
    [InlineData("pause", "ann", "in a raid", false)]
    [InlineData("death", "ann", "at home", false)]
    [InlineData("death", "ann", "alone", true)]
    [InlineData("raid content", "ann", "alone", true)]
    public void A_command_counts_from_its_own_sender(string command, string sender, string where, bool counts)
    {
        var isAlone = where == "alone";
        // The lobby flag is what makes a place home. PlayerCount stays 2 even for ann alone, who
        // is alone because there is a single slot.
        using var raid = new Arena(config => (config.PlayerCount, config.IsLobby) = (2, where == "at home"), slots: isAlone ? 1 : 4);
        raid.Join("ann");
        if (!isAlone) raid.Join("bob");
        // In the other places, one step lets the players in without starting play.
        if (where is "in a raid" or "alone") raid.Play(slots: isAlone ? 1 : 2);
        else raid.Step();
        Assert.Equal(counts, raid.Frame.Context.Definition.Accepts(raid.Frame, PlayerHandle.OfSlot(sender == "ann" ? 0 : 1), Commands[command]));
    }

    [Fact]
    public void Whoever_says_twice_that_he_is_ready_counts_once()
    {
        using var raid = new Arena(config => config.PlayerCount = 2).BeforeItBegins().Join("ann").Join("bob").Step();
        // Nothing comes from ann. Two players are expected, so if bob's second message counted as
        // another player's, both rounds would be complete and the raid would begin. The step
        // between the sends puts them into different ticks.
        foreach (var command in new Command[] { new ReadyToStartCommand(), new ReadyToStartVerificationCommand() })
            raid.Send(1, command).Step().Send(1, command).Step(2);
        Assert.Equal((false, 0), ((bool)raid.Global.Playing, raid.Global.GameStartFrame));
    }

    /// <summary>A player mustn't make the raid ask again and again whether it may begin: every machine has to answer each time.</summary>
    [Fact]
    public void Nobody_has_the_others_asked_again_and_again_whether_the_raid_may_begin()
    {
        using var raid = new Arena(config => config.PlayerCount = 2).BeforeItBegins().Join("ann").Join("bob").Step();
        raid.Draw(Arena.Map(), new ReadyRaidCommand { RaidDuration = 600 });
        // No step follows, so this is handled in the first step that Questions makes, together
        // with bob's first message.
        raid.Send(0, new ReadyToStartCommand());
        Assert.Equal(1, Questions());
        // Now ann has answered and bob has not. His next twenty messages must not raise the
        // question again.
        raid.Send(0, new ReadyToStartVerificationCommand()).Step();
        Assert.Equal(0, Questions());

        // Bob's client has restarted, and has missed the question.
        raid.Join(1, "bob").Step();
        Assert.Equal(1, Questions());

        int Questions()
        {
            var asked = 0;
            // The events are read after each single step and added up, so twenty messages that
            // raise one question give 1.
            for (var i = 0; i < 20; i++) asked += raid.Send(1, new ReadyToStartCommand()).Step().Raised<EventOnGameReadyToStart>().Count();
            return asked;
        }
    }

    /// <summary>
    /// If the command switched the collider off, ann would fall during the sixty ticks. The
    /// rounding allows for a small offset from 0.
    /// </summary>
    [Fact]
    public void The_ground_stays_where_it_is()
    {
        using var raid = new Arena(slots: 1).Join("ann").Play();
        raid.Send(0, new SetStaticColliderStateCommand { ColliderIndex = 0, Status = false }).Step(60);
        Assert.Equal(0, raid.PositionOf(raid.Character("ann")).Y.RoundToInt());
    }
}
