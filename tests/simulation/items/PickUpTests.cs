namespace Draskel.Simulation.Tests;

/// <summary>What falls to the ground, and who takes it.</summary>
public sealed class PickUpTests
{
    [Theory]
    [InlineData("sniper", "wear", "sniper", "", "rifle")] // what was worn lies there instead
    [InlineData("sniper", "take", "rifle", "sniper", "")]
    [InlineData("sniper", "leave", "rifle", "", "sniper")]
    [InlineData("ring", "leave", "rifle", "ring", "")]    // such items are taken at once
    public void Things_on_the_ground_are_offered_or_taken(string item, string answer, string worn, string carried, string lying)
    {
        using var yard = new Yard();
        Touch(yard, item);
        Assert.Equal(item == "sniper", yard.Raised<EventPickableItemEncountered>().Any());
        if (answer != "leave")
        {
            var thing = yard.Pickables()[0];
            yard.Send(1, new TryPickUpAndLootCommand { PickableEntity = thing, PlayerEntity = yard.Ann }); // bob is far away
            Assert.Equal([item], yard.OnTheGround());
            if (answer == "wear") yard.Send(new TryPickUpAndEquipCommand { PickableEntity = thing, PlayerEntity = yard.Ann });
            else yard.Send(new TryPickUpAndLootCommand { PickableEntity = thing, PlayerEntity = yard.Ann });
        }

        Assert.Equal(worn, yard.NameOf(yard.Worn<WeaponSlot>(yard.Ann)));
        Assert.Equal((carried, lying), (string.Join(",", yard.In(yard.Ann)), string.Join(",", yard.OnTheGround())));
    }

    /// <summary>The client compares a weapon on the ground with the player's own, and he can take it from this comparison. Then the same event is raised as for
    /// any other item, since missions wait for this event.</summary>
    [Theory]
    [InlineData(true, "rifle")]
    [InlineData(false, "sniper")]
    public void A_weapon_taken_from_the_comparison_is_told_like_any_other(bool isWorn, string left)
    {
        using var yard = new Yard();
        Touch(yard, "sniper");
        var thing = yard.Pickables()[0];
        yard.Send(new PickableItemEncounteredActionResultCommand { Owner = yard.Ann, Pickable = thing, Equip = isWorn });

        var taken = Assert.Single(yard.Raised<EventOnPickablePickedUp>());
        Assert.Equal((thing, yard.Ann), (taken.PickableEntity, taken.Picker));
        Assert.Equal(isWorn ? [left] : [], yard.OnTheGround());
        Assert.Equal(isWorn ? [] : [left], yard.In(yard.Ann));
    }

    [Fact]
    public void What_cant_be_used_stays_where_it_is()
    {
        using var yard = new Yard();
        for (var i = 0; i < 12; i++) yard.Put(yard.Ann, "watch");
        Touch(yard, "ring");
        Assert.Equal("No room for it", Assert.Single(yard.Raised<EventPickablePickUpAttemptFailed>()).Reason);
        Touch(yard, "heal");
        Assert.Contains(yard.Raised<EventPickablePickUpAttemptFailed>(), failed => failed.Reason == "Nothing to heal");
        Assert.Equal(["ring", "heal"], yard.OnTheGround());

        yard.Health(yard.Ann).CurrentValue = 40; // she still stands there
        yard.Wait(Fixed.Ratio(1, 10));
        Assert.Equal((55, 0), (yard.HealthOf(yard.Ann), yard.Fallen("heal")));
    }

    [Fact]
    public void Coins_go_to_the_purse_and_fade_when_nobody_wants_them()
    {
        using var yard = new Yard();
        yard.Drop(yard.Ann, "coin", 58);
        Assert.Equal(58, yard.Fallen("coin"));
        Assert.All(yard.Pickables(), coin => Assert.True(yard.Frame.Ref<Pickable>(coin).InventoryItem.StackSize is 1 or 5 or 25 or 50));
        yard.Wait(1);
        Assert.Equal((58, 0), (yard.Frame.Ref<PlayerLink>(yard.Ann).Gold, yard.Fallen("coin")));

        yard.Frame.Place(yard.Ann, new FixedVector3(20, 0, 0), FixedQuaternion.Identity);
        yard.Drop(yard.Ann, "coin", 5);
        yard.Frame.Place(yard.Ann, new FixedVector3(-20, 0, 0), FixedQuaternion.Identity);
        yard.Wait(25);
        var tick = yard.Frame.DeltaTime;
        yard.Frame.DeltaTime = 0; // a pause
        yard.Wait(10);
        Assert.Equal(5, yard.Fallen("coin"));
        yard.Frame.DeltaTime = tick;
        yard.Wait(1);
        Assert.Equal(0, yard.Fallen("coin"));
    }

    [Fact]
    public void A_wall_that_was_shot_at_uses_up_nothing_that_heals()
    {
        using var yard = new Yard(distance: 40);
        var wall = yard.Place("thrown_wall", 10, 10);
        yard.Health(wall).CurrentValue = 50;
        yard.Drop(yard.Ann, "heal").Stand(Assert.Single(yard.Pickables()), 10, 10);
        yard.Wait(3);
        Assert.Equal((1, 50), (yard.Fallen("heal"), yard.HealthOf(wall)));
    }

    [Fact]
    public void Nothing_falls_behind_a_wall_and_pockets_fall_at_their_bearers_feet()
    {
        using var yard = new Yard();
        yard.Wall(Fixed.Ratio(9, 10), Fixed.Ratio(11, 10));
        var pocket = yard.Frame.Ref<PlayerCharacter>(yard.Ann).PocketSlots;
        for (var i = 0; i < 12; i++)
            yard.Send(new DropInventoryItemCommand { SourceInventory = pocket, InstanceId = yard.Put(pocket, "keycard").InstanceId });

        var places = yard.Pickables().Select(thing => yard.Frame.Ref<Transform3D>(thing).Position).ToArray();
        Assert.Equal(12, places.Length);
        Assert.All(places, place => Assert.InRange(place.Z.ToInt(), -2, 0));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // the victim's player gives up
    public void Whoever_lies_on_the_ground_can_be_finished_off(bool leaves)
    {
        using var yard = new Yard(distance: 2);
        yard.JoinMateOf(yard.Bob);
        yard.Frame.Ref<LastStand>(yard.Bob).CurrentCharges = 1;
        yard.Hit(yard.Ann, yard.Bob, 200);
        yard.Send(new InteractCommand { Interactable = yard.Bob });
        Assert.Equal(yard.Bob, Assert.Single(yard.Raised<EventExecutionStarted>()).Victim);
        Assert.True(yard.Frame.Ref<PlayerCharacter>(yard.Ann).IsExecuting);
        Assert.False(yard.Frame.Ref<Target>(yard.Ann).IsActive);

        if (leaves)
        {
            yard.Wait(1).Leave(1);
        }
        else
        {
            Assert.Equal((0.375 + (0.7 * 1.8)) * 60, yard.TicksUntil<EventKilled>(3), 3.0);
            Assert.Equal(0.3 * 1.8 * 60, yard.TicksUntil<EventExecutionEnded>(3), 3.0);
        }

        Assert.False(yard.Frame.Ref<PlayerCharacter>(yard.Ann).IsExecuting);
        Assert.True(yard.Frame.Ref<Target>(yard.Ann).IsActive);
    }

    /// <summary>A player can't be hurt while she executes another one. Her client sends no inputs then, but a modified client may.</summary>
    [Fact]
    public void Whoever_finishes_somebody_off_does_nothing_else()
    {
        using var yard = new Yard(distance: 2);
        yard.Stand(yard.JoinMateOf(yard.Bob), 4, 2);
        yard.Frame.Ref<LastStand>(yard.Bob).CurrentCharges = 1;
        yard.Wear<QuickActionItemSlot1>(yard.Ann, "grenade");
        yard.Hit(yard.Ann, yard.Bob, 200);
        yard.Send(new InteractCommand { Interactable = yard.Bob });
        Assert.Equal((0, 0, 0), Do());
        yard.Send(new UnequipInventoryItemCommand { Owner = yard.Ann, TargetInventory = yard.Ann, SlotType = EquipmentSlotType.Weapon });
        Assert.Equal("Can't use this now", Assert.Single(yard.Raised<EventCantInteract>()).Reason);

        yard.Hold(default).TicksUntil<EventExecutionEnded>(3);
        var (shots, throws, leaps) = Do();
        Assert.True(shots > 0 && throws > 0 && leaps > 0);

        (int Shots, int Throws, int Leaps) Do()
        {
            var (shots, throws, leaps) = (0, 0, 0);
            for (var tick = 0; tick < 90; tick++)
            {
                var isDown = tick % 4 > 1;
                yard.Hold(new Input
                {
                    AimDirection = new(1, 0),
                    FireButton = new(tick > 40),
                    DashButton = new(isDown && tick > 80),
                    QuickActionButton1 = new(isDown),
                }).Wait(Fixed.Ratio(1, 60));
                shots += yard.Raised<EventWeaponAction>().Count();
                throws += yard.Raised<EventQuickActionItemUsed>().Count();
                leaps += yard.Raised<EventDashStarted>().Count();
            }

            return (shots, throws, leaps);
        }
    }

    /// <summary>The client says where the execution's animation has carried its player. A modified client may say so in every tick.</summary>
    [Fact]
    public void Nobody_travels_while_she_finishes_somebody_off()
    {
        using var yard = new Yard(distance: 2);
        yard.JoinMateOf(yard.Bob);
        yard.Frame.Ref<LastStand>(yard.Bob).CurrentCharges = 1;
        yard.Hit(yard.Ann, yard.Bob, 200);
        yard.Send(new InteractCommand { Interactable = yard.Bob }).Wait(Fixed.Half);
        var place = yard.Frame.Ref<Transform3D>(yard.Ann).Position;
        for (var i = 0; i < 20; i++)
        {
            var next = yard.Frame.Ref<Transform3D>(yard.Ann).Position + new FixedVector3(Fixed.Ratio(3, 2), 0, 0);
            yard.Send(new ResyncEntityAnimatorTransform { Entity = yard.Ann, Position = next });
        }

        Assert.True(yard.Frame.Ref<PlayerCharacter>(yard.Ann).IsExecuting);
        Assert.Equal(3, (2 * (yard.Frame.Ref<Transform3D>(yard.Ann).Position - place).X).RoundToInt());
    }

    [Theory]
    [InlineData(true, 2.5, false)]
    [InlineData(false, 1.1, true)]   // she reaches over a low wall, but stays on her side
    public void Nobody_uses_what_lies_behind_a_wall(bool isWall, double height, bool isInReach)
    {
        using var yard = new Yard(distance: 3);
        yard.JoinMateOf(yard.Bob);
        var box = yard.Place("box_crate", 1, 3);
        yard.Put(box, "ring");
        yard.Wall(Fixed.Ratio(11, 10), Fixed.Ratio(17, 10), isWall ? Layers.Walls : Layers.Props, Fixed.Ratio((int)(height * 10), 10));
        yard.Frame.Ref<LastStand>(yard.Bob).CurrentCharges = 1;
        yard.Hit(yard.Ann, yard.Bob, 200);
        yard.Move(yard.Ann, Fixed.Half, Fixed.Half).Send(new InteractCommand { Interactable = box });
        Assert.Equal(isInReach, yard.Frame.IsLookingInto(yard.Ann, box));
        Assert.Equal(isInReach ? [] : ["A wall is in the way"], yard.Raised<EventCantInteract>().Select(refused => refused.Reason));

        yard.Send(new InteractCommand { Interactable = yard.Bob });
        Assert.Equal(isInReach, yard.Frame.IsExecuting(yard.Ann));

        // Ann doesn't get over the wall either if her client says that the execution has carried her there.
        var beyond = new FixedVector3(Fixed.Half, Fixed.Ratio(19, 10), Fixed.Ratio(23, 10));
        yard.Wait(1).Send(new ResyncEntityAnimatorTransform { Entity = yard.Ann, Position = beyond });
        Assert.True(yard.ZOf(yard.Ann) < 1);
    }

    /// <summary>A player who has opened a box must not go on taking items out of it from afar or from behind a wall.</summary>
    [Theory]
    [InlineData(0, false, true)]
    [InlineData(0, true, false)]
    [InlineData(-3, false, false)]
    public void An_open_box_is_emptied_only_by_who_stands_before_it(int z, bool isRoundTheCorner, bool takes)
    {
        using var yard = new Yard(distance: 20);
        var box = yard.OpenBox();
        var ring = yard.Put(box, "ring");
        if (isRoundTheCorner) yard.Wall(Fixed.Ratio(11, 10), Fixed.Ratio(13, 10));
        yard.Stand(yard.Ann, 0, z);
        yard.Send(new MoveInventoryItemCommand { SourceInventory = box, TargetInventory = yard.Ann, InstanceId = ring.InstanceId });
        Assert.Equal(takes ? ["ring"] : [], yard.In(yard.Ann));
    }

    [Theory]
    [InlineData("sniper")]
    [InlineData("ring")]
    [InlineData("coin")]
    public void Nothing_is_picked_up_through_a_wall(string thing)
    {
        using var yard = new Yard(distance: 20);
        yard.Stand(yard.Ann, 0, 0);
        yard.Wall(Fixed.Ratio(2, 10), Fixed.Ratio(3, 10));
        var item = Lay(yard, thing, Fixed.Half);
        yard.Wait(1);
        yard.Send(new TryPickUpAndLootCommand { PickableEntity = item });
        Assert.Equal([thing], yard.OnTheGround());

        // Ann goes round the wall's end, and touches the item all the time.
        yard.Stand(yard.Ann, 0, Fixed.Ratio(8, 10));
        yard.Wait(Fixed.Ratio(1, 10)).Send(new TryPickUpAndLootCommand { PickableEntity = item });
        Assert.Empty(yard.OnTheGround());
    }

    [Fact]
    public void What_was_offered_is_out_of_reach_again_behind_a_wall()
    {
        using var yard = new Yard(distance: 20);
        yard.Stand(yard.Ann, 0, Fixed.Ratio(8, 10));
        yard.Wall(Fixed.Ratio(2, 10), Fixed.Ratio(3, 10));
        var sniper = Lay(yard, "sniper", Fixed.Half);
        Assert.True(PickableSystem.IsTouchedBy(yard.Frame, sniper, yard.Ann));

        // Ann goes round the wall's end to its other side. She still touches the item, but can't take it through the wall.
        yard.Stand(yard.Ann, 0, 0);
        yard.Wait(Fixed.Ratio(1, 10)).Send(new TryPickUpAndLootCommand { PickableEntity = sniper });
        Assert.Equal(["sniper"], yard.OnTheGround());
    }

    [Theory]
    [InlineData("is free", true, true)]
    [InlineData("helps a mate up", false, true)]
    [InlineData("is stunned", false, false)]
    [InlineData("lies on the ground", false, false)]
    public void Things_are_used_and_taken_by_who_has_free_hands(string ann, bool takes, bool throws)
    {
        using var yard = new Yard();
        var mate = yard.JoinMateOf(yard.Ann);
        yard.Stand(mate, -1, 0);
        yard.Wear<QuickActionItemSlot1>(yard.Ann, "grenade");
        var sniper = Lay(yard, "sniper", 0);
        if (ann == "is stunned") yard.Frame.Signals.OnStunned(new StunInfo { Target = yard.Ann, Duration = 2 });
        if (ann is "helps a mate up" or "lies on the ground")
        {
            var fallen = ann == "helps a mate up" ? mate : yard.Ann;
            yard.Frame.Ref<LastStand>(fallen).Refill();
            yard.Hit(yard.Bob, fallen, 1000);
            yard.Send(new InteractCommand { Interactable = mate });
        }

        var box = yard.OpenBox();
        yard.Send(new TryPickUpAndLootCommand { PickableEntity = sniper });
        Assert.Equal((takes, takes), (yard.Frame.IsLookingInto(yard.Ann, box), yard.In(yard.Ann) is ["sniper"]));
        Assert.Equal(throws, yard.UseGadget().Raised<EventQuickActionItemAnticipation>().Any());
        Assert.Equal(ann == "helps a mate up", yard.Frame.IsHelping(yard.Ann));
    }

    [Fact]
    public void Boxes_stay_shut_until_the_raid_begins()
    {
        using var yard = new Yard();
        yard.Frame.Global.GameStartFrame = 0;
        yard.Frame.Global.Playing = false;
        Assert.False(yard.Frame.IsLookingInto(yard.Ann, yard.OpenBox()));

        yard.Frame.Global.GameStartFrame = 1;
        Assert.True(yard.Frame.IsLookingInto(yard.Ann, yard.OpenBox()));
    }

    [Fact]
    public void Nobody_finishes_off_two_at_once()
    {
        using var yard = new Yard(distance: 2);
        var second = yard.JoinMateOf(yard.Bob);
        yard.Stand(second, 1, 2);
        yard.Frame.Set(yard.Place("player", 20, 0), new PlayerLink { TeamId = yard.Frame.Ref<PlayerLink>(yard.Bob).TeamId });
        foreach (var foe in new[] { yard.Bob, second })
        {
            yard.Frame.Ref<LastStand>(foe).CurrentCharges = 1;
            yard.Hit(yard.Ann, foe, 200);
        }

        yard.Send(new InteractCommand { Interactable = yard.Bob }).Send(new InteractCommand { Interactable = second });
        Assert.Equal((true, false), (Executed(yard.Bob), Executed(second)));
        yard.TicksUntil<EventExecutionEnded>(3);
        yard.Send(new InteractCommand { Interactable = second });
        Assert.True(Executed(second));

        bool Executed(EntityHandle foe) => yard.Frame.Ref<Executable>(foe).IsBeingExecuted;
    }

    [Fact]
    public void Who_is_finished_off_while_he_gets_up_stays_where_he_lies()
    {
        using var yard = new Yard(distance: 2);
        yard.JoinMateOf(yard.Bob);
        yard.Frame.Ref<LastStand>(yard.Bob).CurrentCharges = 1;
        yard.Hit(yard.Ann, yard.Bob, 200);
        ref var stand = ref yard.Frame.Ref<LastStand>(yard.Bob);
        stand.IsGettingUp = true;
        stand.GettingUpTimer = Fixed.Half;
        yard.Send(new InteractCommand { Interactable = yard.Bob });
        Assert.Single(yard.Raised<EventExecutionStarted>());
        yard.Wait(1);
        Assert.Equal((true, false), (yard.Frame.IsDown(yard.Bob), yard.Frame.IsDead(yard.Bob)));
        Assert.InRange(yard.TicksUntil<EventKilled>(3), 1, 3 * 60);
    }

    [Theory]
    [InlineData(-1.4, -0.1, 0, 0.5, true)]     // the victim lies at the wall: no room to step over him
    [InlineData(-1.4, -0.5, 0.8, 1.3, false)]  // enough room behind the victim
    public void Nobody_is_taken_through_a_wall_by_an_execution(double ann, double bob, double from, double to, bool staysOnHisSide)
    {
        using var yard = new Yard(distance: 2);
        yard.JoinMateOf(yard.Bob);
        yard.Wall(Of(from), Of(to));
        yard.Frame.Ref<LastStand>(yard.Bob).CurrentCharges = 1;
        yard.Stand(yard.Ann, 0, Of(ann));
        yard.Stand(yard.Bob, 0, Of(bob));
        yard.Hit(yard.Ann, yard.Bob, 200);
        yard.Send(new InteractCommand { Interactable = yard.Bob }).Wait(1);

        Assert.True(yard.Frame.Ref<PlayerCharacter>(yard.Ann).IsExecuting);
        Assert.Equal(staysOnHisSide, yard.ZOf(yard.Ann) < yard.ZOf(yard.Bob));
        var (own, other) = (yard.Frame.Ref<Transform3D>(yard.Ann), yard.Frame.Ref<Transform3D>(yard.Bob));
        Assert.True(FixedVector3.Dot(own.Forward, other.Position - own.Position) > 0);
        Assert.True(FixedVector3.Dot(other.Forward, own.Position - other.Position) > 0);

        static Fixed Of(double value) => Fixed.Ratio((int)(value * 10), 10);
    }

    [Fact]
    public void A_bot_leaves_alone_what_a_player_of_its_team_is_being_offered()
    {
        using var yard = new Yard(distance: 20);
        var sniper = Lay(yard, "sniper", 10);
        yard.Stand(yard.Ann, 0, 10);
        yard.Wait(Fixed.Ratio(1, 10));
        var bot = yard.BotBeside(yard.Ann, 1, 10);
        yard.Wait(1);
        Assert.Equal(["sniper"], yard.OnTheGround());

        yard.Stand(yard.Ann, 0, -5);
        yard.Stand(bot, 0, 15);
        yard.Wait(Fixed.Ratio(1, 10));
        yard.Stand(bot, 0, 10);
        yard.Wait(Fixed.Ratio(1, 10));
        Assert.False(yard.Frame.Exists(sniper));
        Assert.Equal(["sniper"], yard.In(bot));
    }

    /// <summary>A bot touches a keycard, and ann, who is in its team, is far away. Keycards open maps, and only players need them.</summary>
    [Theory]
    [InlineData(true, "")]
    [InlineData(false, "keycard")]
    public void A_bot_leaves_a_key_card_to_its_mate_who_seeks_one_however_far_off_he_is(bool isSought, string taken)
    {
        using var yard = new Yard(distance: 20);
        Lay(yard, "keycard", 10);
        Assert.True(yard.Frame.TryGetTeam(yard.Ann, out var team));
        yard.Frame.Heap.List(yard.Frame.Global.Teams)[team].SeeksKeyCard = isSought;
        yard.Stand(yard.Ann, 0, -20);
        var bot = yard.BotBeside(yard.Ann, 0, 10);
        yard.Wait(Fixed.Ratio(1, 10));
        Assert.Equal(taken, string.Join(' ', yard.In(bot)));
    }

    [Theory]
    [InlineData(6, false, true)]
    [InlineData(25, false, false)] // the player is too far away
    [InlineData(6, true, false)]
    public void What_falls_from_whom_a_player_has_beaten_is_still_there_for_him(int steps, bool isDead, bool stays)
    {
        using var yard = new Yard(distance: 20);
        yard.Drop(yard.Bob, "sniper").Wait(1);
        var place = yard.Frame.Ref<Transform3D>(yard.Pickables()[0]).Position;
        yard.Stand(yard.Ann, 0, place.Z - steps);
        if (isDead) yard.Health(yard.Ann).IsDead = true;
        var bot = yard.BotBeside(yard.Ann, place.X, place.Z);
        yard.Wait(Fixed.Ratio(1, 10));
        Assert.Equal(stays ? [] : ["sniper"], yard.In(bot));
    }

    [Theory]
    [InlineData(false, 5, 0)]
    [InlineData(true, 0, 5)]   // the dead need no gold
    public void Coins_that_a_bot_touches_are_its_leaders(bool isLeaderDead, int leader, int own)
    {
        using var yard = new Yard(distance: 20);
        Lay(yard, "coin", 10, 5);
        if (isLeaderDead) yard.Health(yard.Ann).IsDead = true;
        var bot = yard.BotBeside(yard.Ann, 0, 10);
        yard.Wait(Fixed.Ratio(1, 10));
        Assert.Equal((leader, own), (yard.Frame.Ref<PlayerLink>(yard.Ann).Gold, yard.Frame.Ref<PlayerLink>(bot).Gold));
    }

    [Fact]
    public void What_was_thrown_away_stays_away_until_one_comes_back_for_it()
    {
        using var yard = new Yard();
        for (var i = 0; i < 10; i++)
            yard.Send(new DropInventoryItemCommand { SourceInventory = yard.Ann, InstanceId = yard.Put(yard.Ann, "ring").InstanceId });
        yard.Wait(2);
        Assert.Equal(10, yard.Fallen("ring"));

        yard.Stand(yard.Ann, -20, 0);
        yard.Wait(Fixed.Ratio(1, 10));
        yard.Stand(yard.Ann, 0, 0);
        yard.Wait(Fixed.Ratio(1, 10));
        Assert.InRange(yard.Fallen("ring"), 0, 9);
    }

    [Fact]
    public void A_thing_is_for_whoever_stands_on_it_whoever_else_has_been_there()
    {
        using var yard = new Yard(distance: 20);
        var sniper = Lay(yard, "sniper", 10);
        foreach (var (who, z) in new[] { (yard.Ann, 10), (yard.Bob, 10), (yard.Bob, 20) })
        {
            yard.Stand(who, 0, z);
            yard.Wait(Fixed.Ratio(1, 10));
        }

        yard.Send(1, new TryPickUpAndLootCommand { PickableEntity = sniper, PlayerEntity = yard.Bob });
        Assert.Equal(["sniper"], yard.OnTheGround());
        yard.Send(new TryPickUpAndLootCommand { PickableEntity = sniper, PlayerEntity = yard.Ann });
        Assert.Equal(["sniper"], yard.In(yard.Ann));
    }

    [Theory]
    [InlineData("stands beside him", true)]
    [InlineData("stands four units away", false)]
    [InlineData("is dead", false)]
    [InlineData("has promised not to hurt anybody", false)]
    public void Only_a_foe_beside_him_finishes_somebody_off(string ann, bool does)
    {
        using var yard = new Yard(distance: ann == "stands four units away" ? 4 : 2);
        yard.JoinMateOf(yard.Bob);
        yard.Frame.Ref<LastStand>(yard.Bob).Refill();
        yard.Hit(yard.Ann, yard.Bob, 200);
        yard.Frame.Global.Friendly = ann == "has promised not to hurt anybody";
        if (ann == "is dead") yard.Hit(EntityHandle.None, yard.Ann, 1000);
        yard.Send(new InteractCommand { Interactable = yard.Bob });
        Assert.Equal(does, yard.Raised<EventExecutionStarted>().Any());
    }

    [Fact]
    public void Who_comes_second_to_an_execution_leaves_it_to_the_first()
    {
        using var yard = new Yard(distance: 2);
        var second = yard.JoinMateOf(yard.Ann);
        yard.Frame.Set(yard.Place("player", 20, 0), new PlayerLink { TeamId = yard.Frame.Ref<PlayerLink>(yard.Bob).TeamId });
        yard.Frame.Ref<LastStand>(yard.Bob).CurrentCharges = 1;
        yard.Hit(yard.Ann, yard.Bob, 200);
        yard.Send(new InteractCommand { Interactable = yard.Bob }).Send(2, new InteractCommand { Interactable = yard.Bob });
        Assert.Equal(yard.Ann, yard.Frame.Ref<Executable>(yard.Bob).Aggressor);

        yard.Wait(3);
        Assert.All([yard.Ann, second], one => Assert.False(yard.Frame.Ref<PlayerCharacter>(one).IsExecuting));
    }

    [Fact]
    public void The_dead_lose_backpack_and_gold_for_good_and_are_told_what_they_had()
    {
        using var yard = new Yard();
        yard.Put(yard.Ann, "ring");
        yard.Frame.Ref<PlayerLink>(yard.Ann).Gold = 58;
        yard.Hit(yard.Bob, yard.Ann, 1000);
        var loss = Assert.Single(yard.Raised<EventInventoryBeforeKill>());
        Assert.Equal((58, 1), (loss.Gold, yard.Frame.Heap.List(loss.Inventory.InventoryItems).Count));

        yard.Wait(2);
        Assert.Equal((58, 1, 0), (yard.Fallen("coin"), yard.Fallen("ring"), yard.Frame.Ref<PlayerLink>(yard.Ann).Gold));
    }

    /// <summary>The relay asks twice a second what the raid would leave a player who left now. If this record couldn't be written, the raid would be called off
    /// for all players.</summary>
    [Fact]
    public void However_much_a_player_has_laid_down_what_a_raid_leaves_him_can_be_told()
    {
        using var yard = new Yard();
        for (var i = 0; i < 300; i++) PickableSystem.CreatePickable(yard.Frame, yard.Ann, yard.Item("ring"));
        var fate = RaidEnds.FateIfLeaving(yard.Frame, yard.Ann, wantsTo: false, isLast: true);
        Assert.Equal((true, PlayerFate.MostLaidDown), (new PlayerFate().TryRead(fate.ToByteArray()), fate.LaidDown.Count));
    }

    /// <summary>The player's connection has broken, and nobody else is there now. Players who were there before him may have some of his things.</summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(2, false)]
    public void Whoever_was_alone_in_his_raid_gets_back_also_what_he_has_used_there(int players, bool hasAll)
    {
        using var yard = new Yard();
        yard.Frame.Global.Playing = true;
        for (var i = 0; i < players; i++) yard.Frame.Heap.List(yard.Frame.Global.PlacedUsers).Add($"{i}");
        Assert.Equal(hasAll, RaidEnds.FateIfLeaving(yard.Frame, yard.Ann, wantsTo: false, isLast: true).HasAll);
    }

    /// <summary>Machines refuse a frame in which a player has more than <c>PlayerLink.MostGold</c>. No player could return to such a raid.</summary>
    [Fact]
    public void Whoever_gets_richer_than_any_raid_makes_no_frame_that_others_refuse()
    {
        using var yard = new Yard();
        yard.Frame.Ref<PlayerLink>(yard.Ann).Gold = PlayerLink.MostGold - 1000;
        for (var i = 0; i < 5; i++) Lay(yard, "coin", 0, amount: 900);
        yard.Wait(1);
        Assert.Equal((PlayerLink.MostGold, true), (yard.Frame.Ref<PlayerLink>(yard.Ann).Gold, FrameValidator.Of(yard.Frame).IsFine));

        var things = yard.Frame.Count<Transform3D>();
        yard.Hit(yard.Bob, yard.Ann, 1000);
        yard.Wait(2);
        Assert.Equal((PlayerLink.MostGold, true), (yard.Fallen("coin"), FrameValidator.Of(yard.Frame).IsFine));
        Assert.InRange(yard.Frame.Count<Transform3D>() - things, 50, 250);
    }

    /// <summary>Lays an item at (0, <c>z</c>), as if bob had dropped it, and waits until characters can touch it.</summary>
    private static EntityHandle Lay(Yard yard, string item, Fixed z, int amount = 1)
    {
        PickableSystem.CreatePickable(yard.Frame, yard.Bob, yard.Item(item, amount));
        var thing = yard.Pickables()[^1];
        yard.Stand(thing, 0, z);
        yard.Wait(1);
        return thing;
    }

    /// <summary>Ann drops an item and walks over it.</summary>
    private static void Touch(Yard yard, string item)
    {
        yard.Drop(yard.Ann, item).Wait(1);
        yard.Frame.Place(yard.Ann, new FixedVector3(-10, 0, 0), FixedQuaternion.Identity);
        yard.Wait(Fixed.Ratio(1, 10));
        yard.Frame.Place(yard.Ann, yard.Frame.Ref<Transform3D>(yard.Pickables()[^1]).Position, FixedQuaternion.Identity);
        yard.Wait(Fixed.Ratio(1, 60));
    }
}
