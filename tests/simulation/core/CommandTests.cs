/*
 * Sends single commands into a running raid and checks what the frame, the global state and the
 * raised events show after the next step. Most tests share the raid in _raid, which xUnit builds
 * anew for each case and Dispose checks for errors. Tests that need a second player build an arena
 * of their own. A command takes effect in the step that follows Send, so the order is Send, Step,
 * then the assertion.
 */
namespace Draskel.Simulation.Tests;

/// <summary>The small things that a client may ask for. Ann plays alone, so testers' options work too.</summary>
public sealed class CommandTests : IDisposable
{
    private readonly Arena _raid = new Arena(slots: 1).Join("ann").Play();

    private EntityHandle Ann => _raid.Character("ann");

    [Fact]
    public void A_pause_halts_the_clock_and_the_legs()
    {
        // The age is a difference, so the check below holds whether the clock itself stops or the
        // start frame moves along with it.
        var (time, place, age) = (_raid.Global.RaidTimer, _raid.PositionOf(Ann), _raid.Frame.Clock - _raid.Global.GameStartFrame);
        // Half a second is shorter than the 60 paused ticks, which make one second. The modifier
        // would have run out by the count below if its time went on during the pause.
        _raid.Frame.Signals.OnSpeedModifierApplied(new() { StartFrame = _raid.Frame.Clock, Target = Ann, Duration = Fixed.Half });
        _raid.Hold(0, new Input { MoveDirection = new(0, 1) }).Send(0, new SetPauseStatusCommand { IsPaused = true }).Step(60);
        Assert.Equal((time, place), (_raid.Global.RaidTimer, _raid.PositionOf(Ann)));
        Assert.InRange(_raid.Frame.Clock - _raid.Global.GameStartFrame, age, age + 1);
        Assert.Equal(1, _raid.Frame.Heap.List(_raid.Frame.Ref<SpeedModifier>(Ann).Modifiers).Count);

        _raid.Send(0, new SetPauseStatusCommand { IsPaused = false }).Step(60);
        // RaidTimer counts down, so the earlier value is the larger one. Sixty ticks must take
        // 1.00 seconds; rounding hundredths forgives the small error of fixed-point sums.
        Assert.Equal(100, ((time - _raid.Global.RaidTimer) * 100).RoundToInt());
        Assert.True(_raid.PositionOf(Ann).Z > 4);
    }

    [Theory]
    [InlineData(1, true)]
    [InlineData(-1, false)]
    [InlineData(2, false)]
    public void A_wall_is_switched_off_by_its_number(int collider, bool isPassed)
    {
        // Ann starts at z = 28 and walks towards larger z for a second, so she gets beyond 31 only
        // if the wall is gone. The numbers -1 and 2 must leave it standing, and without an error,
        // since Dispose would report one.
        _raid.Send(0, new SetStaticColliderStateCommand { ColliderIndex = collider, Status = false });
        _raid.Place(Ann, 0, 28).Hold(0, new Input { MoveDirection = new(0, 1) }).Step(60);
        Assert.Equal(isPassed, _raid.PositionOf(Ann).Z > 31);
    }

    [Fact]
    public void Things_are_made_and_moved_but_only_characters_killed()
    {
        var turned = FixedQuaternion.Euler(0, 90, 0);
        _raid.Send(0, new SpawnEntityCommand { EntityPrototype = AssetGuid.Of("bot"), Position = new(1, 0, 2), Rotation = turned }).Step();
        // Takes the last entity with Health, which relies on the newest one standing at the end of
        // the list.
        var puppet = _raid.All<Health>()[^1];
        Assert.Equal((new(1, 0, 2), turned), (_raid.PositionOf(puppet), _raid.Frame.Ref<Transform3D>(puppet).Rotation));

        _raid.Send(0, new TeleportEntityCommand { Entity = puppet, Position = new(5, 0, 5), Rotation = turned }).Step();
        Assert.Equal(new FixedVector3(5, 0, 5), _raid.PositionOf(puppet));

        // The puppet has Health but is no character, so the command raises no EventKilled for it.
        // The same command for Ann does.
        Assert.Empty(_raid.Send(0, new UnaliveCommand { Entity = puppet }).Step().Raised<EventKilled>());
        Assert.Equal(Ann, Assert.Single(_raid.Send(0, new UnaliveCommand { Entity = Ann }).Step().Raised<EventKilled>()).Character);

        // The handle now points to nothing. Teleporting it must pass without an error, and the
        // raid must go on to handle the next command, which revives Ann after her death above.
        _raid.Frame.Destroy(puppet);
        _raid.Send(0, new TeleportEntityCommand { Entity = puppet }).Step().Send(0, new CommandRevive { EntityRef = Ann }).Step();
        Assert.Equal(Ann, Assert.Single(_raid.Raised<EventRevived>()).Character);
    }

    [Fact]
    public void Modifiers_are_switched_on()
    {
        _raid.Send(0, new SetFriendlyCommand { IsFriendly = true }).Step().Send(0, new SetSprintBonusCommand { SprintBonus = 1 }).Step();
        _raid.Hold(0, new Input { MoveDirection = new(0, 1) }).Step(60);
        Assert.Equal((true, 9), ((bool)_raid.Global.Friendly, _raid.PositionOf(Ann).Z.RoundToInt()));
    }

    [Fact]
    public void Players_speak_for_their_own_characters_alone()
    {
        using var shared = new Arena(config => config.PlayerCount = 2).Join("ann").Join("bob").Play(slots: 2);
        var ann = shared.Character("ann");
        // Both slots send the same command for ann's character in one tick. A single event shows
        // that one of the two was dropped.
        Assert.Equal(BarkType.Help, Both<EventPlayerBarked>(new BarkCommand { Source = ann, Type = BarkType.Help }).BarkType);
        // The cast gives a bark type by bare number, and it raises nothing although ann's own slot
        // sends it.
        Assert.Empty(shared.Send(0, new BarkCommand { Source = ann, Type = (BarkType)99 }).Step().Raised<EventPlayerBarked>());
        Assert.Equal(ann, Both<EventPlayerBagOpened>(new PlayerBagOpenedCommand { Owner = ann }).Character);
        Assert.Equal(ann, Both<EventPlayerBagClosed>(new PlayerBagClosedCommand { Owner = ann }).Character);

        T Both<T>(Command command) where T : EventBase => Assert.Single(shared.Send(0, command).Send(1, command).Step().Raised<T>());
    }

    /// <summary>Bob tries to call out in every tick, for three seconds.</summary>
    [Theory]
    [InlineData("stands", 3)]
    [InlineData("lies on the ground", 3)]
    [InlineData("is dead", 0)]
    [InlineData("has flown out", 0)]
    public void Players_call_out_once_a_second_while_they_are_there(string state, int calls)
    {
        using var raid = Arena.WithDesignersData(config => config.PlayerCount = 2).Join("ann").Join("bob").Play(slots: 2);
        var bob = raid.Character("bob");
        // With the designers' data one Strike knocks down a player who has a teammate and doesn't
        // kill him yet. The other two states are set straight on the components.
        if (state == "lies on the ground") raid.Strike(bob);
        if (state == "is dead") raid.Frame.Ref<Health>(bob).IsDead = true;
        if (state == "has flown out") raid.Frame.Ref<PlayerCharacter>(bob).Extracted = true;
        var heard = 0;
        // Events are counted after each step because Raised tells of the latest tick alone; a
        // single look at the end would miss the earlier calls.
        for (var tick = 0; tick < 3 * raid.Frame.UpdateRate; tick++)
            heard += raid.Send(1, new BarkCommand { Source = bob, Type = BarkType.Help }).Step().Raised<EventPlayerBarked>().Count();
        Assert.Equal(calls, heard);
    }

    [Fact]
    public void Testers_make_themselves_immortal()
    {
        _raid.Step(180).Send(0, new CommandPlayerSetImmortal { Owner = Ann, Immortal = true }).Step();
        Assert.False(_raid.Frame.Ref<Target>(Ann).IsActive);
    }

    [Fact]
    public void New_looks_and_skills_are_told()
    {
        var command = new UpdatePlayerCosmeticsCommand { Gender = true, SkinToneIndex = 1, HairColorIndex = 2, HairStyleIndex = 3 };
        _raid.Send(0, command).Step();

        var looks = Assert.Single(_raid.Raised<EventCosmeticsChanged>());
        // The command leaves HideHelmet unset, so false is expected for it.
        Assert.Equal(
            (Ann, true, false, 1, 2, 3),
            (looks.Character, (bool)looks.Gender, (bool)looks.HideHelmet, looks.SkinToneIndex, looks.HairColorIndex, looks.HairStyleIndex));

        // A HealthModifier of 20 has to end in a maximum of 120, so it is added to 100 and doesn't
        // replace it. Five backpack slots give a height of 5 and 17 slots in total.
        _raid.Send(0, new UpgradeStatsCommand { Upgrades = new() { HealthModifier = 20, BackpackSlotModifier = 5 } }).Step();
        Assert.Equal(120, Assert.Single(_raid.Raised<EventUpdateMaxHealth>()).MaxHealth);
        var backpack = _raid.Frame.Ref<Inventory>(Ann);
        Assert.Equal((5, 17), (backpack.CurrentHeight, backpack.TotalSlots));
    }

    public void Dispose()
    {
        // An error recorded in _raid fails the test even if its own assertions passed. Errors is
        // read after the raid is disposed, so the list has to outlive it.
        _raid.Dispose();
        Assert.Empty(_raid.Errors);
    }
}
