namespace Draskel.Simulation.Tests;

/// <summary>Things are dragged about a backpack of four columns and three rows. r: ring, w: watch, s: statue (two high), c: crown (two wide), p: painting (two
/// high and two wide).</summary>
public sealed class BackpackTests
{
    private static readonly Dictionary<char, string> Names =
        new() { ['r'] = "ring", ['w'] = "watch", ['s'] = "statue", ['c'] = "crown", ['p'] = "painting" };

    [Theory]
    [InlineData("s... s... ....", 0, 1, false, ".... s... s...")]  // over its own old place
    [InlineData("s... s... ....", 0, 0, true, "ss.. .... ....")]
    [InlineData("sr.. s... ....", 0, 0, true, null)]               // no room to turn
    [InlineData("r.w. .... ....", 2, 0, false, "w.r. .... ....")]  // both change places
    [InlineData("ccr. .... ....", 2, 0, false, "r.cc .... ....")]
    [InlineData("rcc. .... ....", 1, 0, false, null)]              // they would overlap
    [InlineData("r.cc .... ....", 3, 0, false, null)]              // the other item's first cell has to be named
    [InlineData("pp.. pp.. ....", 3, 0, false, null)]
    [InlineData("pp.. pp.. ....", -1, 0, false, null)]
    [InlineData("pp.. pp.. ....", 65536, 1, false, null)]
    public void The_first_item_moves_or_all_stays(string before, int x, int y, bool turned, string? after)
    {
        using var yard = new Yard();
        var first = Lay(yard, before);
        yard.Send(new MoveInventoryItemCommand
        {
            SourceInventory = yard.Ann, TargetInventory = yard.Ann, InstanceId = first, EndX = x, EndY = y, WantRotation = turned,
        });
        Assert.Equal(after ?? before, Draw(yard));
        Assert.Equal(after == null, yard.Raised<EventInventoryItemMovedFailed>().Any());
    }

    [Theory]
    [InlineData("r... .... ....", "watch", 3, 2, false, "r... .... ...w")]
    [InlineData("r... .... ....", "statue", 2, 2, true, "r... .... ..ss")]
    [InlineData("r... .... ...r", "watch", 3, 2, false, "rw.. .... ...r")]   // another item lies there by now
    [InlineData("r... .... ...r", "statue", 2, 2, true, "rss. .... ...r")]
    [InlineData("r... .... ....", "watch", 4, -1, false, "rw.. .... ....")]
    public void What_comes_from_the_stash_lies_where_it_was_put(string before, string item, int x, int y, bool turned, string after)
    {
        using var yard = new Yard().AtHome();
        Lay(yard, before);
        var added = yard.Item(item) with { IsRotated = turned };
        yard.Send(new AddNewInventoryItemCommand { Owner = yard.Ann, InventoryItem = added, X = x, Y = y });
        Assert.Equal(after, Draw(yard));
    }

    /// <summary>A machete is three cells high, and is offered to the player, who then asks for it. A statue is two cells high, and is taken at once.</summary>
    [Theory]
    [InlineData("ssss ssss ....", "machete", "ssss ssss mmm.")]
    [InlineData("ssss ssss r...", "statue", "ssss ssss rss.")]
    [InlineData("ssss ssss r.r.", "statue", null)]
    public void What_lies_on_the_ground_is_turned_if_it_fits_no_other_way(string before, string item, string? after)
    {
        using var yard = new Yard();
        Lay(yard, before);
        var thing = yard.Drop(yard.Bob, item).Wait(1).Pickables()[0];
        yard.Frame.Place(yard.Ann, yard.Frame.Ref<Transform3D>(thing).Position, FixedQuaternion.Identity);
        yard.Wait(Fixed.Ratio(1, 60)).Send(new TryPickUpAndLootCommand { PickableEntity = thing, PlayerEntity = yard.Ann });

        Assert.Equal((after ?? before, after == null), (Draw(yard), yard.Frame.TryGet(thing, out Pickable left)));
        Assert.False(left.InventoryItem.IsRotated); // the item on the ground isn't turned
    }

    [Theory]
    [InlineData(10, 980, 0, 990)]
    [InlineData(30, 980, 11, 999)]
    [InlineData(30, 999, 30, 999)]
    public void A_stack_fills_another_one_up(int dragged, int there, int left, int full)
    {
        using var yard = new Yard();
        var box = yard.OpenBox();
        var (from, to) = (yard.Put(box, "coin", dragged), yard.Put(yard.Ann, "coin", there));
        yard.Send(new MoveInventoryItemCommand { SourceInventory = box, TargetInventory = yard.Ann, InstanceId = from.InstanceId });
        Assert.Equal((left, full), (Units(box, from), Units(yard.Ann, to)));

        int Units(EntityHandle grid, InventoryItem item) => yard.Frame.Ref<Inventory>(grid).GetItem(yard.Frame, item.InstanceId).StackSize;
    }

    /// <summary>The backpack is full. If the player puts on another weapon or outfit, the old one falls to the ground. Items in other slots can't be
    /// exchanged.</summary>
    [Theory]
    [InlineData("sniper", EquipmentSlotType.Weapon, "sniper", "rifle")]
    [InlineData("plate", EquipmentSlotType.Armor, "vest", "")]
    [InlineData("ring", EquipmentSlotType.Weapon, "rifle", "")]
    public void With_a_full_backpack_the_old_thing_falls_or_stays_on(string item, EquipmentSlotType slot, string worn, string fallen)
    {
        using var yard = new Yard();
        yard.Wear<ArmorSlot>(yard.Ann, "vest");
        for (var i = 0; i < 12; i++) yard.Put(yard.Ann, "ring");
        var box = yard.OpenBox();
        var id = yard.Put(box, item).InstanceId;

        yard.Send(new EquipInventoryItemCommand { Owner = yard.Ann, SourceInventory = box, InstanceId = id, SlotType = slot });
        var now = slot == EquipmentSlotType.Weapon ? yard.Worn<WeaponSlot>(yard.Ann) : yard.Worn<ArmorSlot>(yard.Ann);
        Assert.Equal(worn, yard.NameOf(now));
        Assert.Equal(fallen, string.Join(",", yard.OnTheGround()));
        Assert.Equal(worn == item ? [] : [item], yard.In(box));
    }

    [Fact]
    public void Other_players_things_are_out_of_reach_and_ids_are_never_shared()
    {
        using var yard = new Yard().AtHome();
        var ring = yard.Put(yard.Bob, "ring");
        yard.Send(new DropInventoryItemCommand { SourceInventory = yard.Bob, InstanceId = ring.InstanceId });
        yard.Send(new MoveInventoryItemCommand { SourceInventory = yard.Bob, TargetInventory = yard.Ann, InstanceId = ring.InstanceId });
        Assert.Equal(["ring"], yard.In(yard.Bob));
        Assert.Empty(yard.In(yard.Ann));

        // Ann takes a watch out of her stash that has the same id as bob's ring. The watch has to get another id.
        var watch = yard.Item("watch") with { InstanceId = ring.InstanceId };
        yard.Send(new AddNewInventoryItemCommand { Owner = yard.Ann, InventoryItem = watch });
        Assert.Equal(["watch"], yard.In(yard.Ann));
        Assert.True(yard.Frame.Ref<Inventory>(yard.Ann).GetItem(yard.Frame, ring.InstanceId).IsNull());
    }

    /// <summary>A command moves items into or out of a grid only if this is the sender's own, or a box that he has open.</summary>
    [Theory]
    [InlineData("backpack", true)]
    [InlineData("pocket", true)]
    [InlineData("open box", true)]
    [InlineData("box", false)]
    [InlineData("bob's open box", false)]
    [InlineData("bob's backpack", false)]
    [InlineData("bob's pocket", false)]
    [InlineData("enemy", false)]
    public void Orders_reach_the_own_grids_and_the_open_box(string name, bool isReached)
    {
        using var yard = new Yard().AtHome();
        var grid = name switch
        {
            "backpack" => yard.Ann,
            "pocket" => yard.Frame.Ref<PlayerCharacter>(yard.Ann).PocketSlots,
            "open box" => yard.OpenBox(),
            "bob's open box" => yard.OpenBox(slot: 1),
            "bob's backpack" => yard.Bob,
            "bob's pocket" => yard.Frame.Ref<PlayerCharacter>(yard.Bob).PocketSlots,
            "enemy" => yard.Place("boss_brute", 30, 0),
            _ => yard.Place("box_crate", -2, 0),
        };
        var (coins, watch) = (yard.Put(grid, "coin", 20), yard.Put(grid, "watch"));
        yard.Send(new RemoveInventoryItemCommand { Owner = grid, InstanceId = coins.InstanceId });
        yard.Send(new AddNewInventoryItemCommand { Owner = grid, InventoryItem = yard.Item("ring") });
        Assert.Equal(isReached ? ["watch", "ring"] : ["coin", "watch"], yard.In(grid));

        yard.Send(new DropInventoryItemCommand { SourceInventory = grid, InstanceId = watch.InstanceId });
        Assert.Equal(isReached ? ["watch"] : [], yard.OnTheGround());
    }

    /// <summary>Players who are dead or aboard their helicopter can't drop items. Their items already count as lost or brought home, and other players mustn't
    /// find them as well.</summary>
    [Theory]
    [InlineData("alive", 2)]
    [InlineData("aboard", 0)]
    [InlineData("dead", 0)]
    public void The_dead_and_those_aboard_throw_nothing_out(string state, int thrown)
    {
        using var yard = new Yard();
        var ring = yard.Put(yard.Ann, "ring");
        if (state == "aboard") yard.Frame.Ref<PlayerCharacter>(yard.Ann).Extracted = true;
        if (state == "dead") yard.Health(yard.Ann).IsDead = true;
        yard.Send(new DropInventoryItemCommand { SourceInventory = yard.Ann, InstanceId = ring.InstanceId });
        yard.Send(new DropSlotInventoryItemCommand { Owner = yard.Ann, SlotType = EquipmentSlotType.Weapon });
        Assert.Equal(thrown, yard.OnTheGround().Count());
    }

    /// <summary>A modified client may try to delete its player's items before he dies, or items in boxes, so that other players don't get them. The raid has to
    /// refuse this.</summary>
    [Fact]
    public void Nobody_makes_loot_vanish()
    {
        using var yard = new Yard();
        var box = yard.OpenBox();
        var (ring, card) = (yard.Put(yard.Ann, "ring"), yard.Put(box, "keycard"));
        yard.Send(new RemoveInventoryItemCommand { Owner = box, InstanceId = card.InstanceId });
        yard.Send(new RemoveInventoryItemCommand { Owner = yard.Ann, InstanceId = ring.InstanceId });
        yard.Send(new RemoveEquippedItemCommand { Owner = yard.Ann, SlotType = EquipmentSlotType.Weapon });
        yard.Send(new UnequipInventoryItemCommand { Owner = yard.Ann, SlotType = EquipmentSlotType.Weapon });
        Assert.Contains("keycard", yard.In(box));
        Assert.Contains("ring", yard.In(yard.Ann));
        Assert.Equal("rifle", yard.NameOf(yard.Worn<WeaponSlot>(yard.Ann)));

        // Ann's items are at home already once she is aboard, so the raid may remove them.
        yard.Frame.Ref<PlayerCharacter>(yard.Ann).Extracted = true;
        yard.Send(new RemoveInventoryItemCommand { Owner = yard.Ann, InstanceId = ring.InstanceId });
        Assert.DoesNotContain("ring", yard.In(yard.Ann));
    }

    [Fact]
    public void A_pocket_leaves_the_raid_with_its_owner()
    {
        using var yard = new Yard();
        var pocket = yard.Frame.Ref<PlayerCharacter>(yard.Bob).PocketSlots;
        yard.Put(pocket, "ring");
        yard.Leave(1);
        Assert.False(yard.Frame.Exists(pocket));
        Assert.True(yard.Frame.Exists(yard.Frame.Ref<PlayerCharacter>(yard.Ann).PocketSlots));
    }

    /// <summary>Fills ann's backpack as drawn. Returns the id of its first item.</summary>
    private static int Lay(Yard yard, string layout)
    {
        var rows = layout.Split(' ');
        for (var y = 0; y < 3; y++)
        {
            for (var x = 0; x < 4; x++)
            {
                if (!Names.TryGetValue(rows[y][x], out var name) || Draw(yard).Split(' ')[y][x] != '.') continue;
                var item = yard.Item(name);
                Assert.True(yard.Frame.Ref<Inventory>(yard.Ann).TryAddItemAtPosition(yard.Frame, ref item, x, y));
            }
        }

        Assert.Equal(layout, Draw(yard));
        return yard.Frame.Heap.List(yard.Frame.Ref<Inventory>(yard.Ann).InventoryItems)[0].InstanceId;
    }

    private static string Draw(Yard yard)
    {
        ref var inventory = ref yard.Frame.Ref<Inventory>(yard.Ann);
        var items = yard.In(yard.Ann);
        using var grid = InventoryHelper.CreateInventoryItemGrid(yard.Frame, inventory);
        var text = "";
        for (var y = 0; y < grid.Height; y++)
        {
            if (y > 0) text += ' ';
            for (var x = 0; x < grid.Width; x++) text += grid[x, y] == ItemGrid.Nothing ? '.' : items[grid[x, y]][0];
        }

        return text;
    }
}
