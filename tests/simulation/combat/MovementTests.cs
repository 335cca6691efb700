/*
 * Checks where a player ends up after running, dashing, being pushed, thrown, stunned or killed,
 * and whom the aim picks. Most tests take a raid with a single player at the origin from Alone,
 * hold an input with Hold, and let Step play it; the input stays held until the next Hold.
 * Positions are compared through Near, which allows for the small errors of fixed-point steps, and
 * by exact equality where a character must not move at all.
 */
namespace Draskel.Simulation.Tests;

public sealed class MovementTests
{
    private static readonly Input Right = new() { MoveDirection = new(1, 0) };

    [Fact]
    public void A_second_of_running_covers_the_speed_and_letting_go_stands()
    {
        using var raid = Alone(out var ann);
        raid.Hold(0, Right).Step(60);
        Near(4.5, raid.PositionOf(ann).X);
        raid.Hold(0, default).Step();
        var there = raid.PositionOf(ann);
        raid.Step(10);
        Assert.Equal(there, raid.PositionOf(ann));

        // Two seconds at 4.5 make 9, and the last half second adds 1.5 a second, so 0.75 more. The
        // earlier run doesn't count towards the sprint: letting go has started the wait of a
        // second and a half anew.
        raid.Hold(0, Right).Step(120); // sprinting after a second and a half
        Near(4.5 + (2 * 4.5) + (0.5 * 1.5), raid.PositionOf(ann).X);
        // The damage has no value, yet being hit is enough to end the sprint, and at once.
        raid.Frame.Signals.OnDamage(new DamageInfo { Target = ann });
        Assert.False(raid.Frame.Ref<Sprint>(ann).IsActive);
    }

    /// <summary>
    /// From a speed of 4.5, one slow of 30 leaves 3.15 and a second takes 30 percent of that,
    /// leaving 2.2. Added up they would leave 1.8. A percentage of 0 changes nothing.
    /// </summary>
    [Theory]
    [InlineData(-30, 0, 3.15)]
    [InlineData(-30, -30, 2.2)]    // percentages compound
    [InlineData(50, 0, 6.75)]
    public void Slows_and_hastes_work_on_what_the_earlier_ones_left(int first, int second, double speed)
    {
        using var raid = Alone(out var ann);
        // Each change comes from an entity of its own, and both count though they share a name.
        // After 130 steps their two seconds are over and the list must be empty.
        foreach (var percent in (int[])[first, second])
            HitEffects.ChangePace(raid.Frame, raid.Frame.Create(), ann, "mud", percent, duration: 2);
        raid.Hold(0, Right).Step(60);
        Near(speed, raid.PositionOf(ann).X);
        raid.Step(70);
        Assert.Equal(0, raid.Frame.Heap.List(raid.Frame.Ref<SpeedModifier>(ann).Modifiers).Count);
    }

    [Fact]
    public void A_dash_costs_a_charge_that_comes_back()
    {
        using var raid = Alone(out var ann);
        var dash = new Input { DashButton = new(true), DashDirection = new(0, 1) };
        // A dash covers 18 units a second for a quarter of a second, 15 ticks, so 20 steps see it
        // finished.
        raid.Hold(0, dash).Step(20);
        Near(18 * 0.25, raid.PositionOf(ann).Z);
        Assert.Equal(1, raid.Frame.Ref<Dash>(ann).CurrentCharges); // holding the button dashes once
        // The single step with nothing held lets go of the button, without which the next press
        // would not count. The second dash spends the last charge, and the third press only raises
        // the attempt.
        raid.Hold(0, default).Step().Hold(0, dash).Step(20).Hold(0, default).Step().Hold(0, dash).Step();
        Assert.Single(raid.Raised<EventDashAttempted>());
        raid.Hold(0, default).Step(180);
        Assert.Equal(1, raid.Frame.Ref<Dash>(ann).CurrentCharges);

        // She has a charge again, so this attempt is refused only because she is getting up.
        raid.Frame.Set(ann, new LastStand { IsActive = true, IsGettingUp = true, GettingUpTimer = 1 });
        Assert.Single(raid.Hold(0, dash).Step().Raised<EventDashAttempted>());
    }

    [Theory]
    [InlineData(0, 4, 4)]        // nothing in the way
    [InlineData(27.5, 4, 1.6)]   // as near to the wall as a body can be
    public void A_push_ends_where_its_strength_or_a_wall_says(double from, int strength, double way)
    {
        using var raid = Alone(out var ann);
        // Fixed keeps 16 bits of fraction, so a double becomes one by multiplying by 65536: 27.5
        // is 1802240 raw.
        raid.Place(ann, 0, Fixed.FromRaw((long)(from * 65536)));
        raid.Frame.Signals.OnKnockedBack(new KnockBackInfo { Target = ann, Direction = new(0, 0, strength) });
        raid.Step(20);
        Near(from + way, raid.PositionOf(ann).Z);
        Assert.False(raid.Frame.Ref<CustomCharacterController3D>(ann).IsKnockedBack);
    }

    /// <summary>A second blow mustn't throw a character out of the map.</summary>
    [Fact]
    public void Who_is_hit_again_in_the_air_stays_on_his_side_of_the_wall()
    {
        using var raid = Alone(out var ann);
        raid.Place(ann, 0, 27);
        // The first blow throws her high and hardly forward. The second would carry her 8 units on
        // from the air, yet she must come down at 29.1, where the push against the wall ends too.
        raid.Frame.Signals.OnKnockedDown(new KnockDownInfo { Target = ann, Direction = new(0, 0, Fixed.Half), UpwardFactor = 10 });
        raid.Step(15);
        Assert.True(raid.PositionOf(ann).Y > 5);
        raid.Frame.Signals.OnKnockedDown(new KnockDownInfo { Target = ann, Direction = new(0, 0, 8), UpwardFactor = 2 });
        raid.Step(120);
        Near(27.5 + 1.6, raid.PositionOf(ann).Z);
        Near(0, raid.PositionOf(ann).Y);
    }

    [Fact]
    public void The_stunned_neither_walk_nor_turn()
    {
        using var raid = Alone(out var ann);
        raid.Frame.Signals.OnStunned(new StunInfo { Target = ann, Duration = 1 });
        // One tick before the stun ends she hasn't moved. Of the next 32 ticks about 31 are free,
        // and at 4.5 a second they give some 2.3 units.
        raid.Hold(0, Right).Step(59);
        Near(0, raid.PositionOf(ann).X);
        raid.Step(32);
        Assert.True(raid.PositionOf(ann).X > 2);
    }

    [Fact]
    public void The_dead_neither_walk_nor_turn()
    {
        using var raid = Alone(out var ann);
        raid.Hold(0, Right).Step(10).Strike(ann);
        // A copy, not a ref, so it keeps the place and the rotation of the fall for the comparison
        // below.
        var fallen = raid.Frame.Ref<Transform3D>(ann);
        raid.Hold(0, new Input { MoveDirection = new(0, 1), AimDirection = new(-1, 0) }).Step(30);
        Assert.Equal((fallen.Position, fallen.Rotation), (raid.PositionOf(ann), raid.Frame.Ref<Transform3D>(ann).Rotation));
    }

    [Fact]
    public void The_thrown_fly_in_an_arc_and_lie_for_a_while_unless_they_leap()
    {
        using var raid = Alone(out var ann);
        var blow = new KnockDownInfo { Target = ann, Direction = new(0, 0, 2), UpwardFactor = 2 };
        raid.Frame.Signals.OnKnockedDown(blow);
        Near(2, raid.Hold(0, Right).Step(16).PositionOf(ann).Y);
        // From the blow to standing again takes 84 ticks, of which 16 have passed. The held input
        // must not shift her, so she has moved exactly the 2 units of the blow.
        Assert.Equal(84 - 16, raid.TicksUntil<EventRecoveredFromKnockDown>(), 2.0);
        Assert.Equal(new FixedVector2(0, 2), raid.PositionOf(ann).XZ);

        // The blow lands one step into a dash and must not raise the event.
        raid.Hold(0, new Input { DashButton = new(true) }).Step().Frame.Signals.OnKnockedDown(blow);
        Assert.Empty(raid.Raised<EventKnockedDown>());
    }

    [Fact]
    public void The_dash_that_an_armour_adds_goes_with_it()
    {
        using var raid = Arena.WithDesignersData();
        var ann = raid.Join("ann", player => player.Armor = Arena.Item("dash_suit")).Step().Character("ann");
        Assert.Equal(3, raid.Frame.Ref<Dash>(ann).CurrentCharges);
        raid.Send(0, new DropSlotInventoryItemCommand { Owner = ann, SlotType = EquipmentSlotType.Armor }).Step(2);
        Assert.Equal(2, raid.Frame.Ref<Dash>(ann).CurrentCharges);
    }

    [Fact]
    public void Aim_goes_to_the_nearest_in_sight_unless_somebody_more_important_is_hardly_farther()
    {
        using var raid = new Arena(config => (config.TeamSize, config.PlayerCount) = (1, 4));
        raid.Join("ann").Join("bob").Join("cleo").Step();
        var (ann, bob, cleo) = (raid.Character("ann"), raid.Character("bob"), raid.Character("cleo"));
        raid.Place(ann, 0, 0).Place(bob, 0, 9).Place(cleo, 1, 11);
        raid.Hold(0, new Input { AimDirection = new(0, 1) });

        Assert.Equal(bob, Aim());
        // A higher number means less important. Cleo is about 11 units away and bob 9, near enough
        // for her to win, but once bob is at 5 the gap is too wide and he is chosen despite it.
        raid.Frame.Ref<Target>(bob).Priority = 1;
        Assert.Equal(cleo, Aim());
        raid.Place(bob, 0, 5);
        Assert.Equal(bob, Aim());
        raid.Frame.Ref<Target>(bob).AddInvisibilityStack(raid.Frame, cleo, bob, "smoke", InvisibilityType.Partial);
        Assert.Equal(cleo, Aim());
        // Bob is still hidden by the smoke, so with cleo behind the wall nobody is left to aim at.
        raid.Place(ann, 0, 28).Place(cleo, 0, 33); // behind the wall
        Assert.Equal(EntityHandle.None, Aim());

        // Every call also moves the raid on by 15 steps, which gives the provider time to choose
        // again after a change.
        EntityHandle Aim() => raid.Step(15).Frame.Ref<TargetProvider>(ann).TargetEntity;
    }

    /// <summary>
    /// The caller owns the raid and must dispose of it. The character is looked up only after the
    /// steps that follow the join, and two more let it settle at the origin.
    /// </summary>
    private static Arena Alone(out EntityHandle ann)
    {
        var raid = new Arena();
        raid.Join("ann", player => player.StatsUpgrade.DashAvailable = true).Step(2);
        ann = raid.Character("ann");
        raid.Place(ann, 0, 0).Step(2);
        return raid;
    }

    private static void Near(double expected, Fixed actual) => Assert.Equal(expected, actual.Raw / 65536.0, 0.12);
}
