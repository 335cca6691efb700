/*
 * Checks boxes, supply drops, safes and some devices, from the offer the player gets when he
 * stands near to what opening does to their looks, his bag, his experience and his missions. Put
 * or Stage.Put places an entity, Stage.Walk moves the player, Stage.Use opens and Stage.Take
 * empties. Time has to pass after each step, because the simulation must carry it out before the
 * views can follow. Where a state would take long to reach by playing, the tests write it straight
 * into the simulation's data through Q.FV.
 */
using System.Numerics;

namespace Draskel.Client.Tests;

public sealed class ContainerViewTests : StagedTest
{
    private static InventoryScreen Bag => UIManager.Instance!.GetScreen<InventoryScreen>()!;

    [Fact]
    public void A_crate_is_offered_from_near_pays_once_and_shows_whether_it_is_new_opened_or_empty()
    {
        var (crate, opened) = (Put("box_crate", 0, 4, "ring"), Count(ItemContainerView.OnOpenContainerLocal));
        var view = NodeOf(crate).Get<ItemContainerView>()!;
        Assert.Equal(("", view.NewColor), (Offer, view.Outline.Color));
        // This leaves 1.2 units to the crate, near enough for the offer. From the first place
        // there was none.
        Stage.Walk(0, 2.8f);
        Frame(3);
        Assert.Equal("Open Crate", Offer);

        Stage.Use(crate);
        Seconds(.5f);
        var xp = Xp("OpenContainer");
        Assert.Equal((view.OpenedColor, true), (view.Outline.Color, xp > 0));
        Bag.Hide();
        Seconds(.5f);
        Stage.Use(crate);
        Seconds(.5f);
        // The event came for both openings, but the experience is what it was after the first.
        Assert.Equal((2, xp, true), (opened.Count, Xp("OpenContainer"), Bag.IsOpen));

        Stage.Take(crate);
        // An emptied crate closes the bag by itself, and 1.2 seconds are enough for that.
        Seconds(1.2f);
        Assert.Equal((view.EmptyColor, false, false), (view.Outline.Color, view.Loot.Active, Bag.IsOpen));

        // The player puts the ring back, perhaps for a mate.
        Stage.Use(crate);
        Seconds(.5f);
        // Takes the first item of the player's inventory, so the ring must be the only thing he
        // carries or at least come first.
        var ring = Q.FV.Heap.List(Q.FV.Ref<Inventory>(Q.Me).InventoryItems)[0];
        MultiplayerManager.Send(new MoveInventoryItemCommand { SourceInventory = Q.Me, TargetInventory = crate, InstanceId = ring.InstanceId });
        Frame(3);
        Assert.Equal((view.OpenedColor, true), (view.Outline.Color, view.Loot.Active));
        Stage.Walk(0, 0);
        Frame(3);
        Assert.Equal("", Offer);
    }

    /// <summary>The boxes and devices were used before their views are created, as for a player who comes back to the raid.</summary>
    [Fact]
    public void What_was_opened_used_or_broken_before_it_is_seen_looks_so_and_pays_nothing()
    {
        var (crate, full, chest) = (Stage.Put("box_crate", 0, 3), Stage.Put("box_small", 4, 3, "ring"), Stage.Put("box_solo", -4, 3));
        var (pod, station, machine) = (Stage.Put("box_drop", 4, -3), Stage.Put("station", -4, -3), Stage.Put("cash_machine", -4, 0));
        // No frame has run since the boxes were placed, so the views find these values at their
        // first look and must take them on without an opening event.
        foreach (var box in new[] { crate, full, chest, pod }) Q.FV.Ref<Container>(box).AlreadyOpen = true;
        Q.FV.Ref<Container>(chest).Kind = ItemType.Weapon;
        Q.FV.Ref<Interactable>(station).InteractionsCount = 1;
        var (pot, barrel) = (Stage.Put("pot", 8, 0), Stage.Put("barrel", 8, 3));
        Q.FV.Ref<Health>(machine).IsDead = Q.FV.Ref<Health>(pot).IsDead = Q.FV.Ref<Health>(barrel).IsDead = true;
        Q.FV.Ref<ExplosiveBarrel>(barrel).HasStartedExploding = Q.FV.Ref<ExplosiveBarrel>(barrel).HasExploded = true;
        Frame(3);
        // A pot or barrel that is already broken must have nothing left to draw.
        Assert.Empty(NodeOf(pot).AllInChildren<Renderer>().Concat(NodeOf(barrel).AllInChildren<Renderer>()));

        var (empty, opened) = (NodeOf(crate).Get<ItemContainerView>()!, NodeOf(full).Get<ItemContainerView>()!);
        Assert.Equal((empty.EmptyColor, false), (empty.Outline.Color, empty.Loot.Active));
        Assert.Equal((opened.OpenedColor, true), (opened.Outline.Color, opened.Loot.Active));
        var emptied = NodeOf(chest).Get<ItemContainerSoloView>()!;
        Assert.Equal((false, "Weapon Container"), (emptied.Outline.Enabled, emptied.Name));
        var supplies = NodeOf(pod).Get<ItemContainerDropView>()!;
        // The pod stands on the ground without its parachute: the fall must not be played again.
        Assert.Equal((false, 0), (supplies.Parachute.Active, NodeOf(pod).Children[0].LocalPosition.Y));
        // Rails and lids must already lie where a thrown part would, with the lowest point on the
        // floor and between .9 and 4 units from the pod.
        Assert.All(supplies.RailBodies.Concat(supplies.LidBodies), part =>
        {
            Assert.Equal(0, part.Node.Get<Renderer>()!.Bounds.Min.Y, .05f);
            Assert.InRange(Vector3.Distance(part.Node.Position, NodeOf(pod).Position), .9f, 4);
        });
        Assert.False(NodeOf(station).Get<HealingStationView>()!.InteractionZone.IsPlaying);
        Assert.True(NodeOf(machine).Get<ATMView>()!.BrokenParticles.IsPlaying);

        Stage.Walk(4, 1.8f);
        Stage.Use(full);
        Seconds(.5f);
        // The simulation already had this box down as open, so using it again earns nothing.
        Assert.Equal(0, Xp("OpenContainer"));
    }

    [Fact]
    public void Coins_from_a_box_count_for_missions_once()
    {
        var found = 0;
        // Adds up the amounts of gold deeds and counts other deeds as 0.
        MissionManager.Instance!.Missions.OnDeed += deed => found += deed is GoldPickedUp gold ? gold.Amount : 0;
        var crate = Put("box_crate", 0, 3, "coin");
        // Changes the stack in place, so that the crate holds one item worth 150.
        Q.FV.Heap.List(Q.FV.Ref<Inventory>(crate).InventoryItems)[0].StackSize = 150;
        for (var i = 0; i < 2; i++)
        {
            Stage.Use(crate);
            Seconds(.5f);
            Stage.Take(crate);
            Seconds(1);
            // Holds in both rounds. In the second the same coins come out of the crate again, and
            // the sum must not grow to 300.
            Assert.Equal(150, found);

            // He puts them back.
            Stage.Use(crate);
            Seconds(.5f);
            var coins = Q.FV.Heap.List(Q.FV.Ref<Inventory>(Q.Me).InventoryItems)[0];
            MultiplayerManager.Send(new MoveInventoryItemCommand { SourceInventory = Q.Me, TargetInventory = crate, InstanceId = coins.InstanceId });
            Seconds(.5f);
        }

        // In the player's next raid, coins count again.
        GameManager.OnStateChange.Raise(GameManager.State.Game);
        Stage.Use(crate);
        Seconds(.5f);
        Stage.Take(crate);
        Seconds(1);
        // The change of state has made the crate's coins count again: 150 from before and 150 now.
        Assert.Equal(300, found);
    }

    [Fact]
    public void A_box_that_somebody_else_empties_leaves_the_own_bag_open()
    {
        var (mine, theirs) = (Put("box_crate", 0, 1.2f, "ring"), Put("box_crate", 0, 6));
        Stage.Use(mine);
        Seconds(.5f);
        // Names the other crate, not the one whose content is on show. The wait is the 1.2 seconds
        // after which an own emptied crate has closed the bag.
        SimulationEvents.Raise(new EventContainerEmpty { Container = theirs });
        Seconds(1.2f);
        Assert.True(Bag.IsOpen);
    }

    /// <summary>With a slow connection another player may have taken the box before it opens. Every press on its items would be refused.</summary>
    [Fact]
    public void A_box_that_somebody_else_has_in_hand_by_now_is_closed()
    {
        var (crate, somebody) = (Put("box_crate", 0, 1.2f, "ring"), Stage.Put("pot", 0, 3));
        Stage.Use(crate);
        Seconds(.5f);
        Assert.True(Bag.IsOpen);
        // The pot merely serves as some other entity. Once the crate's user is no longer the
        // player, the bag must close without any event.
        Q.FV.Ref<Interactable>(crate).User = somebody;
        Seconds(.5f);
        Assert.False(Bag.IsOpen);
    }

    [Fact]
    public void Who_leaves_one_of_two_boxes_is_offered_the_other()
    {
        Put("box_small", -1.2f, 0, "ring");
        Put("box_crate", 1.4f, 0, "ring");
        // The crate was placed last and is offered, although the box is a little nearer to the
        // origin. The walk leads out of the crate's reach and leaves the box one unit away.
        Assert.Equal("Open Crate", Offer);
        Stage.Walk(-1.2f, -1);
        Frame(3);
        Assert.Equal("Open Box", Offer);
    }

    [Fact]
    public void A_safe_sparks_and_offers_nothing_until_its_doors_fly_open()
    {
        var (safe, other) = (Put("box_safe", 0, 4, "ring"), Put("box_safe", 4, 4));
        var view = NodeOf(safe).Get<SafeContainerView>()!;
        Stage.Use(safe);
        Seconds(1);
        foreach (var enemy in TestRaidSetup.All<Enemy>()) Q.FV.Destroy(enemy);
        Stage.Walk(0, 2.6f);
        Frame(3);
        // The player stands 1.4 units from the safe, near enough for an offer, but while it is
        // opening there are only sparks.
        Assert.Equal(("", true), (Offer, view.OpeningEffect.IsPlaying));

        // Removes the enemies that the safe's noise has called: they would push the player away.
        Until(() =>
        {
            foreach (var enemy in TestRaidSetup.All<Enemy>()) Q.FV.Destroy(enemy);
            // The condition is also what keeps the place clear: it removes enemies each time it is
            // asked, until the timer has run out.
            return Q.FV.Ref<Container>(safe).OpeningTimer <= 0;
        }, "The safe's opening");
        Seconds(.2f);
        Assert.Equal(("Open Safe", false), (Offer, view.OpeningEffect.IsPlaying));
        Assert.Equal(20, view.LeftDoors[0].LocalEuler.Y, .1f);
        // The doors of the second safe must not have moved along, so the opening may only reach
        // the view of its own safe.
        Assert.NotEqual(20, NodeOf(other).Get<SafeContainerView>()!.LeftDoors[0].LocalEuler.Y, 1f);
    }

    /// <summary>Each time a safe begins to open, enemies are called.</summary>
    [Fact]
    public void Whoever_goes_on_pressing_begins_to_open_a_safe_only_once()
    {
        var (safe, begun) = (Put("box_safe", 0, 1.6f, "ring"), 0);
        SimulationEvents.SubscribeTrue<EventContainerStartOpening>(Q.Game, _ => begun++);
        for (var press = 0; press < 3; press++)
        {
            Stage.Use(safe);
            Seconds(.2f);
            // Checked after each of the three presses: the count stays at 1, and no offer invites
            // the player to press again.
            Assert.Equal((1, ""), (begun, Offer));
        }
    }

    [Fact]
    public void A_drop_falls_and_throws_its_rails_and_then_its_lid_clear_of_itself()
    {
        var (drop, opened) = (Put("box_drop", 0, 1.3f, "ring"), Count(ItemContainerDropView.OnOpenSoloContainerLocal));
        var view = NodeOf(drop).Get<ItemContainerDropView>()!;
        // The model starts more than 14 units up and must have landed 1.1 seconds later. Only then
        // is the drop offered.
        Assert.True(view.Model.Position.Y > 14);
        Seconds(1.1f);
        Assert.Equal((0, true, "Open Supply Drop"), (view.Model.Position.Y, view.InteractionEffect.IsPlaying, Offer));

        Stage.Use(drop);
        Seconds(.55f);
        // Just over half a second after the press the offer and the outline have gone, but the
        // event that tells of the opening has yet to come. Three seconds later it has come once.
        Assert.Equal((false, 0, ""), (view.Outline.Enabled, opened.Count, Offer));
        Seconds(3);
        Assert.Equal((1, true), (opened.Count, Xp("OpenContainer") > 0));
        Assert.All(view.LidBodies.Concat(view.RailBodies), piece =>
        {
            var bounds = piece.Node.Get<Renderer>()!.Bounds;
            Assert.Equal(0, bounds.Min.Y, .05f);
            // Measured from the centre of what is drawn, because a piece's node need not lie in
            // its middle.
            Assert.True(Vector3.Distance(bounds.Centre, view.Node.Position) > 1.1f);
        });
    }

    [Fact]
    public void Of_two_cases_side_by_side_the_second_is_offered_when_the_first_is_open()
    {
        var (first, second) = (Put("box_solo", -.4f, 1.3f), Put("box_solo", .4f, 1.3f));
        // Opens the case that was placed last first. The offer must then pass to the other one,
        // and disappear when both are open.
        foreach (var open in new[] { second, first })
        {
            Assert.Equal("Open Container", Offer);
            Stage.Use(open);
            Seconds(.2f);
        }
        Assert.Equal("", Offer);
    }

    [Fact]
    public void A_case_is_named_for_what_it_holds_and_offered_until_it_is_open()
    {
        foreach (var (item, name) in ((string, string)[])[("rifle", "Weapon Container"), ("coin", "Gold Container"), ("ring", "Container")])
        {
            // Without this the cases of the earlier rounds would stay, and the offer could come
            // from one of them. Single below also needs exactly one.
            Stage.Clear();
            Put("box_solo", 0, 1.3f, item);
            Assert.Equal($"Open {name}", Offer);
        }

        var opened = Count(ItemContainerSoloView.OnOpenSoloContainerLocal);
        Stage.Use(TestRaidSetup.All<Container>().Single());
        Seconds(1);
        // What lies on the ground is removed, so that no loot can take the place of an offer to
        // open the case.
        foreach (var item in TestRaidSetup.All<Pickable>()) Q.FV.Destroy(item);
        Frame(3);
        Assert.DoesNotContain("Open", Offer);
        // Goes away and comes back, since coming near again must not bring the offer back for an
        // open case.
        foreach (var z in (float[])[-3, 0])
        {
            Stage.Walk(0, z);
            Frame(3);
        }
        Assert.Single(opened);
        Assert.DoesNotContain("Open", Offer);
    }
}
