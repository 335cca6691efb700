/*
 * Plays the quick action slots of the controls in a running raid, from the press of a key, button
 * or stick to the charges and the cooldown that the slot then shows. Each test begins with Land,
 * which starts the raid, clears the ground and records the input of each tick in Ticks. Equip and
 * EmptyBackpack then decide what the slots hold, or Fill puts an item straight into the first
 * slot. The checks read the slot itself, and Ticks where an item changes how the player walks or
 * shoots.
 */
using System.Numerics;

namespace Draskel.Client.Tests;

/// <summary>The player starts with a bandage in the first slot.</summary>
public sealed class QuickItemTests : SteeredTest
{
    private static QuickActionSlot First => Controls.Slot1;

    [Fact]
    public void A_slot_counts_charges_and_cooldown_and_is_empty_after_the_last_use()
    {
        Land();
        Equip("pills", EquipmentSlotType.Action1);
        Equip("bandage", EquipmentSlotType.Action2);
        // This comes after both Equip calls, so that whatever they may have moved into the
        // backpack is gone as well.
        EmptyBackpack();
        var used = new List<string>();
        Controls.OnQuickActionItemUsedEvent.Subscribe(this, item => used.Add(item.ItemId));
        Assert.Equal(("pills", 2), (First.Item?.ItemId, First.Charges));

        Hurt();
        Click(First.Button);
        Until(() => used.Count == 1, "The first pill");
        Assert.Equal(1, First.Charges);
        Assert.InRange(First.Cooldown, .5f, 1);
        Until(() => First.Cooldown == 0, "The end of the cooldown");

        Hurt();
        Strike(Key.D1);
        Until(() => used.Count == 2, "The second pill");
        // The wait gives a third use time to show up. The list below must still hold just two.
        Frame(128);
        Assert.Equal(["pills", "pills"], used);
        Assert.False(First.Stick.Node.Active);
        // The second slot keeps its bandage: nothing moves up into the emptied first one.
        Assert.Equal("bandage", Controls.Slot2.Item?.ItemId);
    }

    [Fact]
    public void A_cloak_is_seen_in_its_slot_until_its_last_use_is_over()
    {
        Land();
        Equip("cloak", EquipmentSlotType.Action1);
        EmptyBackpack();
        // The cloak has two charges, and one is taken as soon as a use begins: the slot shows 1
        // during the first use and 0 during the second. At 0 the item must still be there, because
        // it is in use.
        for (var left = 1; left >= 0; left--)
        {
            Strike(Key.D1);
            Frame(60);
            Assert.Equal(("cloak", left, true), (First.Item?.ItemId, First.Charges, First.IsInUse));
            Until(() => !First.IsInUse, "The end of the cloak");
        }

        Frame(3);
        Assert.Null(First.Item);
    }

    [Fact]
    public void A_bandage_stops_who_walks_until_he_walks_anew_which_breaks_it_off()
    {
        Land();
        Hurt();
        Input.Keys.Add(Key.D);
        Strike(Key.D1);
        Frame(40);
        // D is still held down here, yet the tick has no direction.
        Assert.Equal((true, default), (First.IsInUse, Ticks[^1].MoveDirection));

        Input.Keys.Clear();
        Frame();
        Strike(Key.D);
        // Breaking off costs nothing: both charges are left, and there is no cooldown.
        Assert.Equal((false, 0, 2), (First.IsInUse, First.Cooldown, First.Charges));
    }

    [Fact]
    public void Who_presses_an_items_key_in_the_middle_of_a_burst_uses_it_and_shoots_on()
    {
        Land();
        Hurt();
        (Input.Mouse, Input.LeftButton) = (new(640, 560), true);
        Frame(30);
        Assert.True(Ticks[^1].FireButton.IsDown);

        Strike(Key.D1);
        Frame(40);
        // The left button is held all the time. Only the bandage keeps the fire button up, and
        // shooting goes on afterwards without a new click.
        Assert.Equal((true, false), (First.IsInUse, Ticks[^1].FireButton.IsDown));
        Until(() => !First.IsInUse, "The end of the bandage");
        Frame(30);
        Assert.Equal((1, true), (First.Charges, Ticks[^1].FireButton.IsDown));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Items_make_room_for_a_thumb_that_aims_and_stay_in_sight_of_whoever_shoots_with_the_mouse(bool byFinger)
    {
        Land();
        if (byFinger)
        {
            var stick = PixelOf(Controls.AimJoystick);
            foreach (var pixels in (float[])[0, 40, 90]) Touch(stick + new Vector2(pixels, 0));
        }
        else
        {
            (Input.Mouse, Input.LeftButton) = (new(640, 560), true);
            Frame(30);
        }
        Frame(2);
        // The stick is pushed in both cases, so it is the finger, and not the aiming, that hides
        // the slot.
        Assert.Equal((true, !byFinger), (Controls.AimJoystick.Input != Vector2.Zero, First.Node.ActiveInTree));
    }

    [Fact]
    public void A_dropped_item_leaves_its_slot()
    {
        Land();
        Equip("smoke", EquipmentSlotType.Action2);
        EmptyBackpack();
        Assert.Equal("smoke", Controls.Slot2.Item?.ItemId);
        Send(new DropSlotInventoryItemCommand { Owner = Q.Me, SlotType = EquipmentSlotType.Action2 });
        Assert.Equal(("bandage", null), (First.Item?.ItemId, Controls.Slot2.Item));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_item_that_is_dragged_tells_once_when_aiming_begins_and_once_when_it_ends(bool byFinger)
    {
        Land();
        // The item goes straight into the slot, without a command to the simulation.
        First.Fill(new() { Name = "grenade", Behaviour = QuickActionItemBehaviour.DragAndRelease, MaxRange = 4 });
        var told = new List<string>();
        LocalInput.OnStartedAimingWithQuickActionItem.Subscribe(First, () => told.Add("start"));
        LocalInput.OnStoppedAimingWithQuickActionItem.Subscribe(First, () => told.Add("stop"));

        var slot = PixelOf(First);
        Input.Mouse = new(200, 540);
        if (!byFinger) Input.Keys.Add(Key.D1);
        // The finger goes back from 20 to 10 pixels and rests at 200: neither may tell of a second
        // start. With the key, the offsets only count frames, and the mouse gives the direction.
        foreach (var pixels in (float[])[0, 20, 10, 60, 200, 200])
            if (byFinger) Touch(slot - new Vector2(pixels, 0));
            else Frame();
        Assert.Equal(-1, First.Stick.Direction.X, .05f);
        Assert.False(Ticks[^1].QuickActionButton1.IsDown);

        Input.Keys.Clear();
        Touch();
        Frame(2);
        Assert.Equal(["start", "stop"], told);
        Assert.True(First.Button.Enabled);
    }

    /// <summary>Without the right stick, items lie in the corner, and the first touch brings them back up.</summary>
    [Fact]
    public void An_item_stays_under_the_finger_that_aims_it_until_the_finger_is_lifted()
    {
        Prefs.Set("walks_with_keys", 1);
        Land();
        First.Fill(new() { Name = "grenade", Behaviour = QuickActionItemBehaviour.DragAndRelease, MaxRange = 4 });
        Frame(30);
        var slot = PixelOf(First);
        for (var frames = 0; frames < 30; frames++) Touch(slot - new Vector2(60, 0));
        // The offsets still count from where the slot lay before the touch. If it moved away from
        // under the finger, the direction would no longer point straight to the left.
        foreach (var pixels in (float[])[100, 200]) Touch(slot - new Vector2(pixels, 0));
        Assert.Equal(-1, First.Stick.Direction.X, .05f);

        Touch();
        Frame(30);
        // Pixels count upwards, so the slot now lies more than 200 pixels higher than in its
        // corner.
        Assert.True(PixelOf(First).Y > slot.Y + 200);
    }

    private static void Hurt() => Q.FP.Ref<Health>(Q.Me).CurrentValue = 10;

    /// <summary>Empties the player's backpack, from which an empty slot would be filled again.</summary>
    private static void EmptyBackpack() => Q.FP.Heap.List(Q.FP.Ref<Inventory>(Q.Me).InventoryItems).Clear();

    private void Equip(string id, EquipmentSlotType slot) =>
        Send(new EquipNewInventoryItemCommand { Owner = Q.Me, SlotType = slot, InventoryItem = Item(id) });
}
