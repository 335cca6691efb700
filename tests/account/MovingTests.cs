using Draskel.Trials.Moves;

namespace Draskel.Accounts.Tests;

/// <summary>At home the player wears a rifle, a vest and a bandage. In the stash lie an smg, a plate, pills and a runner, and in his backpack a grenade.</summary>
public sealed class MovingTests : IDisposable
{
    private readonly PlayedAccount _player = new(GameData.Assets) { Skills = new() { ArmorSlotUnlock = true, GearSlotUnlock = 1, QuickItemSlotUnlock = 2 } };

    public MovingTests()
    {
        Stash.Keep(new[] { "rifle", "vest", "bandage" }.Select(name => GameData.Item(name)));
        _player.Enter(Belongings.SessionKind.Home, 0);
        _player.Belongings.EquipBest(EquipmentSlotType.Weapon, EquipmentSlotType.Armor, EquipmentSlotType.Action1);
        _player.Step(3);
        Stash.Keep(new[] { "smg", "plate", "pills", "runner" }.Select(name => GameData.Item(name)));
        var grenade = GameData.Item("grenade");
        Assert.True(_player.Frame.Ref<Inventory>(_player.Character).AddWhole(_player.Frame, ref grenade));
    }

    private Stash Stash => _player.Belongings.Stash;

    public void Dispose() => _player.Dispose();

    /// <summary><c>onto</c>: where the player lets go of the item. This is a slot, another item or its corner, a free cell of the "stash" or the "backpack", or
    /// nothing at all.</summary>
    [Theory]
    [InlineData("smg", "Weapon", "Equipped RemoveEquipped EquipNew")]
    [InlineData("smg", "Armor", "Refused")]
    [InlineData("smg", "smg", "None")]
    [InlineData("smg", "backpack", "Moved AddNew")]
    [InlineData("smg", "", "Dropped DropNew")]
    [InlineData("pills", "Action2", "Equipped EquipNew")]
    [InlineData("pills", "bandage", "Equipped RemoveEquipped EquipNew")]
    [InlineData("runner", "Passive2", "Refused: Learn this under Skills")]
    [InlineData("rifle", "stash", "Refused: You must have a weapon equipped")]
    [InlineData("rifle", "smg", "Equipped RemoveEquipped EquipNew")]
    [InlineData("rifle", "corner of smg", "Equipped RemoveEquipped EquipNew")]
    [InlineData("vest", "stash", "Unequipped RemoveEquipped")]
    [InlineData("vest", "smg", "Refused")]                                     // another grid's kind
    [InlineData("vest", "backpack", "Unequipped Unequip")]
    [InlineData("vest", "", "Refused")]                                        // the headquarters stay tidy
    [InlineData("grenade", "backpack", "Moved Move")]
    [InlineData("grenade", "stash", "Moved Remove")]
    [InlineData("grenade", "Action1", "Equipped Equip")]
    [InlineData("grenade", "", "Dropped Drop")]
    public void Letting_go_of_a_thing(string thing, string onto, string means)
    {
        var (item, from) = Find(thing);
        var target = onto switch
        {
            "" => default,
            "backpack" => new ItemDropLocation(null, ItemPlace.In(_player.Character, 0, 1), null),
            "stash" => new ItemDropLocation(null, GridOf(item).At(0, 5), null),
            "corner of smg" => new ItemDropLocation(null, Find("smg").From, null),
            _ when Enum.TryParse<EquipmentSlotType>(onto, out var slot) => new ItemDropLocation(slot, null, null),
            _ when Find(onto).From is { Slot: { } slot } => new ItemDropLocation(slot, null, null),
            _ => new ItemDropLocation(null, Find(onto).From, Find(onto).From),
        };
        Assert.Equal(means, Describe(Rules.Release(item, from, target, isTurned: false, canDrop: true)));
    }

    /// <summary>What a double click on an item does while the stash is open.</summary>
    [Theory]
    [InlineData("smg", "Equipped RemoveEquipped EquipNew")]
    [InlineData("pills", "Equipped EquipNew")]                                  // the second slot of its kind is free
    [InlineData("grenade", "Equipped Equip")]
    [InlineData("runner", "Equipped EquipNew")]
    [InlineData("vest", "Unequipped RemoveEquipped")]
    [InlineData("rifle", "Refused: You must have a weapon equipped")]
    public void Sending_a_thing_to_where_it_belongs(string thing, string means)
    {
        var (item, from) = Find(thing);
        Assert.Equal(means, Describe(Rules.Transfer(item, from, LoadoutSlot.All.Select(slot => slot.Slot), [GridOf(item), ItemPlace.In(_player.Character)])));
    }

    /// <summary>The player wears a bandage in the first of two slots.</summary>
    [Theory]
    [InlineData(2, "", EquipmentSlotType.Action2)]
    [InlineData(1, "", EquipmentSlotType.Action1)]
    [InlineData(2, "filled", EquipmentSlotType.Action1)]
    [InlineData(2, "about to be filled", EquipmentSlotType.Action1)]
    public void A_free_slot_is_filled_before_anything_is_taken_off(int open, string second, EquipmentSlotType goesTo)
    {
        if (second != "") Put("pills", EquipmentSlotType.Action2, isDone: second == "filled");
        var rules = new MovingRules(GameData.Rules(), _player.Belongings.FrameAhead, _player.Character, new() { QuickItemSlotUnlock = (ushort)open });
        Assert.Equal(goesTo, rules.SlotFor(ItemType.QuickActionItem, LoadoutSlot.All.Select(slot => slot.Slot)));
    }

    [Fact]
    public void A_filled_second_slot_exchanges_what_is_dropped_on_it()
    {
        Put("pills", EquipmentSlotType.Action2);
        Stash.Keep([GameData.Item("heal_kit")]);
        Assert.Equal("Equipped RemoveEquipped EquipNew", Drop("heal_kit"));
        Assert.Equal("Equipped Equip", Drop("grenade"));

        string Drop(string name)
        {
            var (item, from) = Find(name);
            return Describe(Rules.Release(item, from, new(EquipmentSlotType.Action2, null, null), isTurned: false, canDrop: true));
        }
    }

    /// <summary>The heal kit is two cells high. The player has turned it, so that it fits into the last row.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_is_taken_off_lies_as_it_is_held(bool isForStash)
    {
        Stash.Keep([GameData.Item("heal_kit")]);
        Put("heal_kit", EquipmentSlotType.Action2);
        var (kit, from) = Find("heal_kit");
        var lastRow = isForStash ? GridOf(kit).At(1, Stash.ActionItemInventory.CurrentSize.Y - 1) : ItemPlace.In(_player.Character, 1, 2);
        var takeOff = Rules.Release(kit with { IsRotated = true }, from, new(null, lastRow, null), isTurned: true, canDrop: true);
        Assert.True(_player.Belongings.Execute(takeOff));
        _player.Step(3);

        var (packed, place) = Find("heal_kit");
        Assert.Equal((true, lastRow.X, lastRow.Y), ((bool)packed.IsRotated, place.X, place.Y));
    }

    /// <summary>A player can move the same item with two fingers at once. Only the first of these moves counts.</summary>
    [Fact]
    public void What_has_gone_meanwhile_is_not_moved_once_more()
    {
        var (smg, from) = Find("smg");
        ItemMoveResult[] moves = [Rules.Equip(smg, from, EquipmentSlotType.Weapon), Rules.Upgrade(smg, from), Rules.Scrap(smg, from)];
        Assert.True(_player.Belongings.Execute(moves[0]));
        _player.Step(3);
        Assert.All(moves, move => Assert.False(_player.Belongings.Execute(move)));
        Assert.Equal("rifle", GameData.Rules().ConfigOf(Assert.Single(Stash.WeaponInventory.InventoryItems))!.ItemId);
    }

    /// <summary>On a slow connection, the player has sent the last item before the session has moved the first.</summary>
    [Fact]
    public void Things_taken_out_of_a_box_in_a_row_all_get_a_place()
    {
        var box = OpenBox("ring", "statue", "ring");
        foreach (var item in ItemCounter.In(_player.Frame, box).ToArray())
            Assert.True(_player.Belongings.Execute(Rules.Send(item, ItemPlace.In(box, item.X, item.Y), [ItemPlace.In(_player.Character)])));
        _player.Step(4);
        Assert.Empty(ItemCounter.In(_player.Frame, box));
    }

    /// <summary>The backpack has just enough room. If the first ring were sent twice, it would seem to need two cells.</summary>
    [Fact]
    public void An_item_that_is_clicked_again_on_its_way_takes_no_room_from_the_others()
    {
        var box = OpenBox([.. Enumerable.Repeat("ring", 11)]);
        InventoryItem[] items = [.. ItemCounter.In(_player.Frame, box)];
        foreach (var item in items.Prepend(items[0]))
            _player.Belongings.Execute(Rules.Send(item, ItemPlace.In(box, item.X, item.Y), [ItemPlace.In(_player.Character)]));
        _player.Step(14);
        Assert.Empty(ItemCounter.In(_player.Frame, box));
    }

    /// <summary>The player still sees the old item in its slot.</summary>
    [Fact]
    public void What_is_thrown_away_while_its_successor_is_on_the_way_is_not_the_successor()
    {
        OpenBox();
        var (bandage, slot) = Find("bandage");
        var (grenade, place) = Find("grenade");
        Assert.True(_player.Belongings.Execute(Rules.Equip(grenade, place, EquipmentSlotType.Action1)));

        // A mere click takes the old item up and lets go of it where it was.
        Assert.Equal(MoveKind.None, Rules.Release(bandage, slot, new(EquipmentSlotType.Action1, null, null), isTurned: false, canDrop: true).Kind);
        Assert.True(_player.Belongings.Execute(Rules.Release(bandage, slot, default, isTurned: false, canDrop: true)));
        _player.Step(4);
        Assert.Equal(EquipmentSlotType.Action1, Find("grenade").From.Slot);
        Assert.DoesNotContain(ItemCounter.In(_player.Frame, _player.Character), item => item.InstanceId == bandage.InstanceId);
    }

    /// <summary>On a slow connection, the player moves the next items while the session hasn't moved the first ones yet. Chance fills box and backpack, and
    /// chooses the moves.</summary>
    [Fact]
    public void Quick_moves_lead_to_the_same_as_slow_ones()
    {
        for (var seed = 0; seed < 60; seed++)
        {
            using MovingTests patient = new(), hasty = new();
            Assert.Equal($"Seed {seed}: {patient.MoveAtRandom(new(seed), ticksBetween: 4)}", $"Seed {seed}: {hasty.MoveAtRandom(new(seed), ticksBetween: 0)}");
        }
    }

    [Fact]
    public void Clothes_are_never_scrapped()
    {
        Stash.Keep([GameData.Item("outfit_1"), GameData.Item("outfit_2")]);
        Put("outfit_1", EquipmentSlotType.Outfit);
        foreach (var name in new[] { "outfit_1", "outfit_2" })
            Assert.Equal("Refused: You can't scrap clothes", Describe(Rules.Scrap(Find(name).Item, Find(name).From)));
    }

    [Fact]
    public void A_long_gun_makes_room_for_a_short_one_wherever_it_fits()
    {
        Stash.Keep([GameData.Item("pistol_basic"), GameData.Item("sniper")]);
        Put("sniper", EquipmentSlotType.Weapon);
        var (smg, from) = Find("smg");
        Assert.Equal("Refused: What you wear doesn't fit there. \"Equip\" finds it a place", Describe(Rules.Equip(smg, from, EquipmentSlotType.Weapon)));

        Put("smg", EquipmentSlotType.Weapon);
        Assert.Equal(EquipmentSlotType.Weapon, Find("smg").From.Slot);
        Assert.Equal(3, Stash.WeaponInventory.InventoryItems.Count);
        Assert.Empty(Stash.Overflow.InventoryItems);
    }

    /// <summary>The raid is won, but the player isn't at home yet. Items that find no place wait for room.</summary>
    [Theory]
    [InlineData("smg", EquipmentSlotType.Weapon, "smg")]
    [InlineData("runner", EquipmentSlotType.Passive1, "rifle")]
    public void What_is_put_on_during_the_way_home_is_worn_there(string name, EquipmentSlotType slot, string weapon)
    {
        _player.Enter(Belongings.SessionKind.Raid, 0);
        _player.Step(3);
        var before = Everything();
        _player.Settle(RaidEnd.Won);

        var (item, place) = Find(name);
        Assert.True(_player.Belongings.Execute(Rules.Equip(item, place, slot, isAnywhere: true)));
        _player.Step(3);
        _player.Enter(Belongings.SessionKind.Home, 0);
        _player.Step(3);
        Assert.Equal(before, Everything());
        Assert.Equal((slot, EquipmentSlotType.Weapon), (Find(name).From.Slot, Find(weapon).From.Slot));

        string Everything() => string.Join(' ', _player.Belongings.Stash.Items
            .Concat(LoadoutSlot.All.Select(worn => EquipmentSlots.ItemOf(_player.Frame, _player.Character, worn.Slot)))
            .Concat(ItemCounter.In(_player.Frame, _player.Character)).Select(thing => GameData.Rules().ConfigOf(thing)?.ItemId).OfType<string>().Order());
    }

    /// <summary>Lets the player look into a box in a raid.</summary>
    private EntityHandle OpenBox(params string[] names)
    {
        _player.Enter(Belongings.SessionKind.Raid, 0);
        var box = _player.Frame.SpawnAt(AssetGuid.Of("box_crate"), new FixedVector3(0, 0, 2), 0);
        _player.Frame.Ref<Container>(box).OpeningTimer = 0;
        foreach (var name in names)
        {
            var item = GameData.Item(name);
            Assert.True(_player.Frame.Ref<Inventory>(box).AddWhole(_player.Frame, ref item));
        }

        _player.Frame.Global.Playing = true;
        _player.Send(new InteractCommand { Interactable = box });
        _player.Step(3);
        return box;
    }

    /// <summary>Moves two to five items, each of them once, and waits for some ticks after each. Returns the moves, and where everything is in the end.</summary>
    private string MoveAtRandom(Random dice, int ticksBetween)
    {
        string[] kinds = ["ring", "statue", "smg", "pistol", "shotgun", "vest", "plate", "grenade", "bandage", "pills", "heal_kit", "runner", "coin"];
        var (box, me) = (OpenBox(), _player.Character);
        for (var i = 0; i < 8; i++)
        {
            var item = GameData.Item(kinds[dice.Next(kinds.Length)]);
            _player.Frame.Ref<Inventory>(dice.Next(3) > 0 ? box : me).AddWhole(_player.Frame, ref item);
        }

        var moves = new List<string>();
        EquipmentSlotType[] slots = [.. LoadoutSlot.All.Select(slot => slot.Slot)];
        foreach (var (item, from) in Everything(_player.Frame).OrderBy(_ => dice.Next()).Take(dice.Next(2, 6)).ToArray())
        {
            var kind = dice.Next(5);

            // Skips an item that an earlier move sends elsewhere: a player who waits sees it there, and one who doesn't wait still sees it here.
            if (!Everything(_player.Belongings.FrameAhead).Any(now => now.Item.InstanceId == item.InstanceId && now.Place.Slot == from.Slot && now.Place.Owner == from.Owner)) continue;
            ItemPlace[] grids = [ItemPlace.In(me), ItemPlace.In(box)];
            var move = kind switch
            {
                0 => Rules.Drop(item, from),
                1 => Rules.Transfer(item, from, [], grids),
                2 when from.Slot == null => Rules.Send(item, from, grids),
                _ => Rules.Transfer(item, from, slots, grids),
            };
            _player.Belongings.Execute(move);
            _player.Step(ticksBetween);
            moves.Add($"{NameOf(item)} {Describe(move)}");
        }

        _player.Step(12);
        return $"{string.Join(", ", moves)}. {string.Join(' ', Everything(_player.Frame).Select(now => $"{NameOf(now.Item)}={NameOfPlace(now.Place)}").Order())}";

        string NameOf(InventoryItem item) => GameData.Rules().ConfigOf(item)!.ItemId;
        string NameOfPlace(ItemPlace place) => place.Slot?.ToString() ?? (place.Owner == me ? "backpack" : "box");

        IEnumerable<(InventoryItem Item, ItemPlace Place)> Everything(Frame frame) =>
        [
            .. slots.Select(slot => (Item: EquipmentSlots.ItemOf(frame, me, slot), ItemPlace.Worn(me, slot))).Where(worn => !worn.Item.IsNull()),
            .. new[] { me, box }.SelectMany(grid => ItemCounter.In(frame, grid).Select(item => (item, ItemPlace.In(grid, item.X, item.Y)))),
        ];
    }

    private MovingRules Rules => new(GameData.Rules(), _player.Belongings.FrameAhead, _player.Character, _player.Skills)
    {
        Won = _player.Belongings.Won, IsInRaid = !_player.Frame.RuntimeConfig.IsLobby,
    };

    private void Put(string name, EquipmentSlotType slot, bool isDone = true)
    {
        var (item, place) = Find(name);
        Assert.True(_player.Belongings.Execute(Rules.Equip(item, place, slot, isAnywhere: true)));
        if (isDone) _player.Step(3);
    }

    private static string Describe(ItemMoveResult move) =>
        string.Join(' ', [$"{move.Kind}{(move.Reason == "" ? "" : $": {move.Reason}")}",
            .. move.Commands.Select(command => command.GetType().Name.Replace("InventoryItemCommand", "").Replace("ItemCommand", ""))]);

    private ItemPlace GridOf(InventoryItem item) => ItemPlace.In(Stash.GetInventory(item.Type)!) with { Accepts = [item.Type] };

    private (InventoryItem Item, ItemPlace From) Find(string name)
    {
        foreach (var slot in LoadoutSlot.All)
        {
            var worn = EquipmentSlots.ItemOf(_player.Frame, _player.Character, slot.Slot);
            if (IsIt(worn)) return (worn, ItemPlace.Worn(_player.Character, slot.Slot));
        }

        if (Stash.Items.FirstOrDefault(IsIt) is { StackSize: > 0 } owned) return (owned, GridOf(owned).At(owned.X, owned.Y));
        var carried = ItemCounter.In(_player.Frame, _player.Character).First(IsIt);
        return (carried, ItemPlace.In(_player.Character, carried.X, carried.Y));

        bool IsIt(InventoryItem item) => GameData.Rules().ConfigOf(item)?.ItemId == name;
    }
}
