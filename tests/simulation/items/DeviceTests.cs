/*
 * Checks what devices do to players, and players to devices. Apart from two tests on a bare Arena
 * with small assets of their own, they run in a Yard, where ann has slot 0 and bob slot 1; a
 * command sent without a slot comes from ann. A test places a device, moves players, sends
 * commands or deals damage, lets time pass, and then reads components and events. Raised shows the
 * events of the latest tick, so it has to be read before time goes on.
 */
namespace Draskel.Simulation.Tests;

/// <summary>What stands about in a raid: things that explode, shoot, heal or hide loot.</summary>
public sealed class DeviceTests
{
    [Fact]
    public void A_barrel_explodes_a_second_after_it_was_shot_and_sets_off_the_next()
    {
        using var yard = new Yard(distance: 3);
        var (first, second) = (yard.Place("barrel", 1, 4), yard.Place("barrel", 3, 4));
        yard.Hit(yard.Ann, first, 25);
        // The raid runs at 60 ticks per second. The 3.0 is a tolerance in ticks and has to stay a
        // double: xunit takes an int there for a number of decimal places.
        Assert.Equal(60, yard.TicksUntil<EventBarrelExploded>(2), 3.0);
        // The count starts anew, so the second barrel also waits a full second after the first one
        // has set it off.
        Assert.Equal(60, yard.TicksUntil<EventBarrelExploded>(2), 3.0);
        Assert.Equal((100, 20), (yard.HealthOf(yard.Ann), yard.HealthOf(yard.Bob)));
        Assert.Equal(second, Assert.Single(yard.Raised<EventBarrelExploded>()).Source);
    }

    [Theory]
    [InlineData("bob", true)]
    [InlineData("ann", false)]        // the mine is hers
    [InlineData("bob, early", false)] // it isn't armed yet
    public void A_mine_explodes_under_those_who_arent_friends(string visitor, bool explodes)
    {
        using var yard = new Yard(distance: 10);
        var mine = yard.Place("mine", 20, 0);
        yard.Frame.Ref<Mine>(mine).Emitter = yard.Ann;
        // The mine needs this time to arm. In the early case, bob stands on it from the start, and
        // even the two seconds that he then spends there don't set it off.
        if (visitor != "bob, early") yard.Wait(1);
        var who = visitor == "ann" ? yard.Ann : yard.Bob;
        yard.Frame.Place(who, new FixedVector3(20, 0, 0), FixedQuaternion.Identity);
        yard.Wait(1);
        Assert.Equal((explodes ? 40 : 100, !explodes), (yard.HealthOf(who), !yard.Frame.Ref<Mine>(mine).HasExploded));
        yard.Wait(1);
        // The mine isn't removed at the moment of the blast, as it could still be read above. A
        // second later it is gone, while one that didn't explode still lies there.
        Assert.Equal(!explodes, yard.Frame.Exists(mine));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_mine_knows_the_dog_of_whoever_laid_it(bool isOwn)
    {
        using var yard = new Yard(distance: 10);
        var (mine, dog) = (yard.Place("mine", 1, 0), yard.Place("dog", 20, 0));
        yard.Frame.Ref<Mine>(mine).Emitter = yard.Ann;
        var owner = isOwn ? yard.Ann : yard.Bob;
        yard.Frame.Ref<Dog>(dog).Owner = owner;
        // Owner and team are set together, so that the dog's side is clear whichever of the two
        // the mine goes by.
        yard.Frame.Ref<Dog>(dog).TeamId = yard.Frame.Ref<PlayerLink>(owner).TeamId;
        yard.Wait(1).Move(dog, 1, 0).Wait(Fixed.Ratio(1, 10));
        // After a tenth of a second the blast itself may still be to come, so the test asks
        // whether the explosion has started.
        Assert.Equal(isOwn, !yard.Frame.Ref<Mine>(mine).HasStartedExploding);
    }

    /// <summary>A mine vanishes with its owner: without him it couldn't tell his friends from other players.</summary>
    [Fact]
    public void A_mine_goes_with_whoever_laid_it()
    {
        using var yard = new Yard(distance: 10);
        var mate = yard.JoinMateOf(yard.Bob);
        var mine = yard.Place("mine", 20, 0);
        yard.Frame.Ref<Mine>(mine).Emitter = yard.Bob;
        // The mine gets its second to arm before bob leaves. Otherwise, it might spare the mate
        // only because it wasn't armed, and his full health would prove nothing.
        yard.Wait(1).Leave(1);
        yard.Move(mate, 20, 0).Wait(1);
        Assert.Equal(100, yard.HealthOf(mate));
    }

    [Fact]
    public void A_station_heals_whoever_stands_beside_it_once_however_many_press()
    {
        using var yard = new Yard(distance: 1);
        yard.Health(yard.Ann).CurrentValue = 40;
        var station = yard.Place("station", -1, 0);
        foreach (var slot in new[] { 0, 1 }) yard.Send(slot, new InteractCommand { Interactable = station });
        yard.Wait(10);
        // One healing adds 32 to the 40 and gives 72. A second one for the other player's press
        // would go far beyond the tolerance of 4.
        Assert.Equal(40 + (8 * 4), yard.HealthOf(yard.Ann), 4.0);
    }

    [Fact]
    public void A_turret_shoots_at_all_until_somebody_takes_it_over()
    {
        using var yard = new Yard(distance: 2);
        var turret = yard.Place("map_turret", 0, -4);
        yard.Wait(4);
        // Ann has to be hurt but alive, as she takes the turret over next.
        Assert.InRange(yard.HealthOf(yard.Ann), 1, 99);

        yard.Move(yard.Ann, 0, -2).Send(new InteractCommand { Interactable = turret });
        var before = yard.HealthOf(yard.Ann);
        // Six seconds leave time for the takeover, and for the turret to fire again if it still
        // took her for a foe.
        yard.Wait(6);
        Assert.Equal(before, yard.HealthOf(yard.Ann), 5.0); // shots may have been on their way
        yard.Frame.Place(yard.Ann, new FixedVector3(20, 0, 0), FixedQuaternion.Identity);
        yard.Wait(3);
        Assert.InRange(yard.HealthOf(yard.Bob), -100, 99);
    }

    [Theory]
    [InlineData("thrown_turret", false)]
    [InlineData("attack_drone", false)]
    [InlineData("dog", false)]
    [InlineData("map_turret", true)]
    public void In_a_cease_fire_nothing_that_serves_a_team_harms_a_player_though_he_shoots_at_it(string what, bool harms)
    {
        using var yard = new Yard(distance: 20);
        var gunner = yard.Place(what, 0, -4);
        var team = yard.Frame.Ref<PlayerLink>(yard.Bob).TeamId;
        // The thrown turret, the drone and the dog are given to bob's team. The map turret gets no
        // team, and so the cease-fire doesn't bind it.
        if (what == "thrown_turret") yard.Frame.Ref<AutomaticTurret>(gunner).TeamId = team;
        if (yard.Frame.Has<Drone>(gunner))
        {
            yard.Frame.Ref<Drone>(gunner).Owner = yard.Bob;
            yard.Frame.Ref<Drone>(gunner).TeamId = team;
        }

        if (yard.Frame.Has<Dog>(gunner))
        {
            yard.Frame.Ref<Dog>(gunner).Owner = yard.Bob;
            yard.Frame.Ref<Dog>(gunner).TeamId = team;
        }

        yard.Frame.Global.Friendly = true;

        // Ann's hit gives the gunner a reason to turn on her, so holding its fire can't just mean
        // that it didn't notice her.
        yard.Wait(2).Hit(yard.Ann, gunner, 1);
        // The target is checked apart from the damage: a gunner that aimed at ann and merely
        // missed her would pass the check of her health.
        Assert.Equal(harms, yard.Frame.Ref<TargetProvider>(gunner).TargetEntity == yard.Ann);
        yard.Wait(5);
        Assert.Equal(harms, yard.HealthOf(yard.Ann) < 100);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_barrel_that_somebody_shoots_spares_players_in_a_cease_fire(bool isPeace)
    {
        using var yard = new Yard(distance: 10);
        var barrel = yard.Place("barrel", 1, 10);
        yard.Frame.Global.Friendly = isPeace;
        yard.Hit(yard.Ann, barrel, 1000);
        yard.TicksUntil<EventBarrelExploded>(5);
        // The blast may reach bob a little after the event, so his health is read a second later.
        yard.Wait(1);
        Assert.Equal(isPeace, yard.HealthOf(yard.Bob) == 100);
    }

    [Theory]
    [InlineData("lightning_ring")]
    [InlineData("exo")]
    [InlineData("charge_gun")]
    [InlineData("barrel")]
    public void In_a_cease_fire_nobody_is_stunned_or_thrown(string by)
    {
        // The call without a cease-fire is the control: the same steps have to stun or throw bob
        // there, or the second result would mean nothing.
        Assert.True(Shakes(isPeace: false));
        Assert.False(Shakes(isPeace: true));

        bool Shakes(bool isPeace)
        {
            using var yard = new Yard(distance: 2);
            if (by == "lightning_ring") yard.Wear<QuickActionItemSlot1>(yard.Ann, by);
            else if (by == "exo") yard.Wear<ArmorSlot>(yard.Ann, by);
            else if (by == "charge_gun") yard.Wear<WeaponSlot>(yard.Ann, by);
            var barrel = by == "barrel" ? yard.Place(by, 1, 3) : default;
            yard.Frame.Global.Friendly = isPeace;
            yard.Hold(new Input { AimDirection = FixedVector2.Up }).Wait(9);
            // The trigger is held for the charge gun alone, while the quick action and the blow
            // against ann happen in all four cases. The button serves the ring in slot 1, and the
            // blow serves the exo, which she merely wears.
            yard.Hold(new Input { AimDirection = FixedVector2.Up, FireButton = new(by == "charge_gun"), QuickActionButton1 = new(true) });
            yard.Hit(yard.Bob, yard.Ann, 5);
            if (by == "barrel") yard.Hit(yard.Ann, barrel, 1000);
            // A stun may be over before the three seconds have passed, so the state is looked at
            // after each of the 180 ticks, not just at the end.
            for (var tick = 0; tick < 180; tick++)
            {
                yard.Wait(Fixed.Ratio(1, 60));
                if (yard.Frame.Ref<Stun>(yard.Bob).IsActive || yard.Frame.Ref<KnockDown>(yard.Bob).IsActive) return true;
            }

            return false;
        }
    }

    [Fact]
    public void A_turret_goes_to_who_began_first_and_the_other_may_take_it_from_him_afterwards()
    {
        using var yard = new Yard(distance: 8);
        var turret = yard.Place("map_turret", 20, 0);
        // Both stand 2 m from the turret on opposite sides, so either could take it over. Ann's
        // command comes a second before bob's.
        yard.Move(yard.Ann, 20, -2).Move(yard.Bob, 20, 2).Send(new InteractCommand { Interactable = turret }).Wait(1);
        yard.Send(1, new InteractCommand { Interactable = turret });
        Assert.Equal("Already in use by another player", Assert.Single(yard.Raised<EventCantInteract>()).Reason);
        // Three seconds are enough for ann's takeover. Bob's refused attempt mustn't have held it
        // up or ended it.
        yard.Wait(2);
        Assert.Equal(TeamOf(yard.Ann), yard.Frame.Ref<AutomaticTurret>(turret).TeamId);

        // A turret that already has a team isn't locked: once ann is done, the same command from
        // bob is accepted.
        yard.Send(1, new InteractCommand { Interactable = turret }).Wait(3);
        Assert.Equal(TeamOf(yard.Bob), yard.Frame.Ref<AutomaticTurret>(turret).TeamId);

        int TeamOf(EntityHandle character) => yard.Frame.Ref<PlayerLink>(character).TeamId;
    }

    /// <summary>Towards the top and the foot of the screen, a player sees only 7 m far. The turret stands 8 m from ann in this direction.</summary>
    [Fact]
    public void A_turret_shoots_at_nobody_who_cant_see_it()
    {
        using var yard = new Yard();
        yard.Place("map_turret", 0, -8);
        // In the same four seconds, the turret of the takeover test hurts ann from closer by, so
        // her full health here means that it held its fire.
        yard.Wait(4);
        Assert.Equal(100, yard.HealthOf(yard.Ann));
    }

    [Theory]
    [InlineData("leaves the raid")]
    [InlineData("breaks off")]
    [InlineData("runs away")]
    [InlineData("dies")]
    public void A_turret_goes_on_as_before_when_whoever_takes_it_over(string breaksOff)
    {
        using var yard = new Yard(distance: 8);
        var turret = yard.Place("map_turret", 20, 0);
        // The turret gets two seconds to deploy first, since going on as before means that it is
        // deployed again in the end.
        yard.Wait(2);
        yard.Move(yard.Ann, 20, -2).Send(new InteractCommand { Interactable = turret }).Wait(1);
        // A takeover folds the turret up while it lasts. This check makes sure that it has begun
        // before ann breaks it off.
        Assert.False(yard.Frame.Ref<AutomaticTurret>(turret).IsDeployed);

        switch (breaksOff)
        {
            case "breaks off": yard.Send(new StopInteractingCommand { Interactable = turret }); break;
            case "runs away": yard.Move(yard.Ann, 20, -9); break;
            case "dies": yard.Hit(EntityHandle.None, yard.Ann, 1000); break;
            default: yard.Leave(0); break;
        }

        // Four seconds would have been enough to finish the takeover and deploy for ann's team. A
        // team of -1, which is none, shows that it was really given up.
        yard.Wait(4);
        Assert.True(yard.Frame.Ref<AutomaticTurret>(turret).IsDeployed);
        Assert.Equal(-1, yard.Frame.Ref<AutomaticTurret>(turret).TeamId);
    }

    [Theory]
    [InlineData("goes on")]
    [InlineData("runs away")]
    [InlineData("begins too late")]
    public void A_turret_that_is_shot_to_pieces_stays_a_wreck_though_somebody(string takesItOver)
    {
        using var yard = new Yard(distance: 8);
        var turret = yard.Place("map_turret", 20, 0);
        var use = new InteractCommand { Interactable = turret };
        yard.Wait(2).Move(yard.Ann, 20, -2);
        if (takesItOver != "begins too late") yard.Send(use).Wait(1);

        // The turret is wrecked in the middle of ann's takeover or, in the last case, before she
        // begins. A whole turret deploys again when a takeover ends or is broken off, and neither
        // may bring a wreck back.
        yard.Hit(yard.Bob, turret, 1000);
        if (takesItOver == "begins too late") yard.Send(use);
        if (takesItOver == "runs away") yard.Move(yard.Ann, 20, -9);
        // TicksUntil gives -1 if the event doesn't come within the given seconds.
        Assert.Equal(-1, yard.TicksUntil<EventAutomaticTurretStartedDeploying>(seconds: 4));
    }

    [Theory]
    [InlineData(40, 0, 0)]
    [InlineData(50, 20, 0)]
    [InlineData(100, 40, 0)]
    [InlineData(150, 40, 1)]
    public void A_cash_machine_loses_its_money_as_it_is_beaten(int damage, int coins, int rings)
    {
        using var yard = new Yard();
        var machine = yard.Place("cash_machine", 30, 0);
        // The damage comes in blows of 10, so the cases have to use multiples of 10. At 40 nothing
        // has fallen; 50 brings 20 coins, 100 brings 20 more, and 150 brings a ring but no further
        // coins.
        for (var dealt = 0; dealt < damage; dealt += 10) yard.Hit(yard.Ann, machine, 10);
        Assert.Equal((coins, rings), (yard.Fallen("coin"), yard.Fallen("ring")));
    }

    [Theory]
    [InlineData("rifle")]
    [InlineData("shotgun")]
    [InlineData("laser")]
    public void Guns_break_pots(string gun)
    {
        using var yard = new Yard();
        yard.Wear<WeaponSlot>(yard.Ann, gun);
        yard.Move(yard.Ann, 30, 0);
        var pot = yard.Place("pot", 30, 3);
        // Up in the two dimensions of the aim is +Z on the map, where the pot stands 3 m in front
        // of ann.
        yard.Hold(new Input { AimDirection = FixedVector2.Up, FireButton = new(true) }).Wait(1);
        Assert.True(yard.Frame.IsDead(pot));
    }

    [Fact]
    public void A_pot_breaks_into_gold()
    {
        using var yard = new Yard();
        // The upper end of the range is left out, so at most 19 coins fall. The chance of 100
        // makes the heal certain; with less, the test would depend on luck.
        yard.Frame.Global.PotGoldRange = new FixedVector2(10, 20);
        yard.Frame.Global.PotsHealDropChances = 100;
        var pot = yard.Place("pot", 30, 0);
        yard.Hit(yard.Ann, pot, 1);
        Assert.InRange(yard.Fallen("coin"), 10, 19);
        Assert.Equal(1, yard.Fallen("heal"));
    }

    /// <summary>A player on a slow connection presses twice. One whose connection broke beside the open box comes back without it on his screen.</summary>
    [Fact]
    public void Whoever_looks_into_a_box_can_open_it_again()
    {
        using var yard = new Yard();
        var crate = yard.Place("box_crate", 40, 0);
        yard.Move(yard.Ann, 40, -2).Send(new InteractCommand { Interactable = crate });
        // Nothing closes the box between the two presses. It is in use, but by ann herself, so the
        // second press has to open it for her again instead of being refused.
        yard.Send(new InteractCommand { Interactable = crate });
        Assert.Empty(yard.Raised<EventCantInteract>());
        Assert.Equal(yard.Ann, Assert.Single(yard.Raised<EventInventoryOpened>()).Owner);

        // Missions count each interaction, and this was only an impatient press.
        Assert.Empty(yard.Raised<EventInteraction>());
    }

    [Fact]
    public void A_box_for_one_throws_its_things_out_and_others_are_opened_one_by_one()
    {
        using var yard = new Yard();
        var (solo, crate, safe) = (yard.Place("box_solo", 30, 0), yard.Place("box_crate", 40, 0), yard.Place("box_safe", 42, 2));
        foreach (var item in new[] { "ring", "rifle", "ring" }) yard.Put(solo, item);
        yard.Move(yard.Ann, 30, Fixed.Ratio(-5, 2)).Send(new InteractCommand { Interactable = solo }).Wait(1);
        Assert.Empty(yard.In(solo));
        // The things come out in the order in which they lay in the box, so the whole list can be
        // compared.
        Assert.Equal(["ring", "rifle", "ring"], yard.OnTheGround());

        yard.Move(yard.Ann, 40, -2).Move(yard.Bob, 40, 2).Send(new InteractCommand { Interactable = crate });
        Assert.Equal(yard.Ann, Assert.Single(yard.Raised<EventInventoryOpened>()).Owner);
        yard.Send(1, new InteractCommand { Interactable = crate });
        Assert.Equal("Already in use by another player", Assert.Single(yard.Raised<EventCantInteract>()).Reason);
        yard.Move(yard.Ann, 40, -5); // too far away: the crate is free again
        yard.Send(1, new InteractCommand { Interactable = crate });
        Assert.Single(yard.Raised<EventInventoryOpened>());

        // Bob already stands 2 m from the safe and needn't move. It takes 8 s to unlock, which is
        // 8 * 60 = 480 ticks, and this doesn't show him its contents yet: he has to interact once
        // more to look inside.
        yard.Send(1, new InteractCommand { Interactable = safe });
        Assert.Empty(yard.Raised<EventInventoryOpened>());
        Assert.Equal(8 * 60, yard.TicksUntil<EventContainerOpened>(10), 2.0);
        yard.Send(1, new InteractCommand { Interactable = safe });
        Assert.Single(yard.Raised<EventInventoryOpened>());
    }

    /// <summary>A player's connection breaks while he has a box open. Other players can use it at once: they needn't wait for the whole minute in which he may
    /// come back.</summary>
    [Fact]
    public void A_box_is_free_while_whoever_looks_into_it_has_no_line()
    {
        using var yard = new Yard();
        var box = yard.OpenBox();
        Assert.Equal((yard.Bob, ""), Open(1));
        // Unlike Leave, this keeps ann's place in the raid, and only her hold on the box has to
        // end.
        yard.LoseConnection(0);
        Assert.Equal((yard.Bob, "opened"), Open(1));

        // The player comes back, and finds another player at the box.
        yard.Hold(default(Input)).Wait(1);
        Assert.Equal((yard.Ann, ""), Open(0));

        (EntityHandle, string) Open(int slot)
        {
            // The result names whoever opened the box, with "opened", or whoever was refused, with
            // an empty text. Single also fails the test if neither event came, or more than one.
            yard.Send(slot, new InteractCommand { Interactable = box });
            return yard.Raised<EventInventoryOpened>().Any() ? (yard.Raised<EventInventoryOpened>().Single().Owner, "opened")
                : (yard.Raised<EventCantInteract>().Single().Actor, "");
        }
    }

    [Theory]
    [InlineData("falls")]
    [InlineData("leaves the raid")]
    public void A_supply_pod_that_was_kicked_bursts_though_whoever_did_it(string then)
    {
        using var yard = new Yard(distance: 8);
        var pod = yard.Place("box_drop", 30, 0);
        yard.Put(pod, "ring");
        yard.Move(yard.Ann, 30, Fixed.Ratio(-5, 2)).Send(new InteractCommand { Interactable = pod });
        // Ann is gone right after her kick, so the pod has to burst without her character.
        if (then == "falls") yard.Hit(yard.Bob, yard.Ann, 1000);
        else yard.Leave(0);
        yard.Wait(1);
        Assert.Empty(yard.In(pod));
        Assert.Contains("ring", yard.OnTheGround());
    }

    [Fact]
    public void All_who_begin_and_stop_in_one_tick_are_heard()
    {
        // A manual interaction goes on until a command stops it, so both boxes are still in use
        // when the two stops come in one tick.
        using var raid = new Arena(assets: [new ItemContainerInteractableConfig { Name = "use", IsManual = true }]);
        raid.Join("ann").Join("bob").Step();
        EntityHandle[] boxes = [raid.Frame.Create(AssetGuid.Of("box")), raid.Frame.Create(AssetGuid.Of("box"))];
        foreach (var box in boxes) raid.Frame.Set(box, new Interactable { Config = AssetGuid.Of("use") });

        // Both commands wait for the same step. If only one were handled per tick, one of the two
        // owners would be missing from the list.
        raid.Send(0, new InteractCommand { Interactable = boxes[0] }).Send(1, new InteractCommand { Interactable = boxes[1] }).Step();
        Assert.Equal([raid.Character("ann"), raid.Character("bob")], raid.Raised<EventInventoryOpened>().Select(opened => opened.Owner));

        for (var slot = 0; slot < 2; slot++) raid.Send(slot, new StopInteractingCommand { Interactable = boxes[slot] });
        Assert.Equal([raid.Character("ann"), raid.Character("bob")], raid.Step().Raised<EventInteractionEnded>().Select(end => end.Actor));
    }

    /// <summary>
    /// The first number is the limit of uses, where -1 means no limit. The second is the delay in
    /// seconds between stepping onto the plate and its effect.
    /// </summary>
    [Theory]
    [InlineData(-1, 0, "Interaction InteractableTriggerEnter InteractableTriggerExit", 2)]
    [InlineData(1, 0, "Interaction InteractableTriggerEnter InteractableTriggerExit", 1)]
    [InlineData(1, 1, "InteractionAnticipationStarted InteractableTriggerEnter InteractableTriggerExit Interaction", 1)] // it works after he has left
    public void Some_things_work_by_being_walked_into(int most, int seconds, string firstVisit, int uses)
    {
        using var raid = new Arena(assets:
        [
            new ItemContainerInteractableConfig { Name = "tread", MaxInteractionsCount = most, InteractionAnticipationDuration = seconds },
            Arena.Prototype("plate", new Transform3DPrototype(), new InteractablePrototype { Config = AssetGuid.Of("tread") },
                new PhysicsCollider3DPrototype { IsTrigger = true, Layer = Layers.Triggers, Shape = new() { Radius = 1 } }),
        ]);
        var ann = raid.Join("ann").Play().Character("ann");
        var plate = raid.Frame.SpawnAt(AssetGuid.Of("plate"), default, 0);

        Assert.Equal(firstVisit, string.Join(' ', Visit()));
        // The call to Visit walks ann over the plate a second time, so the assertions have to stay
        // in this order. A plate that is used up doesn't even raise the enter event.
        Assert.Equal(uses > 1, Visit().Contains("InteractableTriggerEnter"));
        Assert.Equal(uses, raid.Frame.Ref<Interactable>(plate).InteractionsCount);

        // Ann stands on the plate for 10 ticks and 5 m off for the other 80, which leaves room for
        // an effect that comes after 60. Names lose their leading "Event", so EventInteraction
        // becomes "Interaction", and other kinds of events are filtered out. The query steps the
        // raid while it runs, so it is put into an array at once; running it twice would repeat
        // the visit.
        string[] Visit() =>
        [
            .. Enumerable.Range(0, 90).SelectMany(tick => raid.Place(ann, tick < 10 ? 0 : 5, 0).Step().Raised<EventBase>())
                .Select(raised => raised.GetType().Name["Event".Length..]).Where(name => name.StartsWith("Interact")),
        ];
    }

    [Theory]
    [InlineData(5, 5, 45)]
    [InlineData(0, -5, 0)] // behind the turret
    public void A_turret_turns_on_whoever_hits_it_within_its_field_of_view(int x, int z, int heading)
    {
        using var yard = new Yard();
        var turret = yard.Place("map_turret", 40, 0);
        // The turret neither sweeps about nor looks for targets by itself, so only the hit can
        // turn it.
        yard.Frame.Ref<AutomaticTurret>(turret).RotationAmplitude = 0;
        yard.Frame.Ref<TargetProvider>(turret).IsActive = false;
        yard.Wait(2).Frame.Place(yard.Ann, new FixedVector3(40 + x, 0, z), FixedQuaternion.Identity);
        yard.Hit(yard.Ann, turret, 1);

        // The turret answers with a delay: after 0.1 s it is still quiet in both cases, and 0.3 s
        // after the hit it shoots if ann is in view.
        Assert.False(yard.Wait(Fixed.Ratio(1, 10)).Frame.Ref<AutomaticTurret>(turret).IsTryingToUseWeapon);
        var gun = yard.Wait(Fixed.Ratio(2, 10)).Frame.Ref<AutomaticTurret>(turret);
        // From the turret, ann at (5, 5) is 45 degrees to the right of straight ahead. A heading
        // of 0 belongs to the case behind it, where it neither turns nor shoots, so the next check
        // uses the number as a flag.
        Assert.Equal(heading, FixedVector3.SignedAngle(FixedVector3.Forward, gun.CurrentAimDirection, FixedVector3.Up).RoundToInt());
        Assert.Equal(heading != 0, (bool)gun.IsTryingToUseWeapon);
    }
}
