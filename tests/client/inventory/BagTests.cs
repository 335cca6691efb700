/*
 * Plays the bag of a raid with mouse and keys, and compares what its tiles show with what the
 * simulation holds. StartStage brings the player safely to the ground, Carry fills his backpack
 * directly, and OpenBox puts a crate before him and opens it. The tests then drag, click and
 * strike keys, and read the result from Carried and Worn, or from the tiles on the screen. Among
 * the views of the bag, 0 is the backpack, 1 the pockets, 2 the open box and 3 the item for which
 * there was no room. The session takes moves over only after some frames, so most checks wait
 * first.
 */
using System.Numerics;

namespace Draskel.Client.Tests;

/// <summary>The bag in a raid, alone and beside an open box.</summary>
public sealed class BagTests : InventoryTest
{
    private static InventoryScreen Bag => Screen<InventoryScreen>();
    /// <summary>
    /// Reads the backpack from the simulation anew at each call, and not from the tiles. The order
    /// is that of the backpack, so tests with several items sort it first.
    /// </summary>
    private static string[] Carried => [.. new LoadoutInfo(Q.Me, Q.FP).Backpack.Select(item => ItemConfigs.ConfigOf(item)!.ItemId)];

    /// <summary>The grenade in the box is still cooling down, so that the box changes in each tick.</summary>
    [Fact]
    public void Things_are_dragged_out_of_a_box_turned_as_they_are_held()
    {
        OpenBox("smg", "grenade");
        var cells = Bag.GetInventoryViews()[0];
        Until(() => Tile("smg").IsDiscovered, "The search");
        Hold(At(Tile("smg")), At(cells));
        Input.RightButton = true;
        // The right button stays down for 20 frames but must turn the gun just once. A turn in
        // each frame would be an even number, and the gun would lie as before.
        Frame(20);
        Input.RightButton = false;
        LetGo();
        // Single also proves that the grenade has stayed in the box.
        var smg = Assert.Single(new LoadoutInfo(Q.Me, Q.FP).Backpack);
        Assert.Equal(("smg", true), (ItemConfigs.ConfigOf(smg)!.ItemId, (bool)smg.IsRotated));
    }

    [Fact]
    public void Nothing_is_taken_before_it_is_found_and_the_rest_comes_with_one_key()
    {
        OpenBox("statue", "ring", "smg");
        var old = Worn(EquipmentSlotType.Weapon);
        Assert.False(Tile("statue").IsDiscovered);
        // The statue has not been found yet, so the drag must not move it.
        Drag(Tile("statue"), At(Bag.GetInventoryViews()[0]));
        Assert.Empty(Carried);

        // The gun is the last of the three, so the search is over once it is found.
        Until(() => Tile("smg").IsDiscovered, "The end of the search");
        Assert.True(Bag.TakeAllButton.Interactable);
        Strike(Key.F);
        Frame(64);
        Assert.Equal(["ring", "smg", "statue"], Carried.Order());
        Assert.False(Bag.TakeAllButton.Interactable);

        // The worn items beside the box are shown only for comparison: the old weapon stays.
        Assert.Equal(old, Worn(EquipmentSlotType.Weapon));
    }

    /// <summary>Both lie in the first cell: the ring in the box before, and in the backpack afterwards.</summary>
    [Fact]
    public void What_is_taken_out_of_a_box_is_soon_seen_in_the_backpack()
    {
        OpenBox("ring");
        Until(() => Tile("ring").IsDiscovered, "The search");
        Strike(Key.F);
        Frame(22);
        // The anchor of a tile is its middle. For a ring of one cell in the first column, that is
        // half a cell from the edge.
        Assert.Equal(Bag.GetInventoryViews()[0].Cell / 2, Tile("ring").Rectangle.Anchored.X, 1f);
    }

    /// <summary>He may hear an enemy, or be hit: that closes the box, too.</summary>
    [Fact]
    public void Who_takes_all_and_closes_the_box_at_once_has_it_all()
    {
        OpenBox("ring", "ring", "statue", "ring", "ring");
        Until(static () => Array.TrueForAll(Bag.GetInventoryViews()[2].InventoryItemViews.ToArray(), static tile => tile.IsDiscovered), "The end of the search");
        Strike(Key.F);
        // The bag closes just three frames after the key that takes all. The five items must
        // arrive although their screen is gone.
        Strike(Key.Tab);
        Frame(8);
        Assert.Equal((false, 5), (Bag.IsOpen, Carried.Length));
    }

    /// <summary>The backpack has free cells, but none for items that are two cells high. One message is enough for all of them.</summary>
    [Fact]
    public void Who_takes_all_is_told_that_the_rest_does_not_fit()
    {
        var stage = StartStage();
        Carry("plate", "vest", "smg", "pistol");
        stage.Use(stage.Put("box_crate", 0, 1.2f, "vest", "vest"));
        Until(() => Bag.IsOpen && Array.TrueForAll(Tiles("vest"), static tile => tile.IsDiscovered), "The search");
        Strike(Key.F);
        Frame(32);
        // This is the vest he carried before. Neither of the two in the box has come along.
        Assert.Single(Carried, "vest");
        // Two vests were refused, but Single allows only one message.
        Assert.Equal("No room for it", Assert.Single(Scenes.FindAll<NotificationTextUI>()).Node.InChildren<Engine.Text>()!.Value);
    }

    [Fact]
    public void A_box_shows_all_of_its_columns_after_the_bag_was_open_alone()
    {
        var stage = StartStage();
        // The bag is opened and closed once without a box, so that its layout for the bag alone is
        // already in place when the box comes.
        Strike(Key.Tab);
        Frame(10);
        Strike(Key.Tab);
        Frame(30);
        stage.Use(stage.Put("box_crate", 0, 1.2f, "ring"));
        Until(() => Bag.IsOpen, "The box");
        Frame(20);
        var cells = Tile("ring").InventoryView!;
        // The middle of the grid has to be the middle of the area it scrolls in. Otherwise,
        // columns would be cut off at one side.
        Assert.Equal(At(cells.Node.InParents<ScrollArea>()!).X, At(cells).X, .5f);
    }

    /// <summary>Grids that are empty in the first frame would blink.</summary>
    [Fact]
    public void The_bag_and_a_box_are_full_as_soon_as_they_are_seen()
    {
        var stage = StartStage();
        Carry("coin");
        stage.Use(stage.Put("box_crate", 0, 1.2f, "ring"));
        // No further frame may follow here: the test is about the very first one in which the bag
        // is open.
        Until(() => Bag.IsOpen, "The box");
        Assert.NotNull(Assert.Single(Tiles("ring")).InventoryView);
        Assert.NotNull(Assert.Single(Tiles("coin")).InventoryView);
    }

    /// <summary>A box may open only after the player has opened his bag: its lid takes a moment, and a slow connection another one.</summary>
    [Fact]
    public void A_box_that_opens_after_the_bag_is_shown_beside_it()
    {
        var stage = StartStage();
        Strike(Key.Tab);
        Until(() => Bag.IsOpen, "The bag");
        stage.Use(stage.Put("box_crate", 0, 1.2f, "ring"));
        // The bag is open already, so IsOpen says nothing about the box. The other inventory does.
        Until(() => !Bag.OtherInventory.IsNone, "The box");
        Frame(20);
        Assert.NotNull(Assert.Single(Tiles("ring")).InventoryView);
    }

    [Fact]
    public void Coins_fly_over_to_the_stack_that_takes_them_in()
    {
        var stage = StartStage();
        Carry("coin");
        stage.Use(stage.Put("box_crate", 0, 1.2f, "coin"));
        // The first coin lies in the backpack, and the second one is in the box, where it has to
        // be found first.
        Until(() => Bag.IsOpen && Tiles("coin") is [_, { IsDiscovered: true }], "Both coins");
        Frame(20);
        Input.Mouse = At(Tiles("coin").Single(static tile => tile.InventoryView == Bag.GetInventoryViews()[2]));
        // The button goes down, up, down and up again, for two frames each: a double click on the
        // coin in the box.
        for (var i = 0; i < 4; i++)
        {
            Input.LeftButton = i % 2 == 0;
            Frame(2);
        }
        // The first wait makes sure that there was a flight at all. The second one alone would
        // also pass without any.
        Until(() => Bag.Node.Children.Any(static child => child.Name == "Flying"), "The coin on its way");
        Until(() => Bag.Node.Children.All(static child => child.Name != "Flying"), "Its end");
        // There is one stack of two, and not two stacks of one.
        Assert.Equal(2, Assert.Single(new LoadoutInfo(Q.Me, Q.FP).Backpack).StackSize);
    }

    [Fact]
    public void Alone_a_double_click_wears_and_what_is_let_go_beside_the_panels_falls()
    {
        StartStage();
        Carry("smg", "ring");
        Strike(Key.Tab);
        Frame(10);
        var old = Worn(EquipmentSlotType.Weapon);
        Click(At(Tile("smg")), times: 2);
        // The old weapon takes the way back: it must now be in the backpack and not be lost.
        Assert.Equal(("smg", true), (Worn(EquipmentSlotType.Weapon), Carried.Contains(old)));

        // This point lies beside the panels, so the ring falls to the ground.
        Drag(Tile("ring"), new Vector2(30, 300));
        Assert.DoesNotContain("ring", Carried);
        Strike(Key.Tab);
        Frame(5);
        Assert.False(Bag.IsOpen);
    }

    /// <summary>A held tile is marked where it may not lie. In a raid the session decides on the move only later, and without a mark the tile would just fly
    /// back.</summary>
    [Theory]
    [InlineData(-1, 0, true)]    // upon the ring, which could only go where the gun would lie
    [InlineData(0, 1, false)]
    public void A_held_tile_shows_whether_it_may_lie_there(int right, int down, bool isForbidden)
    {
        StartStage();
        Carry("ring", "smg");
        Strike(Key.Tab);
        Frame(20);
        var (tile, before) = (Tile("smg"), (Tile("smg").InventoryItem.X, Tile("smg").InventoryItem.Y));
        // Rows count downwards but pixels upwards, hence the minus. With right = -1 the gun is
        // held one cell further left, over the ring. With down = 1 it is held one row lower, where
        // nothing lies.
        Hold(At(tile), At(tile) + new Vector2(right, -down) * tile.InventoryView!.Cell);
        Assert.Equal(isForbidden, tile.IsForbidden);
        LetGo();
        // The mark has to tell the truth: the gun is back at its old cell exactly if the place was
        // marked as forbidden.
        Assert.Equal(isForbidden, before == (Tile("smg").InventoryItem.X, Tile("smg").InventoryItem.Y));
    }

    [Fact]
    public void Pockets_lie_below_the_backpack()
    {
        StartAtHome();
        var skills = SkillTreeManager.Instance!.Skills.All.SelectMany(static tree => tree.All).Select(static upgrade => upgrade.UpgradeLink);
        // The skill is learned at home, before the raid begins in which the pocket is expected.
        skills.OfType<SkillTreeUpgradePocketSecure>().Single().SetLevelUpgrade(1);
        StartStage();
        Strike(Key.Tab);
        Frame(10);
        var (backpack, pocket) = (Bag.GetInventoryViews()[0], Bag.GetInventoryViews()[1]);
        Assert.Equal((1, 3), (pocket.Slots, pocket.Columns));
        // The left edges of both grids must be in line.
        Assert.Equal(((UiRect)backpack.Node).Corners()[0].X, ((UiRect)pocket.Node).Corners()[0].X, .01f);
    }

    /// <summary>
    /// Each skill adds a row of four cells: 12, 16 and 20 cells are three, four and five rows.
    /// </summary>
    [Theory]
    [InlineData(0, 12)]
    [InlineData(1, 16)]
    [InlineData(2, 20)]
    public void All_cells_of_the_largest_backpack_are_seen_at_once_and_take_what_is_dropped_there(int skills, int cells)
    {
        StartAtHome();
        var all = SkillTreeManager.Instance!.Skills.All.SelectMany(static tree => tree.All).Select(static upgrade => upgrade.UpgradeLink);
        foreach (var skill in all.OfType<SkillTreeUpgradeBag>().Take(skills)) skill.SetLevelUpgrade(1);
        OpenBox("ring", "smg");
        var backpack = Bag.GetInventoryViews()[0];
        var (grid, window) = (ScreenPinController.GetWorldRect(backpack.Rectangle), ScreenPinController.GetWorldRect((UiRect)backpack.Node.Parent!));
        // The lower and the right edge of the grid must lie within its parent. The hundredth
        // allows for rounding.
        Assert.Equal((cells, true), (backpack.Slots, grid.Min.Y >= window.Min.Y - .01f && grid.Max.X <= window.Max.X + .01f));

        Until(() => Tile("smg").IsDiscovered, "The search");
        Drag(Tile("smg"), UiCamera.ToScreen(new(grid.Max.X - backpack.Cell / 100, grid.Min.Y + backpack.Cell / 200, 0)));
        var smg = Assert.Single(new LoadoutInfo(Q.Me, Q.FP).Backpack);
        // The gun must land in column 2 and in the last row. Rows count from 0, so with 12 cells
        // that is 12 / 4 - 1 = 2, and with 20 cells it is 4.
        Assert.Equal((2, cells / 4 - 1), (smg.X, smg.Y));
    }

    /// <summary>A large backpack has smaller cells. Its items must have the right size when it is opened for the first time.</summary>
    [Fact]
    public void Things_in_a_large_backpack_fill_just_their_cells_when_it_opens_for_the_first_time()
    {
        StartAtHome();
        var all = SkillTreeManager.Instance!.Skills.All.SelectMany(static tree => tree.All).Select(static upgrade => upgrade.UpgradeLink);
        foreach (var skill in all.OfType<SkillTreeUpgradeBag>()) skill.SetLevelUpgrade(1);
        StartStage();
        Carry("ring", "smg");
        Strike(Key.Tab);
        Frame(10);
        var (smg, cell) = (Tile("smg"), Bag.GetInventoryViews()[0].Cell);
        // Without smaller cells, the two checks below would prove nothing: a tile of the usual
        // size would pass them, too.
        Assert.True(cell < InventoryView.UnitSize);
        Assert.Equal(new Vector2(smg.Config.SizeX, smg.Config.SizeY) * cell, smg.Rectangle.Size);
        // The middle is the column plus half the width. A thing in column 1 that is two columns
        // wide has it at 1 + 2 / 2 = 2 cells.
        Assert.Equal((smg.InventoryItem.X + smg.Cells.Columns / 2f) * cell, smg.Rectangle.Anchored.X, .01f);
    }

    [Fact]
    public void What_comes_into_the_bag_needs_the_hands_that_hold_something()
    {
        OpenBox("ring");
        Until(() => Tile("ring").IsDiscovered, "The search");
        Hold(At(Tile("ring")), At(Bag.GetInventoryViews()[0]));
        var item = ItemConfigs.Make(GameAssets.Find<ItemConfig>("bandage"));
        MultiplayerManager.Send(new AddNewInventoryItemCommand { Owner = Q.Me, InventoryItem = item });
        Frame(60);
        // The new item ends the hold by itself: the mouse button has not been let go. The ring was
        // over the backpack and ends up there, beside the bandage.
        Assert.Null(InventoryHandler.Instance!.SelectedInventoryItemView);
        Assert.Equal(["bandage", "ring"], Carried.Order());
    }

    /// <summary>On a slow connection, the old weapon comes into the backpack only when the player holds the next item.</summary>
    [Fact]
    public void A_weapon_that_makes_room_for_another_one_leaves_the_hands_what_they_hold()
    {
        StartStage();
        Carry("smg", "ring");
        Strike(Key.Tab);
        Frame(10);
        // The number of the gun is read before the ring is taken up, since the command below needs
        // it while the hands are full.
        var (old, smg, ring) = (Worn(EquipmentSlotType.Weapon), Tile("smg").InventoryItem.InstanceId, Tile("ring"));
        Hold(At(ring), At(ring) + new Vector2(20, 0));
        MultiplayerManager.Send(new EquipInventoryItemCommand { Owner = Q.Me, SourceInventory = Q.Me, InstanceId = smg, SlotType = EquipmentSlotType.Weapon });
        Frame(20);
        // The old weapon has come into the backpack, and the ring is still held. An item that is
        // new to the player ends the hold instead, as the test above shows.
        Assert.Equal((true, ring), (Carried.Contains(old), InventoryHandler.Instance!.SelectedInventoryItemView));
    }

    /// <summary>The first time, the player lets go of the ring before it is over another cell. It still glides back when he takes it again.</summary>
    [Fact]
    public void An_item_that_is_taken_up_again_at_once_follows_the_hand()
    {
        StartStage();
        Carry("ring");
        Strike(Key.Tab);
        Frame(20);
        var place = At(Tile("ring"));
        Hold(place, place + new Vector2(40, 0));
        // The button is released by hand, and only two frames pass, so that the ring is still on
        // its way back when it is taken again.
        Input.LeftButton = false;
        Frame(2);
        // The target counts from where the ring lay at first, and not from where it glides now.
        // Two cells further is column 2.
        Drag(Tile("ring"), place + new Vector2(2 * Tile("ring").InventoryView!.Cell, 0));
        Assert.Equal(2, Assert.Single(new LoadoutInfo(Q.Me, Q.FP).Backpack).X);
    }

    [Fact]
    public void What_a_mate_takes_out_of_ones_hands_is_gone_and_nothing_else_happens()
    {
        OpenBox("ring");
        Until(() => Tile("ring").IsDiscovered, "The search");
        var ring = Tile("ring");
        Hold(At(ring), At(Bag.GetInventoryViews()[0]));
        // The ring still belongs to the box while it is held, so the command names the box as its
        // owner.
        MultiplayerManager.Send(new RemoveInventoryItemCommand { Owner = Bag.OtherInventory, InstanceId = ring.InventoryItem.InstanceId });
        // The hand moves on for 30 frames with an item that no longer exists, and then lets go.
        // Neither may fail or bring the ring back.
        for (var step = 0; step < 30; step++)
        {
            Input.Mouse += Vector2.One;
            Frame();
        }
        LetGo();
        Assert.Empty(Carried);
        Assert.Empty(Tiles("ring"));
    }

    [Fact]
    public void What_others_have_no_room_for_shakes_nothing_here()
    {
        StartStage();
        Strike(Key.Tab);
        Frame(10);
        var refused = new List<InventoryItemView>();
        InventoryHandler.OnInventoryItemViewMoveFail.Subscribe(this, refused.Add);
        // The event names an inventory that is not the player's, so no tile may shake. The second
        // call names his own and must be reported exactly once, which also proves that the
        // subscription works.
        TakeOff(EntityHandle.None);
        Assert.Empty(refused);
        TakeOff(Q.Me);
        Assert.Single(refused);

        void TakeOff(EntityHandle into)
        {
            SimulationEvents.Raise(new EventInventoryItemUnequippedToInventoryFailed { TargetInventory = new() { Owner = into }, Slot = EquipmentSlotType.Weapon });
            Frame(2);
        }
    }

    [Fact]
    public void The_lessons_hand_goes_from_thing_to_thing_and_then_lets_the_player_close_the_box()
    {
        OpenBox("ring", "pills");
        // Starts the lesson, once the box is open.
        Bag.WaitInitInventory();
        var hand = Named("Lesson hand");
        foreach (var thing in new[] { "ring", "pills" })
        {
            // The hand has to be within a pixel of the thing it asks for. The double click then
            // takes the thing, and the hand goes on to the next.
            Until(() => hand.Active && Vector2.Distance(At(Tile(thing)), UiCamera.ToScreen(hand.Position)) < 1, "The hand");
            // While something is left to take, the player can't close the box.
            Assert.False(Named("Close").Active);
            Click(At(Tile(thing)), times: 2);
        }
        Frame(60);
        Assert.False(hand.Active);
    }

    [Fact]
    public void The_lessons_hand_asks_for_nothing_that_does_not_fit()
    {
        var stage = StartStage();
        // Two vests leave no room for a third. The hand would ask for something impossible, and
        // the player could never get on.
        Carry("vest", "vest");
        stage.Use(stage.Put("box_crate", 0, 1.2f, ["vest"]));
        Until(() => Bag.IsOpen, "The box");
        Bag.WaitInitInventory();
        Until(() => Tile("vest").IsDiscovered, "The search");
        // The hand gets time to appear by mistake before its absence is checked.
        Frame(60);
        Assert.Equal((false, true), (Named("Lesson hand").Active, Named("Close").Active));
    }

    /// <summary>
    /// Looks only at direct children of the content, and finds hidden ones as well, so that a test
    /// can ask whether they are active. Single throws if the name is missing or appears twice.
    /// </summary>
    private static Node Named(string name) => Bag.Content.Children.Single(child => child.Name == name);

    [Fact]
    public void Who_is_hurt_has_his_hands_free_again()
    {
        OpenBox("ring");
        Until(() => Tile("ring").IsDiscovered, "The search");
        var list = Tile("ring").Node.InParents<ScrollArea>()!;
        Hold(At(Tile("ring")), At(Bag.GetInventoryViews()[0]));
        // While a tile is held, the list must not scroll along with the mouse.
        Assert.False(list.Vertical);
        SimulationEvents.Raise(new EventDamaged { DamageInfo = new() { Target = Q.Me, Value = 1 } });
        Frame(30);
        // The button comes up only after the bag has closed. By then the ring must not be in the
        // hand, or it would still fall into the backpack.
        LetGo();
        Assert.Equal((false, true), (Bag.IsOpen, list.Vertical));
        Assert.Null(InventoryHandler.Instance!.SelectedInventoryItemView);
        Assert.Empty(Carried);
    }

    /// <summary>A box closes when the player is too far away, or when a wall is in between: from there, the raid's rules give him nothing out of it.</summary>
    [Theory]
    [InlineData("steps back", true)]
    [InlineData("is pushed away", false)]
    [InlineData("stands round the corner", false)]
    public void A_box_stays_open_for_as_long_as_the_player_stands_before_it(string player, bool stays)
    {
        OpenBox("ring");
        var here = Q.FV.Ref<Transform3D>(Q.Me).Position;
        if (player == "stands round the corner")
        {
            var wall = Q.FV.Create();
            // The wall stands .7 ahead of the player, and the crate was put at 1.2, so the wall is
            // between them. The player himself has not moved.
            Q.FV.Set(wall, new Transform3D { Position = here + new FixedVector3(0, 1, Fixed.Ratio(7, 10)), Rotation = FixedQuaternion.Identity });
            Q.FV.Set(wall, new PhysicsCollider3D
            {
                Enabled = true, Layer = Layers.Walls, Shape = new() { Type = ColliderShape.Box, Extents = new(2, 1, Fixed.Ratio(1, 20)) },
            });
        }
        else Q.FV.Ref<Transform3D>(Q.Me).Position = here - new FixedVector3(0, 0, player == "steps back" ? 1 : 5);
        Frame(30);
        Assert.Equal(stays, Bag.IsOpen);
    }

    /// <summary>The player has no room for a weapon that he wants. It lies at his feet until there is room for it, and never exists twice.</summary>
    [Fact]
    public void Who_wants_a_weapon_and_has_no_room_is_shown_what_he_could_leave_for_it()
    {
        StartStage();
        // These four leave no room for a shotgun, although single cells may be free.
        Carry("plate", "vest", "smg", "pistol");
        Assert.True(Offer("shotgun"));
        Strike(Key.C);
        Frame(10);
        Assert.True(Screen<WeaponSwitchScreen>().IsOpen);
        // F chooses to make room: the comparison closes, and the bag opens with the shotgun in a
        // view of its own.
        Strike(Key.F);
        Frame(30);
        Assert.Equal((false, true), (Screen<WeaponSwitchScreen>().IsOpen, Bag.IsOpen));
        Assert.Equal("shotgun", Assert.Single(Bag.GetInventoryViews()[3].InventoryItemViews).Config.ItemId);

        // Both guns are dropped beside the panels. The shotgun then has to come into the backpack
        // by itself, without another key.
        Drag(Tile("smg"), new Vector2(30, 300));
        Drag(Tile("pistol"), new Vector2(30, 300));
        Until(() => Carried.Contains("shotgun"), "The shotgun in the backpack");
        Frame(30);
        // The exact list rules out a second shotgun, and the check after it makes sure that none
        // is left waiting.
        Assert.Equal(["plate", "shotgun", "vest"], Carried.Order());
        Assert.Null(Bag.NoSpaceLeftInventory);
    }

    [Fact]
    public void A_weapon_on_the_ground_changes_places_with_the_one_in_hand()
    {
        StartStage();
        var old = Worn(EquipmentSlotType.Weapon);
        Assert.True(Offer("shotgun"));
        Strike(Key.C);
        Frame(10);
        Strike(Key.G);
        Until(() => Worn(EquipmentSlotType.Weapon) == "shotgun", "The shotgun in hand");
        Frame(30);
        Assert.False(Screen<WeaponSwitchScreen>().IsOpen);
        // Collects what is in the backpack and what lies on the ground. Only the old weapon may be
        // there, and only once: a shotgun in this list would exist twice.
        var lying = new List<string?>(Carried);
        foreach (var pickable in Q.FV.Each<Pickable>()) lying.Add(ItemConfigs.ConfigOf(Q.FV.Ref<Pickable>(pickable).InventoryItem)!.ItemId);
        Assert.Equal([old], lying);
    }

    /// <summary>Drops the item at the player's feet, and waits until it is offered.</summary>
    private bool Offer(string id)
    {
        InventorySystem.Drop(Q.FV, Q.Me, ItemConfigs.Make(GameAssets.Find<ItemConfig>(id)));
        // Moves whatever can be picked up to the player, not only the new item. Tests that offer
        // something should therefore have nothing else lying around.
        foreach (var item in Q.FV.Each<Pickable>()) Q.FV.Ref<Transform3D>(item).Position = Q.FV.Ref<Transform3D>(Q.Me).Position;
        Until(() => InteractionPrompts.Instance!.CompareButton.IsShown, "The offer");
        // The offer must last. If it is gone again after 20 frames, the method returns false, and
        // the test fails at its start.
        Frame(20);
        return InteractionPrompts.Instance!.CompareButton.IsShown;
    }

    private void OpenBox(params string[] items)
    {
        var stage = StartStage();
        // The crate is put 1.2 ahead of the player and is used at once. The items are still hidden
        // when this method returns, so tests that take them have to wait for the search.
        stage.Use(stage.Put("box_crate", 0, 1.2f, items));
        Until(() => Bag.IsOpen, "The box");
        Frame(20);
    }

    private TestRaidSetup StartStage()
    {
        StartRaid();
        // These are 256 frames. The landing takes up to 170, so the player stands on the ground
        // before the stage is set up around him.
        Frame(64 * 4);
        var stage = new TestRaidSetup();
        Frame(64);
        return stage;
    }

    /// <summary>
    /// Puts the items into the backpack of the simulation in the given order, without a command and
    /// without a frame. It needs a running raid, so StartStage comes first.
    /// </summary>
    private static void Carry(params string[] ids)
    {
        foreach (var id in ids)
        {
            var item = ItemConfigs.Make(GameAssets.Find<ItemConfig>(id));
            // An item without room fails the test here, and not later with a backpack that holds
            // less than the test believes.
            Assert.True(Q.FV.Ref<Inventory>(Q.Me).AddWhole(Q.FV, ref item));
        }
    }
}
