/*
 * Checks how a bot, or a magnet drone, finds loot, walks to it and empties containers. Scenes are
 * written as text, where a prefix such as "busy-" or "opened-" sets the state of a container.
 * Questions go through Ask, walking is judged by the navigation goal, and rummaging by the events
 * and by who is entered as the container's user. Looting runs over many turns, so those tests
 * split it into several Run calls and use Forget to drop the events of the earlier part.
 */
namespace Draskel.Simulation.Tests;

/// <summary>Which loot a bot notices, and how it takes it.</summary>
public sealed class LootingTests
{
    /// <summary>
    /// One second of looting is 60 turns, which explains the 59 and 50 turns used below.
    /// </summary>
    private const string Rummage = "LootContainer(LootDuration=1, LootMaxRange=2)";

    /// <summary>
    /// Ranges include their limit: a ring at 5 is within 5, one at 6 isn't. Containers that are
    /// opened or in use don't count as near, yet IsNextToContainer still accepts an opened one.
    /// </summary>
    [Theory]
    [InlineData("ring 0 5", "IsNearPickable(DetectionRange=5)", true)]
    [InlineData("ring 0 6", "IsNearPickable(DetectionRange=5)", false)]
    [InlineData("ring 20 0", "IsNearPickable(DetectionRange=30) or IsNearestLootAPickable(DetectionRange=30)", false)] // in the house
    [InlineData("smg 0 1", "IsNearPickable(DetectionRange=5) or IsNearestLootAPickable(DetectionRange=5)", false)] // it has a weapon
    [InlineData("coin 0 5", "IsNearPickableCoin(DetectionRange=5)", true)]
    [InlineData("ring 0 1, coin 20 0", "IsNearPickableCoin(DetectionRange=30)", false)]
    [InlineData("ring 0 2, box 3 0, box_crate 1 0", "IsNearestLootAPickable(DetectionRange=5)", true)] // the nearer box is empty
    [InlineData("ring 0 3, box 3 0", "IsNearestLootAPickable(DetectionRange=5)", false)]
    [InlineData("box 5 0", "IsNearContainer(DetectionRange=5) and not IsNextToContainer(LootRange=4)", true)]
    [InlineData("opened-box 1 0", "IsNextToContainer(LootRange=1)", true)]
    [InlineData("opened-solo 1 0, busy-box 0 1, box_crate 0 -1, box 20 0", "IsNearContainer(DetectionRange=30)", false)]
    [InlineData("deserted-box 1 0", "IsNearContainer(DetectionRange=5)", true)] // its looter has left the raid
    [InlineData("drop -25 25", "IsThereAnySupplyDrop", true)]
    [InlineData("solo 1 0, opened-drop 2 0, busy-drop 3 0", "IsThereAnySupplyDrop", false)]
    [InlineData("barrel 2 0", "IsNextToBarrel(AvoidanceRange=2) and not IsNextToBarrel(AvoidanceRange=1.9)", true)]
    [InlineData("ring 9 0, smg 2 0", "IsNextToPickableWeapon(DistanceThreshold=2)", true)]
    [InlineData("smg 9 0, smg 1 0", "IsNextToPickableWeapon(DistanceThreshold=2)", false)] // only the first weapon counts
    public void An_armed_bot_looks_around(string scene, string question, bool answer)
    {
        using var stage = new Stage(scene: scene);
        // The weapon decides the rows with an smg on the ground: an armed bot passes it by, while
        // one with empty hands goes for it.
        stage.Wear<WeaponSlot>("pistol");
        Assert.Equal(answer, stage.Ask(question));
    }

    /// <summary>
    /// Of two boxes equally far away, the later one in the scene wins. Walking also accepts a busy
    /// box, unlike the question IsNearContainer, so the question has to be asked first. The coin at
    /// 20 0 is nearer than the one at -25 0 but lies in the house and is skipped.
    /// </summary>
    [Theory]
    [InlineData("box_crate 1 0, box 0 4, box 3 0", "MoveTowardNearestContainer(DetectionRange=5)", "3 0")]
    [InlineData("box 0 3, box 3 0", "MoveTowardNearestContainer(DetectionRange=5)", "3 0")]
    [InlineData("busy-box 3 0", "MoveTowardNearestContainer(DetectionRange=5)", "3 0")]
    [InlineData("box 6 0", "MoveTowardNearestContainer(DetectionRange=5)", "")]
    [InlineData("solo 1 0, busy-drop 2 0, drop -25 25", "MoveTowardNearestSupplyDrop", "-25 25")]
    [InlineData("ring 0 4, smg 2 0", "MoveTowardNearestPickable(DetectionRange=5)", "2 0")]
    [InlineData("ring 1 0, coin 20 0, coin -25 0", "MoveTowardNearestPickableCoin(DetectionRange=30)", "-25 0")]
    public void A_bot_goes_to_the_nearest_loot(string scene, string step, string goal)
    {
        using var stage = new Stage(scene: scene);
        // Stops the agent first, so that a goal found afterwards comes from the step under test.
        Assert.Equal(goal, stage.Run($"StopNavMeshAgent; {step}").Goal);
    }

    /// <summary>
    /// What a bot would get depends on need and room: a heal is worth nothing at 100 health but is
    /// taken at 99, and a statue needs two free cells.
    /// </summary>
    [Theory]
    [InlineData("heal", 12, 100, false)]
    [InlineData("heal", 12, 99, true)]
    [InlineData("smg", 12, 100, true)] // its hands are empty
    [InlineData("ring", 1, 100, true)]
    [InlineData("statue", 1, 100, false)]
    [InlineData("statue", 2, 100, true)] // turned on its side, it fits
    [InlineData("ring", 0, 100, false)]
    public void A_bot_goes_only_to_what_it_would_get(string item, int freeCells, int health, bool goes)
    {
        using var stage = new Stage(scene: $"{item} 0 3");
        stage.FillBackpack(freeCells);
        stage.Own<Health>().CurrentValue = health;
        Assert.Equal(freeCells > 0, stage.Ask("HasSpaceInInventory"));
        Assert.Equal(goes, stage.Ask("IsNearestLootAPickable(DetectionRange=5)"));
        Assert.Equal(goes ? "0 3" : "", stage.Run("StopNavMeshAgent; MoveTowardNearestPickable(DetectionRange=5)").Goal);

        // Standing on the item must agree with walking to it. Otherwise a bot could stop at loot
        // that it never picks up, or pick up what it wouldn't go for.
        stage.Move(stage.Self, 0, 3);
        Assert.Equal(goes, !stage.Step(40).Frame.Exists(stage.Things[0]));
    }

    [Fact]
    public void A_drone_goes_for_a_coin_as_soon_as_there_is_one_and_tells_of_its_hunt()
    {
        const string hunt = "MoveTowardNearestPickableCoin(DetectionRange=7)";
        using var stage = new Stage("magnet_drone");
        // The drone hunts for 40 turns with no coin about; once one is there, a single further
        // turn sets the goal. The whole hunt still gives one event at its start and one at its
        // end.
        stage.Run("StartMovingTowardNearestPickableCoin").Run(hunt, turns: 40).Add("coin", 4, 0);
        Assert.Equal("4 0", stage.Run(hunt).Goal);
        Assert.Equal("DroneStartedMovingTowardCoin DroneStoppedMovingTowardCoin", stage.Run("StopMovingTowardNearestPickableCoin").Events);
    }

    [Theory]
    [InlineData(12, "", "InventoryItemAdded InventoryItemAdded ContainerEmpty")]
    [InlineData(1, "painting", "InventoryItemAdded")]
    public void A_bot_rummages_in_a_box_and_takes_what_fits(int freeCells, string left, string events)
    {
        using var stage = new Stage(scene: "box 1 0, busy-box 0 2, busy-box 0 3");
        var box = stage.Things[0];
        stage.Put(box, "painting");
        stage.FillBackpack(freeCells);
        stage.Forget();

        // One turn before the time is up nothing has been taken, and the box is held by its user,
        // which keeps others out.
        Assert.Equal("PlayerBagOpened ContainerOpened", stage.Run(Rummage, turns: 59).Events);
        Assert.Equal((stage.Self, "ring painting"), (stage.Frame.Ref<Interactable>(box).User, stage.In(box)));

        stage.Forget();
        // Runs one or two more turns: the predicate itself steps the bot, and Contains stops at
        // the first match, so the end may fall on either.
        Assert.Contains(Enumerable.Range(0, 2), _ => stage.Run(Rummage).HasPendingEvent(stage.Self, "StopLooting"));
        // With one free cell the ring fits and the painting stays behind, so no ContainerEmpty
        // follows.
        Assert.Equal((left, events), (stage.In(box), stage.Events));

        // The bot has released its box. The other two boxes are still in use, as before.
        Assert.Equal([true, false, false], stage.Things.Select(thing => stage.Frame.Ref<Interactable>(thing).User.IsNone));
    }

    [Fact]
    public void A_bot_that_breaks_off_frees_the_box_and_begins_anew_next_time()
    {
        using var stage = new Stage(scene: "box 1 0");
        stage.Run(Rummage, turns: 50).Run("StopLootingContainer");
        Assert.True(stage.Frame.Ref<Interactable>(stage.Things[0]).User.IsNone);
        // Both attempts add up to 100 turns, more than the 60 needed, yet no item is taken:
        // breaking off discards the time already spent.
        stage.Run(Rummage, turns: 50);
        Assert.Equal("PlayerBagOpened ContainerOpened PlayerBagClosed PlayerBagOpened ContainerOpened", stage.Events);
    }

    [Fact]
    public void A_bot_kicks_a_box_for_one_open_and_waits_where_there_is_none()
    {
        using var stage = new Stage(scene: "solo 3 0");
        // At 3 units the box is beyond the looting range of 2, so even 100 turns raise no event.
        Assert.Equal("", stage.Run(Rummage, turns: 100).Events);

        stage.Move(stage.Self, 2, 0);
        Assert.Equal("InteractionAnticipationStarted ContainerOpened", stage.Run(Rummage).Events);
        // This kind of box throws its item on the ground, so the loot is looked for among the
        // pickables and not in the backpack.
        Assert.Single(stage.Step(25).All<Pickable>());
    }
}
