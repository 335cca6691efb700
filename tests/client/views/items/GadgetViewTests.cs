/*
 * Sends simulation events or changes item state, then checks what the player's views show and
 * play. Most tests equip an item, raise events through Tell, let frames pass where timing matters,
 * and look for sounds, effects or scene nodes. Slot numbers in events start at 1 and have to match
 * the slot the item was equipped in. Frames count as 1/64 of a second.
 */
namespace Draskel.Client.Tests;

public class GadgetViewTests : ItemTest
{
    [Fact]
    public void Each_slot_answers_its_own_events_only()
    {
        Equip("smoke", EquipmentSlotType.Action1);
        Equip("pills", EquipmentSlotType.Action2);
        Equip("scouter", EquipmentSlotType.Passive2);
        // Only this event fits: the next one has another owner, and the third names passive slot 1
        // while the scouter sits in slot 2.
        Tell(new EventQuickActionItemAnticipation { Owner = Q.Me, SlotIndex = 2, Config = AssetGuid.Of("pills") });
        Tell(new EventQuickActionItemUsed { Owner = Stranger, SlotIndex = 1 });
        Tell(new EventPassiveItemTriggered { Owner = Q.Me, SlotIndex = 1 });
        Assert.Equal(["pills"], Heard());

        Tell(new EventQuickActionItemUsed { Owner = Q.Me, SlotIndex = 1 });
        Tell(new EventPassiveItemTriggered { Owner = Q.Me, SlotIndex = 2 });
        // The earlier "pills" is absent here, so Heard gives only what was played since it was
        // last asked.
        Assert.Equal(["gadget.smoke", "gadget.ping"], Heard());
    }

    [Theory]
    [InlineData("used")]
    [InlineData("cancelled")]
    [InlineData("lost")]
    public void A_grenade_is_in_the_off_hand_from_the_wind_up_until_it_is(string end)
    {
        Equip("grenade", EquipmentSlotType.Action1);
        var hand = Me.CharacterView.IKController.GetIKSetting(IKGoal.LeftHand)!.Bone;
        // The wind-up is told twice, and Single below proves that the second does not put another
        // grenade in the hand.
        for (var i = 0; i < 2; i++)
            Tell(new EventQuickActionItemAnticipation { Owner = Q.Me, SlotIndex = 1, Config = AssetGuid.Of("grenade") });
        Assert.Same(Mesh.Of("grenade"), hand.AllInChildren<Renderer>().Single().Mesh);

        // In the "lost" case no event ends the throw; replacing the item in the slot has to empty
        // the hand by itself.
        if (end == "used") Tell(new EventQuickActionItemUsed { Owner = Q.Me, SlotIndex = 1 });
        else if (end == "cancelled") Tell(new EventQuickActionItemCancelled { Owner = Q.Me, SlotIndex = 1 });
        else Equip("smoke", EquipmentSlotType.Action1);
        Assert.Empty(hand.AllInChildren<Renderer>());
    }

    [Fact]
    public void A_bandages_circle_closes_in_the_time_of_its_healing_and_goes_with_it()
    {
        Equip("bandage", EquipmentSlotType.Action1);
        var bandage = AssetGuid.Of("bandage");
        Tell(new EventQuickActionItemActivated { Owner = Q.Me, SlotIndex = 1, Config = bandage });
        Tell(new EventQuickActionItemUsed { Owner = Q.Me, SlotIndex = 1, Config = bandage });
        // 80 frames are 1.25 seconds, so a half-filled circle means a healing time of about 2.5
        // seconds.
        Frame(80);
        Assert.Equal(.5f, Scenes.Find<ChannelingCircle>()!.Fill, .02f);

        Tell(new EventQuickActionItemUsedOverTime { Owner = Q.Me, SlotIndex = 1, Config = bandage });
        Tell(new EventQuickActionItemDeactivated { Owner = Q.Me, SlotIndex = 1, Config = bandage });
        Assert.Null(Scenes.Find<ChannelingCircle>());
        Assert.Single(Playing(GadgetLooks.Healed));
        Assert.Equal(["bandage", "heal"], Heard());
    }

    /// <summary>
    /// The text depends on health still missing, not on the item alone: the same kit is reported at
    /// 40 missing and passed over at 0.
    /// </summary>
    [Theory]
    [InlineData("bandage", 40, true)]
    [InlineData("heal_kit", 40, true)]
    [InlineData("heal_kit", 0, false)] // it has done its work
    public void Whoever_is_hit_while_he_heals_reads_that_it_has_ended(string item, int missing, bool isTold)
    {
        Equip(item, EquipmentSlotType.Action1);
        Frame(128);
        // Taken by ref, so the assignment changes the component in the simulation and not a copy.
        // It comes just before the event, with no frame between them to alter the health.
        ref var health = ref Q.FP.Ref<Health>(Q.Me);
        health.CurrentValue = health.GetMaxHealth(Q.FP, Q.Me) - missing;
        Tell(new EventQuickActionItemCancelled { Owner = Q.Me, SlotIndex = 1, Config = AssetGuid.Of(item) });
        Frame(2);
        Assert.Equal(isTold, Scenes.FindAll<FloatingText>().Any(static text => text.Top == "Healing canceled"));
    }

    [Fact]
    public void Whoever_tries_to_heal_again_and_again_under_fire_reads_once_that_it_has_ended()
    {
        Equip("bandage", EquipmentSlotType.Action1);
        Frame(128);
        // The three cancellations fall within 24 frames, under half a second, and may leave only
        // one active text.
        for (var i = 0; i < 3; i++)
        {
            Tell(new EventQuickActionItemCancelled { Owner = Q.Me, SlotIndex = 1, Config = AssetGuid.Of("bandage") });
            Frame(8);
        }
        Assert.Single(Scenes.FindAll<FloatingText>(), static text => text is { Top: "Healing canceled", Node: { Active: true, Name: "Floating text" } });
    }

    [Fact]
    public void The_last_pill_is_seen_working_when_its_jar_is_gone()
    {
        Equip("pills", EquipmentSlotType.Action1);
        Tell(new EventQuickActionItemUsed { Owner = Q.Me, SlotIndex = 1 });
        // Putting smoke in the slot takes the pills away, yet the effect has to last two more
        // seconds, until the event that ends the healing.
        Equip("smoke", EquipmentSlotType.Action1);
        Frame(128);
        Assert.Single(Playing(EffectLooks.Healing));
        Tell(new EventHealingOverTimeEnded { Entity = Q.Me });
        Assert.Empty(Playing(EffectLooks.Healing));
    }

    /// <summary>The mark shows players where and when the missile strikes.</summary>
    [Fact]
    public void Each_missile_has_a_mark_that_is_as_wide_as_its_blast_and_full_when_it_strikes()
    {
        Equip("spawner", EquipmentSlotType.Passive1);
        var missile = Q.FP.SpawnAt(AssetGuid.Of("air_missile"), new FixedVector3(3, 0, 4), 0);
        Q.FP.Ref<Projectile>(missile).Destination = new(3, 0, 4);
        // Both events name the same missile and still give two marks, so marks are counted by
        // event and not by entity.
        for (var i = 0; i < 2; i++) Tell(new EventPassiveItemSubEntitySpawned { Owner = Q.Me, SlotIndex = 1, SubEntity = missile });
        // Read before the missile is destroyed, because its component goes with it. No frame runs
        // in between, so the marks must finish without the missile.
        var seconds = Q.FP.Ref<Projectile>(missile).MaxLifeTime.ToFloat();
        Q.FP.Destroy(missile);
        // The cast drops any part of a frame, and the extra one reaches the end: 1.51 seconds are
        // 96.64 frames, cut to 96 and raised to 97.
        Frame((int)(seconds * 64) + 1);
        var marks = Scenes.FindAll<ImpactZoneDisplayer>();
        Assert.Equal(2, marks.Length);
        Assert.All(marks, static mark =>
        {
            Assert.Equal(new(3, 0, 4), mark.Node.Position);
            Assert.Equal(5.2f, mark.Node.Scale.X, .1f);
            Assert.Equal(1, mark.InnerZone.LocalScale.X, .05f);
        });
        // One more second is enough for both marks to be gone.
        Frame(64);
        Assert.Empty(Scenes.FindAll<ImpactZoneDisplayer>());
    }

    [Fact]
    public void The_arc_of_a_throw_is_there_from_the_press_until_the_hand_opens()
    {
        Equip("grenade", EquipmentSlotType.Action2);
        var preview = Me.ThrowTrajectoryPreview;
        Frame(2);
        Assert.False(preview.IsVisible);

        // There is no target here, so the throw gets a place to aim at.
        ref var use = ref Q.FP.Ref<QuickActionItemSlot2>(Q.Me).QuickActionInventoryItem.Data.QuickActionItem;
        // The state is written straight into the slot through the ref, because the preview is
        // driven here by the simulation's item and not by an event.
        use.IsInUse = true;
        use.AnticipationTimer = 0;
        use.TargetDestination = new(4, 0, 6);
        Frame(10);
        var points = preview.TrajectoryLine.Points;
        Assert.Equal((11, preview.Node.Position, new(4, 0, 6)), (points.Count, points[0], points[^1]));
        // Of 11 points, number 5 is the middle. The throw ends at height 0, so the straight line
        // there is at half the starting height, and the arc rises 2.5 above it: a start at 1.2
        // gives 3.1.
        Assert.Equal(preview.Node.Position.Y / 2 + 2.5f, points[5].Y, .001f);
        Assert.True(preview.DestinationTransform.Active);

        // The throw's sound marks the moment the hand opens; two frames later the arc has to be
        // hidden.
        Until(() => Heard().Contains("gadget.throw"), "The throw");
        Frame(2);
        Assert.False(preview.IsVisible);
    }

    /// <summary>
    /// The slope tilts the ground's normal away from upright: .05 is about 3 degrees and .18 about
    /// 10. The arc shows in both cases, and only the marker at its end is left out on the steeper
    /// ground.
    /// </summary>
    [Theory]
    [InlineData(.05f, true)]
    [InlineData(.18f, false)]
    public void A_throws_marker_lies_on_level_ground_only(float slope, bool lies)
    {
        var preview = Me.ThrowTrajectoryPreview;
        preview.Show(GameAssets.Find<QuickActionItemConfig>("grenade")!, new(4, 0, 6), new(slope, 1, 0));
        Assert.Equal((true, lies), (preview.IsVisible, preview.DestinationTransform.Active));
    }
}
