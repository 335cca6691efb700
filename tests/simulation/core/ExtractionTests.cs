/*
 * Follows an extraction zone from Waiting through Ready to Closed and checks who may call the
 * helicopter, who may board and when it leaves. One command, TriggerExtractionCommand, does both
 * jobs: it calls while the zone waits and boards once it is ready. Tests use Enter to put
 * characters into the zone that Zone finds, then either let the countdown run or set the zone to
 * Ready themselves. Each test owns its arena, and events have to be read right after the step that
 * raised them.
 */
namespace Draskel.Simulation.Tests;

public sealed class ExtractionTests
{
    [Fact]
    public void A_team_calls_waits_boards_and_is_gone()
    {
        using var raid = new Arena(config => config.PlayerCount = 2);
        // Bob names ann as his teammate, which puts both into one team; the zone below then waits
        // for the two of them.
        raid.Join("ann").Step().Join("bob", player => player.Teammates.Add("ann")).Play(slots: 2);
        var zone = Zone(raid);
        Enter(raid, "ann", "bob");

        raid.Send(0, new TriggerExtractionCommand { ExtractionEntity = zone }).Step();
        Assert.Single(raid.Raised<EventExtractionTriggered>());
        // Together with the step above, 61 ticks have passed since the call, enough for the zone
        // to become Ready. From here on the same command means boarding.
        raid.Step(60);
        Assert.Equal(ExtractionState.Ready, raid.Frame.Ref<Extraction>(zone).State);

        raid.Send(0, new TriggerExtractionCommand { ExtractionEntity = zone }).Step();
        Assert.Equal(raid.Character("ann"), Assert.Single(raid.Raised<EventPlayerCommittedExtraction>()).PlayerEntity);
        raid.Send(0, new TriggerExtractionCommand { ExtractionEntity = zone }).Step();
        Assert.Empty(raid.Raised<EventPlayerCommittedExtraction>()); // nobody boards twice

        // Bob is the last of the team, so his boarding closes the zone at once and TimedOut stays
        // false.
        raid.Send(1, new TriggerExtractionCommand { ExtractionEntity = zone }).Step();
        Assert.False(Assert.Single(raid.Raised<EventExtractionClosed>()).TimedOut);
        Assert.Equal(2, raid.Frame.Heap.List(raid.Frame.Ref<Extraction>(zone).ExtractedPlayers).Count);
    }

    [Fact]
    public void The_helicopter_leaves_without_those_who_are_late()
    {
        using var raid = new Arena();
        raid.Join("ann").Play();
        Enter(raid, "ann");
        // The call is followed by 60 ticks of waiting and 120 of boarding. After 60 + 119 = 179
        // ticks the zone is still Ready, and the next one closes it with TimedOut set.
        raid.Send(0, new TriggerExtractionCommand { ExtractionEntity = Zone(raid) }).Step(60 + 119);
        Assert.Equal(ExtractionState.Ready, raid.Frame.Ref<Extraction>(Zone(raid)).State);
        raid.Step();
        Assert.True(Assert.Single(raid.Raised<EventExtractionClosed>()).TimedOut);

        // Ann was left behind and dies after the zone has closed. Her death leaves the team with
        // nobody alive, which must not close the zone a second time.
        raid.Step().Strike(raid.Character("ann"));
        Assert.Equal((true, 0), (raid.Frame.IsDead(raid.Character("ann")), raid.Raised<EventExtractionClosed>().Count()));
    }

    [Fact]
    public void A_zone_hears_of_its_own_team_alone()
    {
        // A team size of one makes ann and bob rivals, and the zone that Zone returns listens to
        // ann.
        using var raid = Arena.WithDesignersData(config => (config.PlayerCount, config.TeamSize) = (2, 1));
        raid.Join("ann").Join("bob").Play(slots: 2);
        var (ann, bob, zone) = (raid.Character("ann"), raid.Character("bob"), Zone(raid));

        // Both stand in the zone after this step, but just ann is announced and counted. Bob's
        // command leaves the state at Waiting, so he hasn't called the helicopter for her.
        raid.Send(1, new TriggerExtractionCommand { ExtractionEntity = zone }).Place(ann, -20, 9).Place(bob, -20, 11).Step();
        Assert.Equal(ann, Assert.Single(raid.Raised<EventPlayerEnteredExtractionZone>()).PlayerEntity);
        Assert.Equal((ExtractionState.Waiting, 1), (raid.Frame.Ref<Extraction>(zone).State, Inside()));

        raid.Place(ann, 0, 0).Place(bob, 5, 0).Step();
        Assert.Equal(ann, Assert.Single(raid.Raised<EventPlayerExitedExtractionZone>()).PlayerEntity);
        Assert.Equal(0, Inside());

        // The zone keeps an entry for each member inside, and the entry goes when he leaves, so
        // the count tells who is registered and not who stands there.
        int Inside() => raid.Frame.Heap.Dictionary(raid.Frame.Ref<Extraction>(zone).PlayerTimeSpentInExtractionZonePairs).Count;
    }

    [Theory]
    [InlineData("bleeds", false, ExtractionState.Closed)]
    [InlineData("bleeds", true, ExtractionState.Waiting)]    // ann bleeds to death while bob's heart is being started
    [InlineData("is dead", true, ExtractionState.Waiting)]   // nobody else is left when bob falls
    public void A_zone_closes_when_its_team_is_dead_for_good(string ann, bool hasDefibrillator, ExtractionState state)
    {
        using var raid = Arena.WithDesignersData(config => config.PlayerCount = 2);
        raid.Join("ann").Join("bob", player => player.Passive1 = hasDefibrillator ? Arena.Item("defibrillator") : default).Play(slots: 2);
        raid.Strike(raid.Character("ann"));
        // The second Strike kills ann, who already lies on the ground.
        if (ann == "is dead") raid.Strike(raid.Character("ann"));
        Assert.Equal(ann == "is dead", raid.Frame.IsDead(raid.Character("ann")));
        // Four seconds are long enough for ann to bleed to death and for bob's fate to be settled:
        // he is dead without a defibrillator and alive with one.
        raid.Strike(raid.Character("bob")).Step(4 * 60);

        Assert.Equal((true, !hasDefibrillator), (raid.Frame.IsDead(raid.Character("ann")), raid.Frame.IsDead(raid.Character("bob"))));
        // Somebody who is down can still come back, so being down isn't enough to close the zone.
        // It closes in the first case, where both have died, and still waits in the others, where
        // bob is up again.
        Assert.Equal(state, raid.Frame.Ref<Extraction>(Zone(raid)).State);
    }

    /// <summary>Ann leaves while two of her walls still stand. They belong to her team as she does, but they are no members of it.</summary>
    [Fact]
    public void Walls_that_outlast_their_team_are_none_of_its_members()
    {
        using var raid = Arena.WithDesignersData();
        raid.Join("ann").Play();
        var (frame, ann, zone) = (raid.Frame, raid.Character("ann"), Zone(raid));
        var team = raid.TeamOf(ann);
        EntityHandle[] walls = [Wall(), Wall()];
        Enter(raid, "ann");
        // Skips the call and the countdown, which other tests cover.
        frame.Ref<Extraction>(zone).SetState(frame, zone, ExtractionState.Ready);
        // Ann is her whole team, so her boarding closes the zone. The wall that falls afterwards
        // must not raise that event again.
        raid.Send(0, new TriggerExtractionCommand { ExtractionEntity = zone }).Step();
        Assert.Single(raid.Raised<EventExtractionClosed>());

        raid.Step().Strike(walls[0]);
        Assert.Equal((true, 0), (frame.IsDead(walls[0]), raid.Raised<EventExtractionClosed>().Count()));

        frame.Destroy(ann);
        foreach (var wall in walls) frame.Destroy(wall);
        // The handle is stale by now, yet the question must still be answered with yes: a team has
        // to remember its members beyond the life of their entities.
        Assert.True(frame.IsOfTeam(ann, team));

        EntityHandle Wall()
        {
            var wall = frame.SpawnAt(AssetGuid.Of("thrown_wall"), new(5, 0, 0), 0);
            // The claim makes ann the wall's owner, and through her the wall gets its team.
            frame.Signals.OnClaimed(wall, ann);
            return wall;
        }
    }

    [Fact]
    public void The_dead_dont_board()
    {
        using var raid = new Arena(config => config.PlayerCount = 2);
        raid.Join("ann").Join("bob").Play(slots: 2);
        Enter(raid, "ann", "bob");
        var command = new TriggerExtractionCommand { ExtractionEntity = Zone(raid) };
        // Step(61) brings the called zone to Ready. Then ann is struck and both send the command
        // in the same tick, so the single event for bob shows that hers was refused.
        raid.Send(0, command).Step(61).Strike(raid.Character("ann")).Send(0, command).Send(1, command).Step();
        Assert.Equal(raid.Character("bob"), Assert.Single(raid.Raised<EventPlayerCommittedExtraction>()).PlayerEntity);
    }

    /// <summary>Ann is aboard the helicopter, which still waits for bob. Neither wounds from before nor new hits may harm her.</summary>
    [Theory]
    [InlineData("burns")]
    [InlineData("is poisoned")]
    [InlineData("is shot at")]
    public void Who_is_aboard_is_safe(string what)
    {
        using var raid = Arena.WithDesignersData(config => config.PlayerCount = 2);
        raid.Join("ann", player => player.Backpack.Add(Arena.Item("vest"))).Join("bob").Play(slots: 2).Step(180);
        var (frame, ann, zone) = (raid.Frame, raid.Character("ann"), Zone(raid));
        Enter(raid, "ann");
        frame.Ref<Extraction>(zone).SetState(frame, zone, ExtractionState.Ready);
        // Three points of health wouldn't last a second against damage of 5 per second, so even a
        // short leak of damage would show.
        frame.Ref<Health>(ann).CurrentValue = 3;

        var element = what switch { "burns" => Element.Fire, "is poisoned" => Element.Poison, _ => Element.Neutral };
        // The wound is dealt before she boards and would run for three seconds, so boarding has to
        // stop damage that is already under way.
        frame.Signals.OnDamageOverTime(new DamageOverTimeInfo
        {
            Target = ann, Element = element, ValuePerSecond = 5, Duration = 3, StartFrame = frame.Clock,
        });
        raid.Send(0, new TriggerExtractionCommand { ExtractionEntity = zone }).Step();
        // One hit names bob as the attacker and the other names nobody, so both ways of being
        // struck are covered.
        if (what == "is shot at") raid.Strike(ann, raid.Character("bob")).Strike(ann);
        // After 31 seconds the wound has long run out, and health must still be exactly 3. The
        // vest must be there too: nothing may have made her drop it.
        raid.Step(31 * 60);
        Assert.Equal((true, false, 3), (frame.IsAboard(ann), frame.IsDead(ann), frame.Ref<Health>(ann).CurrentValue));
        Assert.Single(raid.ItemsOf(ann));
    }

    /// <summary>Neither the buttons that a player held as he boarded nor those that he presses afterwards do anything.</summary>
    [Theory]
    [InlineData("fires")]
    [InlineData("throws")]
    [InlineData("leaps")]
    public void Nobody_fights_from_aboard(string what)
    {
        using var raid = Arena.WithDesignersData(config => (config.PlayerCount, config.TeamSize) = (2, 1));
        raid.Join("ann", player =>
        {
            player.Weapon = Arena.Item("smg");
            player.QuickAction1 = Arena.Item("smoke");
            player.Passive1 = Arena.Item("fire_dash");
            player.StatsUpgrade = new UpgradeStats { DashAvailable = true, QuickItemSlotUnlock = 1, GearSlotUnlock = 1 };
        }).Join("bob").Play(slots: 2).Step(180);
        var (frame, ann, zone) = (raid.Frame, raid.Character("ann"), Zone(raid));
        Enter(raid, "ann");
        frame.Ref<Extraction>(zone).SetState(frame, zone, ExtractionState.Ready);

        var input = new Input { AimDirection = FixedVector2.Up, FireButton = new(what == "fires") };
        raid.Hold(0, input).Step(30);
        // This is the counter-check from before boarding: the trigger does use up ammunition when
        // it is held. Silence later on is therefore due to being aboard and not to a weapon that
        // doesn't work.
        Assert.Equal(what == "fires", frame.Ref<WeaponSlot>(ann).WeaponInventoryItem.Data.Weapon.CurrentAmmo < 32);
        raid.Send(0, new TriggerExtractionCommand { ExtractionEntity = zone }).Step();
        Assert.True(frame.IsAboard(ann));

        // The same input is changed and held again, so FireButton stays down from before boarding
        // in the first case, while the throw and the leap are pressed for the first time aboard.
        input.QuickActionButton1 = new(what == "throws");
        input.DashButton = new(what == "leaps");
        raid.Hold(0, input);
        // Looks at the events of each tick, since Raised wouldn't show a shot from an earlier one.
        for (var tick = 0; tick < 120; tick++)
        {
            raid.Step();
            Assert.Empty(raid.Raised<EventWeaponAction>());
            Assert.Empty(raid.Raised<EventProjectileSpawned>());
            Assert.Empty(raid.Raised<EventPassiveItemSubEntitySpawned>());
        }

        // The smoke is still in its slot, so the refused throw hasn't used it up either.
        Assert.False(frame.Ref<QuickActionItemSlot1>(ann).QuickActionInventoryItem.IsNull());
    }

    [Fact]
    public void Only_who_stands_in_the_zone_calls_and_boards()
    {
        using var raid = Arena.WithDesignersData(config => config.PlayerCount = 2);
        raid.Join("ann").Join("bob").Play(slots: 2);
        var (zone, command) = (Zone(raid), new TriggerExtractionCommand { ExtractionEntity = Zone(raid) });
        // Nobody has entered the zone yet, so ann's call must leave it Waiting.
        Assert.Equal(ExtractionState.Waiting, raid.Send(0, command).Step().Frame.Ref<Extraction>(zone).State);

        Enter(raid, "ann", "bob");
        raid.Frame.Ref<Extraction>(zone).SetState(raid.Frame, zone, ExtractionState.Ready);
        // Ann has a teammate, so one Strike leaves her on the ground and not dead. She lies inside
        // a zone that is ready and still can't board, while bob, who sends the same command, can.
        raid.Strike(raid.Character("ann")).Send(0, command).Send(1, command).Step();
        Assert.Equal(raid.Character("bob"), Assert.Single(raid.Raised<EventPlayerCommittedExtraction>()).PlayerEntity);
    }

    /// <summary>A player can't be hurt during an execution. If he could board then, he would be safe until he is gone.</summary>
    [Fact]
    public void Whoever_finishes_somebody_off_boards_when_he_is_done()
    {
        using var raid = Arena.WithDesignersData();
        raid.Join("ann").Play();
        Enter(raid, "ann");
        raid.Frame.Ref<Extraction>(Zone(raid)).SetState(raid.Frame, Zone(raid), ExtractionState.Ready);
        // The busy round has to come first: once ann is aboard she stays there, and a refusal
        // could no longer be seen.
        foreach (var isBusy in new[] { true, false })
        {
            raid.Frame.Ref<PlayerCharacter>(raid.Character("ann")).IsExecuting = isBusy;
            raid.Send(0, new TriggerExtractionCommand { ExtractionEntity = Zone(raid) }).Step();
            Assert.Equal(!isBusy, raid.Frame.IsAboard(raid.Character("ann")));
        }
    }

    private static void Enter(Arena raid, params string[] names)
    {
        // These coordinates lie inside the zone of the test map. The step lets the zone register
        // the newcomers before a test sends its command.
        foreach (var name in names) raid.Place(raid.Character(name), -20, 10);
        raid.Step();
    }

    /// <summary>
    /// Takes the first zone of the raid, so the tests rely on its being ann's and on its covering
    /// the place that Enter uses.
    /// </summary>
    private static EntityHandle Zone(Arena raid) => raid.All<Extraction>()[0];
}
