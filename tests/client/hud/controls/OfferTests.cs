using System.Numerics;

namespace Draskel.Client.Tests;

/// <summary>What the contextual button offers, and what a click on it does.</summary>
public sealed class OfferTests : SteeredTest
{
    private static InteractionPrompts Offers => InteractionPrompts.Instance!;
    private static ContextualActionButtonController First => Offers.ContextualActionButton;
    private static ContextualActionButtonController Second => Offers.SecondContextualActionButton;
    private static string Offered => string.Join(" / ", new[] { First, Second }.Where(each => each.IsShown).Select(Words));

    [Fact]
    public void The_item_met_last_is_offered_and_the_one_before_comes_back_when_it_is_gone()
    {
        Land();
        var shotgun = Meet("shotgun");
        Assert.Equal("Loot / Equip Shotgun", Offered);
        var card = Meet("keycard");
        Assert.Equal($"Loot {ItemManager.GetItem("keycard")!.Name}", Offered);

        // No outdated offer stays when the player has walked past something else or a mate has taken the item.
        Offers.HideContextualActionButton();
        Q.FP.Destroy(card);
        var taken = Q.FP.Ref<Pickable>(shotgun);
        SimulationEvents.Raise(new EventOnPickablePickedUp { PickableEntity = card, Picker = Q.FP.Create(), Pickable = taken });
        Assert.Equal("Loot / Equip Shotgun", Offered);

        Teleport(Here + new FixedVector3(0, 0, 6));
        Assert.Equal("", Offered);
    }

    /// <summary>While a button offers an item, the items on the ground show no names. The button has the item's name already, and the name of another item
    /// would be read as the button's.</summary>
    [Fact]
    public void While_an_item_is_offered_its_button_names_it_and_nothing_on_the_ground_does()
    {
        Land();
        var shotgun = Meet("shotgun");
        var card = Meet("keycard");
        Frame(32);
        Assert.Equal((false, false), (IsNamed(shotgun), IsNamed(card)));
        Teleport(Here + new FixedVector3(0, 0, Fixed.Ratio(14, 5)));
        Frame(32);
        Assert.Equal(("", true), (Offered, IsNamed(shotgun) != IsNamed(card)));

        static bool IsNamed(EntityHandle item) => EntityViews.Find(item)!.Node.AllInChildren<InspectHint>(inactive: true).Single().Node.Active;
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Weapons_are_compared_when_the_fight_is_over(bool isHit)
    {
        Land();
        Meet("shotgun");
        Frame();
        Assert.True(Offers.CompareButton.IsShown);
        SimulationEvents.Raise(isHit ? new EventDamaged { DamageInfo = new() { Target = Q.Me, Value = 1 } } : new EventWeaponAction { Source = Q.Me });
        Assert.Equal("Loot / Equip Shotgun", Offered);
        Frame(4 * 64);
        Assert.False(Offers.CompareButton.IsShown);
        Frame(2 * 64);
        Assert.True(Offers.CompareButton.IsShown);
    }

    /// <summary>The player has met the item only in a wrong prediction. Its offer must go: otherwise, it would stay on the screen wherever he goes.</summary>
    [Fact]
    public void An_item_that_was_only_met_by_a_wrong_guess_is_offered_no_longer()
    {
        Land();
        var shotgun = Meet("shotgun");
        Teleport(Here + new FixedVector3(0, 0, 6));
        SimulationEvents.Raise(new EventPickableItemEncountered { Owner = Q.Me, Pickable = shotgun });
        Assert.Equal("Loot / Equip Shotgun", Offered);
        Frame();
        Assert.Equal("", Offered);
    }

    /// <summary>A wrong prediction says that the player has left the item, which ends its offer. The offer must come back: otherwise, he would stand on the
    /// item without a button.</summary>
    [Fact]
    public void An_item_is_offered_again_when_only_a_wrong_guess_has_ended_its_offer()
    {
        Land();
        var shotgun = Meet("shotgun");
        SimulationEvents.Raise(new EventPickableTriggerExit { PickableEntity = shotgun, Picker = Q.Me });
        Assert.Equal("", Offered);
        Frame(40, 1f / 30);
        Assert.Equal("Loot / Equip Shotgun", Offered);
    }

    [Fact]
    public void A_box_is_offered_again_when_the_item_beside_it_is_taken()
    {
        Land();
        Offers.ShowOpenContainerButton(Thing(), "Crate", isSoloContainer: false);
        Meet("keycard");
        Strike(Key.F);
        Assert.Equal("Open Crate", Offered);
    }

    [Fact]
    public void The_key_that_opens_a_box_does_not_empty_it_as_well()
    {
        Land();
        Send(new SpawnEntityCommand
        {
            EntityPrototype = AssetGuid.Of("box_crate"), Position = Here + FixedVector3.Forward, Rotation = FixedQuaternion.Identity,
        });
        var card = Item("keycard");
        foreach (var box in Q.FP.Each<Container>()) Q.FP.Ref<Inventory>(box).AddWhole(Q.FP, ref card);
        var before = new LoadoutInfo(Q.Me, Q.FP).Backpack.Count();

        // Runs long frames, so that a tick runs in the frame in which the key is pressed.
        Input.Keys.Add(Key.F);
        Frame(20, 1f / 30);
        Assert.True(UIManager.Instance!.GetScreen<InventoryScreen>()!.IsOpen);
        Assert.Equal(before, new LoadoutInfo(Q.Me, Q.FP).Backpack.Count());

        // Waits until the box's items have been found. Only then does another press of the key take them.
        Input.Keys.Clear();
        Frame(64 * 2);
        Strike(Key.F);
        Frame(20);
        Assert.Equal(before + 1, new LoadoutInfo(Q.Me, Q.FP).Backpack.Count());

        // The box closes, and stays so while the player goes on pressing the key. It can be opened to put something in, but nothing more is to be found.
        Until(() => !UIManager.Instance!.GetScreen<InventoryScreen>()!.IsOpen, "The end of the search");
        for (var i = 0; i < 4; i++)
        {
            Strike(Key.F);
            Frame(20);
        }
        Assert.False(UIManager.Instance!.GetScreen<InventoryScreen>()!.IsOpen);
        Assert.Equal(("Open Crate (empty)", Engine.Widgets.ButtonStyle.Second), (Offered, First.JuicyButton.Style));
    }

    [Fact]
    public void Loot_goes_into_the_backpack_and_equipment_into_the_hand_and_what_does_not_fit_stays_on_offer()
    {
        Land();
        var before = new LoadoutInfo(Q.Me, Q.FP).Backpack.Count();
        Meet("keycard");
        Click(First.JuicyButton);
        Assert.Equal((before + 1, ""), (new LoadoutInfo(Q.Me, Q.FP).Backpack.Count(), Offered));

        for (var i = 0; i < 20; i++) Send(new AddNewInventoryItemCommand { Owner = Q.Me, InventoryItem = Item("pills") });
        Sweep();
        Meet("shotgun");
        Strike(Key.F);
        Assert.Equal("Loot / Equip Shotgun", Offered);
        Strike(Key.G);
        Assert.Equal("shotgun", new LoadoutInfo(Q.Me, Q.FP).Weapon.Config.Find(Q.FP)?.ItemId);
    }

    /// <summary>On a slow connection, the raid's answer takes a while. A player who takes one item after the other mustn't have to wait for it.</summary>
    [Fact]
    public void The_next_item_is_offered_as_soon_as_the_player_asks_for_the_first()
    {
        Land();
        Meet("shotgun");
        Meet("keycard");
        First.JuicyButton.Clicked.Raise();
        Assert.Equal("Loot / Equip Shotgun", Offered);
    }

    /// <summary>The old weapon falls at the player's feet half a second after he has put on a new one. If it were offered before the rifle, the press that is meant
    /// for the rifle would give the new weapon away for it. Who regrets the rifle gets back what he had before it.</summary>
    [Fact]
    public void Who_puts_on_one_thing_after_the_other_is_offered_his_old_weapon_last()
    {
        Land("desert");
        Meet("rifle");
        Meet("shotgun");
        Strike(Key.G);
        Frame(64);
        Assert.Equal("Loot / Equip Rifle", Offered);
        Strike(Key.G);
        Frame(64);
        Assert.Equal("Loot / Equip Shotgun", Offered);
    }

    /// <summary>Who walks back to his old weapon wants it again. It must be offered although something else lies in reach, for which he may have no room.</summary>
    [Fact]
    public void Who_comes_back_to_his_old_weapon_is_offered_it()
    {
        Land("desert");
        Meet("rifle");
        Meet("shotgun");
        Strike(Key.G);
        Frame(64);
        var old = Assert.Single(Offers.PickableEncounters, static item => Q.IsMe(Q.FP.Ref<Pickable>(item).Source));
        var way = Q.FP.Ref<Transform3D>(old).Position - Here;
        Teleport(Here - way);
        Frame(20);
        Assert.Equal("Loot / Equip Rifle", Offered);
        Teleport(Here + way);
        Frame(20);
        Assert.Equal("Loot / Equip Old Pistol", Offered);
    }

    /// <summary>The second button offers another weapon as soon as the player has taken the first, and offers to swap his weapon as soon as he has called the
    /// helicopter. He can't have read either when he presses it at once.</summary>
    [Theory]
    [InlineData(false, "shotgun")]
    [InlineData(true, "pistol_basic")]
    public void Nobody_swaps_his_weapon_by_a_press_that_was_meant_for_something_else(bool calls, string kept)
    {
        var exit = LandAtExit();
        Meet("rifle");
        Meet("shotgun");
        if (calls) Change(exit, ExtractionState.Waiting);
        Frame(64);
        Strike(calls ? Key.F : Key.G);
        Strike(Key.G);
        Frame(5);
        Assert.Equal(kept, new LoadoutInfo(Q.Me, Q.FP).Weapon.Config.Find(Q.FP)?.ItemId);
    }

    /// <summary>If the player has no weapon, the first button puts one into his hand. If it went into his backpack, he would fight on with his fists.</summary>
    [Fact]
    public void Who_has_no_weapon_takes_one_into_his_hand_with_the_first_button_also_when_his_backpack_is_full()
    {
        Land();
        for (var i = 0; i < 20; i++) Send(new AddNewInventoryItemCommand { Owner = Q.Me, InventoryItem = Item("pills") });
        Sweep();
        Q.FP.Ref<WeaponSlot>(Q.Me).WeaponInventoryItem = default;
        Offers.ShowOpenContainerButton(Thing(), "Crate", isSoloContainer: false);
        Meet("shotgun");
        Assert.Equal("Equip Shotgun / Loot", Offered);
        Strike(Key.F);
        Assert.Equal("shotgun", new LoadoutInfo(Q.Me, Q.FP).Weapon.Config.Find(Q.FP)?.ItemId);
    }

    [Fact]
    public void With_a_full_backpack_an_item_on_the_ground_covers_neither_a_box_nor_a_mate_who_is_down()
    {
        Land();
        for (var i = 0; i < 20; i++) Send(new AddNewInventoryItemCommand { Owner = Q.Me, InventoryItem = Item("pills") });
        Sweep();
        Offers.ShowOpenContainerButton(Thing(), "Crate", isSoloContainer: false);
        Meet("shotgun");
        Assert.Equal("Open Crate", Offered);
        Offers.ShowAssistButton(Thing());
        Assert.Equal("Assist", Offered);
        Offers.HideContextualActionButton();
        Assert.Equal("Loot / Equip Shotgun", Offered);
    }

    [Fact]
    public void The_way_out_is_offered_to_who_stands_in_it_whenever_it_can_be_called_or_boarded()
    {
        var exit = LandAtExit();
        Assert.Equal("", Offered);
        Change(exit, ExtractionState.Waiting);
        Assert.Equal("Call", Offered);

        // Other offers that come and go on the landing site don't remove the helicopter's offer for good.
        Offers.ShowHackAutomaticTurretButton(exit, "Turret");
        Offers.HideContextualActionButton(exit);
        Strike(Key.F);
        Assert.Equal((ExtractionState.Triggered, ""), (Q.FP.Ref<Extraction>(exit).State, Offered));

        Q.FP.Ref<LastStand>(Q.Me).IsActive = true;
        Q.FP.Ref<LastStand>(Q.Me).DeathCountDown = 100;
        Change(exit, ExtractionState.Ready);
        Assert.Equal("", Offered);
        Q.FP.Ref<LastStand>(Q.Me).IsActive = false;
        SimulationEvents.Raise(new EventGotUpAfterLastStand { Source = Q.Me });
        Assert.Equal("Board", Offered);

        Change(exit, ExtractionState.Closed);
        Assert.Equal("", Offered);
    }

    /// <summary>The helicopter may land while the player kneels beside his mate. One more press would fly him out, and the mate would die.</summary>
    [Fact]
    public void The_press_that_helps_a_mate_up_beside_the_helicopter_never_leaves_him_there()
    {
        var exit = LandAtExit();
        Change(exit, ExtractionState.Ready);
        Assert.Equal("Board", Offered);

        // The player is still on his way to the mate, and presses the button too early.
        var mate = Thing();
        Q.FP.Set(mate, new PlayerLink { TeamId = Q.FP.Ref<PlayerLink>(Q.Me).TeamId });
        Q.FP.Ref<LastStand>(mate).IsActive = true;
        Frame();
        Strike(Key.F);
        Assert.Equal(("Board", false), (Offered, Q.FP.IsAboard(Q.Me)));

        Offers.ShowAssistButton(mate);
        Assert.Equal("Assist / Board", Offered);
        Change(exit, ExtractionState.Closed);
        Assert.Equal("Assist", Offered);
        Change(exit, ExtractionState.Ready);
        Strike(Key.F);
        Assert.Equal("", Offered);
        Q.FP.Ref<LastStand>(mate).AssistingEntity = Q.Me;
        Change(exit, ExtractionState.Ready);
        Frame(64 * 2);
        Assert.Equal("", Offered);

        Q.FP.Ref<LastStand>(mate) = default;
        SimulationEvents.Raise(new EventStoppedAssistingCharacterInLastStand { Source = Q.Me });
        Assert.Equal("Board", Offered);
    }

    /// <summary>The way out may open, or the helicopter land, just as the player presses the button to take a perk. That press must neither call the helicopter,
    /// which comes only once, nor let him board: he would fly off without the perk.</summary>
    [Fact]
    public void The_press_that_takes_a_perk_as_the_helicopter_lands_never_flies_the_player_out()
    {
        var exit = LandAtExit();
        Offers.ShowPickUpPerkButton("Orbs", "", () => { });
        Change(exit, ExtractionState.Waiting);
        Strike(Key.F);
        Assert.Equal(("Call / Pick Up Orbs", ExtractionState.Waiting), (Offered, Q.FP.Ref<Extraction>(exit).State));

        Change(exit, ExtractionState.Triggered);
        Change(exit, ExtractionState.Ready);
        Strike(Key.F);
        Assert.Equal(("Board / Pick Up Orbs", false), (Offered, Q.FP.IsAboard(Q.Me)));

        Frame(64);
        Strike(Key.F);
        Assert.Equal(("", true), (Offered, Q.FP.IsAboard(Q.Me)));
        Change(exit, ExtractionState.Closed);
        Assert.Equal("", Offered);
    }

    /// <summary>A box closes by itself when it is empty or its player is hit. He may press the key that empties it once more. That must neither open it again
    /// before an enemy, nor fly the player out.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_press_that_comes_too_late_for_a_box_does_nothing(bool isBesideHelicopter)
    {
        var exit = LandAtExit();
        if (isBesideHelicopter) Change(exit, ExtractionState.Ready);
        Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of("box_crate"), Here + new Vector3(0, 0, 1.3f).ToFixed(), 180);
        Frame(10);
        Assert.Equal(isBesideHelicopter ? "Board / Open Crate" : "Open Crate", Offered);
        Strike(isBesideHelicopter ? Key.G : Key.F);
        Frame(10);
        var bag = UIManager.Instance!.GetScreen<InventoryScreen>()!;
        Assert.True(bag.IsOpen);

        SimulationEvents.Raise(new EventDamaged { DamageInfo = new() { Target = Q.Me, Value = 1 } });
        Strike(Key.F);
        Assert.Equal((false, false), (bag.IsOpen, Q.FP.IsAboard(Q.Me)));
        Frame(40);
        Strike(Key.F);
        Assert.Equal((!isBesideHelicopter, isBesideHelicopter), (bag.IsOpen, Q.FP.IsAboard(Q.Me)));
    }

    /// <summary>Offers ignore only presses that may come too late. Who knows what comes next doesn't have to press twice.</summary>
    [Fact]
    public void Whoever_is_quick_loses_no_press_at_a_new_box_or_when_he_closes_his_backpack_to_board()
    {
        var exit = LandAtExit();
        var bag = UIManager.Instance!.GetScreen<InventoryScreen>()!;
        Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of("box_crate"), Here + new Vector3(0, 0, 1.3f).ToFixed(), 180);
        Meet("shotgun");
        Strike(Key.G);
        Strike(Key.F);
        Frame(10);
        Assert.Equal((true, false), (bag.IsOpen, bag.OtherInventory.IsNone));

        bag.Hide();
        Change(exit, ExtractionState.Ready);
        Frame(64);
        Strike(Key.Tab);
        Assert.True(bag.IsOpen);
        Strike(Key.Tab);
        Strike(Key.F);
        Assert.True(Q.FP.IsAboard(Q.Me));
    }

    /// <summary>Perks and items on the landing site keep a button of their own beside the helicopter's. Otherwise, they couldn't be taken.</summary>
    [Theory]
    [InlineData(ExtractionState.Waiting, "Call")]
    [InlineData(ExtractionState.Ready, "Board")]
    public void What_lies_on_the_landing_site_can_be_taken_while_the_helicopter_waits(ExtractionState state, string leave)
    {
        var exit = LandAtExit();
        Change(exit, state);
        var taken = 0;
        Offers.ShowPickUpPerkButton("Orbs", "", () => taken++);
        Assert.Equal($"{leave} / Pick Up Orbs", Offered);
        Strike(Key.G);
        Assert.Equal((1, leave), (taken, Offered));

        var before = new LoadoutInfo(Q.Me, Q.FP).Backpack.Count();
        Meet("shotgun");
        Assert.Equal($"{leave} / Loot Shotgun", Offered);
        Strike(Key.G);
        Frame();
        Assert.Equal((before + 1, leave), (new LoadoutInfo(Q.Me, Q.FP).Backpack.Count(), Offered));
    }

    /// <summary>A player may come back to a raid when his helicopter has already landed. The helicopter's view gets no events from the time before it was
    /// created.</summary>
    [Fact]
    public void Who_comes_back_to_a_raid_beside_his_helicopter_can_board_it()
    {
        var exit = LandAtExit();
        Q.FP.Ref<Extraction>(exit).State = ExtractionState.Ready;
        Assert.Equal("", Offered);
        var view = Scenes.FindAll<EntityView>().Single(view => view.Entity == exit);
        view.Instantiated.Raise(Q.Game);
        Frame(2);
        Assert.Equal("Board", Offered);
    }

    [Theory]
    [InlineData("shared", "Open Crate", true)]
    [InlineData("solo", "Open Crate", false)]
    [InlineData("station", "Use Station", false)]
    [InlineData("turret", "Hack Turret", false)]
    [InlineData("mate", "Assist", false)]
    [InlineData("foe", "Execute", false)]
    public void A_click_asks_the_raid_for_the_thing_and_only_a_shared_box_stays_on_offer(string kind, string words, bool stays)
    {
        Land();
        var thing = Thing();
        if (kind is "shared" or "solo") Offers.ShowOpenContainerButton(thing, "Crate", kind == "solo");
        else if (kind == "station") Offers.ShowUseHealingStationButton(thing, "Station");
        else if (kind == "turret") Offers.ShowHackAutomaticTurretButton(thing, "Turret");
        else if (kind == "mate") Offers.ShowAssistButton(thing);
        else Offers.ShowExecuteButton(thing);

        Offers.HideContextualActionButton(Q.FP.Create());
        Assert.Equal(words, Offered);
        Assert.Equal([thing], AskedFor(() => Strike(Key.F)));
        Assert.Equal(stays, First.IsShown);
    }

    [Fact]
    public void Nobody_is_executed_while_he_is_helped_up_and_a_lesson_can_switch_the_button_off()
    {
        Land();
        var foe = Thing();
        Offers.ShowExecuteButton(foe);
        Offers.SetEnableContextButton(false, true);
        Assert.Empty(AskedFor(() => Strike(Key.F)));

        Offers.SetEnableContextButton(true, true);
        Q.FP.Ref<LastStand>(foe).AssistingEntity = Q.FP.Create();
        Assert.Empty(AskedFor(() => Strike(Key.F)));
        Assert.Equal("", Offered);
    }

    /// <summary>A foe who is down isn't offered while a teammate lies beside him: a press that is meant to help the teammate would finish off the
    /// foe.</summary>
    [Fact]
    public void A_foe_who_is_down_waits_until_no_mate_lies_there()
    {
        Land();
        var (mate, foe) = (Thing(), Thing());
        Q.FP.Ref<LastStand>(mate).IsActive = Q.FP.Ref<LastStand>(foe).IsActive = true;
        Offers.ShowExecuteButton(foe);
        Offers.ShowAssistButton(mate);
        Offers.ShowExecuteButton(foe);
        Assert.Equal("Assist", Offered);

        Q.FP.Ref<LastStand>(mate).IsActive = false;
        Offers.ShowExecuteButton(foe);
        Assert.Equal("Execute", Offered);
    }

    [Fact]
    public void Whoever_finishes_somebody_off_is_offered_the_next_one_afterwards()
    {
        Land();
        Q.FP.Ref<PlayerCharacter>(Q.Me).IsExecuting = true;
        Offers.ShowExecuteButton(Thing());
        Assert.Equal("", Offered);
        Q.FP.Ref<PlayerCharacter>(Q.Me).IsExecuting = false;
        SimulationEvents.Raise(new EventExecutionEnded { Aggressor = Q.Me });
        Assert.Equal("Execute", Offered);
    }

    /// <summary>A stun hides all offers, and no event says when it is over. The offers must come back all the same.</summary>
    [Fact]
    public void Whoever_is_stunned_is_offered_everything_again_afterwards()
    {
        Land();
        Meet("shotgun");
        Q.FP.Ref<Stun>(Q.Me).Activate(Fixed.Half);
        Frame();
        Assert.Equal("", Offered);
        Frame(64);
        Assert.Equal("Loot / Equip Shotgun", Offered);
    }

    [Fact]
    public void An_item_that_was_in_reach_when_a_raid_ended_is_forgotten()
    {
        Land();
        Meet("shotgun");
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Assert.Equal(("", 0), (Offered, Offers.PickableEncounters.Count));
    }

    [Fact]
    public void A_hint_shows_while_the_player_is_near_however_quickly_he_comes_and_goes()
    {
        Land();
        var thing = new InspectableController();
        var near = GameManager.Instance!.LocalView!.Node.Position + Vector3.UnitX;
        Scenes.Add(new Node { LocalPosition = near, Components = { thing } });
        thing.Setup(triggerDistance: 2, "3x Gold", height: 0, null);
        thing.Setup(triggerDistance: 2, "2x Gold", height: 0, null);
        var hint = Assert.Single(thing.Node.AllInChildren<InspectHint>(inactive: true));

        for (var i = 0; i < 9; i++)
        {
            thing.Node.Position = near + new Vector3(i % 2 * 5, 0, 0);
            Frame(3);
        }
        Frame(32);
        Assert.Equal((true, "2x Gold", hint.VerticalOffset), (hint.Node.Active, hint.Text.Value, hint.Node.LocalPosition.Y));

        // A dead player doesn't see the item's name: it would cover the page that shows what he has lost.
        Q.FP.Ref<Health>(Q.Me).IsDead = true;
        Frame(32);
        Assert.False(hint.Node.Active);

        thing.Node.Destroy();
        Frame();
        Assert.DoesNotContain(thing, InspectableManager.Instance!.InspectableHintPairs.Keys);
    }

    /// <summary>Lays an item at the player's feet, as if he had found it there, and waits until it can be taken.</summary>
    private EntityHandle Meet(string id)
    {
        var met = EntityHandle.None;
        var ear = new object();
        SimulationEvents.Subscribe<EventPickableItemEncountered>(ear, encounter => met = encounter.Pickable);
        Send(new DropNewInventoryItemCommand { Owner = Q.Me, InventoryItem = Item(id) });
        foreach (var item in Q.FP.Each<Pickable>()) (Q.FP.Ref<Transform3D>(item).Position, Q.FP.Ref<Pickable>(item).Source) = (Here, item);
        Until(() => !met.IsNone, id);
        SimulationEvents.UnsubscribeAll(ear);
        Frame(20);
        return met;
    }

    private List<EntityHandle> AskedFor(Action act)
    {
        var things = new List<EntityHandle>();
        SimulationEvents.Subscribe<EventInteractionAnticipationStarted>(things, begun => things.Add(begun.Entity));
        act();
        return things;
    }

    /// <summary>Creates an entity that can stand for a box, a turret, a mate or a foe. It has no view that would offer it.</summary>
    private static EntityHandle Thing()
    {
        var thing = Q.FP.Create();
        Q.FP.Set(thing, new Transform3D { Position = Here, Rotation = FixedQuaternion.Identity });
        Q.FP.Set(thing, new Interactable { Config = AssetGuid.Of("use_solo") });
        Q.FP.Set(thing, new LastStand());
        return thing;
    }

    private void Teleport(FixedVector3 to) => Send(new TeleportEntityCommand { Entity = Q.Me, Position = to, Rotation = FixedQuaternion.Identity });

    private static void Change(EntityHandle exit, ExtractionState state)
    {
        Q.FP.Ref<Extraction>(exit).State = state;
        SimulationEvents.Raise(new EventExtractionChangedState { ExtractionEntity = exit, State = state });
    }

    private EntityHandle LandAtExit()
    {
        Land();
        var exit = OwnExit();
        Teleport(Q.FP.Ref<Transform3D>(exit).Position);
        return exit;
    }

    private static EntityHandle OwnExit()
    {
        foreach (var exit in Q.FP.Each<Extraction>())
            if (GameManager.Instance!.IsInSameTeamAsLocal(Q.FP.Ref<Extraction>(exit).TeamId)) return exit;
        throw new InvalidOperationException("The team has no way out.");
    }

    private static string Words(ContextualActionButtonController button) => $"{button.ActionText} {button.ContextText}".Trim();
}
