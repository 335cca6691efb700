/*
 * Lets a player join with claimed data that is too high, too low or in the wrong place, and checks
 * what the raid makes of it. The callback given to Join changes the player's data, the following
 * Step brings his character into the raid, and the assertions then read the frame and not the
 * claim. Claims, items and cases get an arena of their own, so nothing carries over from one to
 * the next.
 */
using Draskel.Accounts;
using Draskel.Generation;

namespace Draskel.Simulation.Tests;

/// <summary>A modified client may claim any items and skills for its player.</summary>
public sealed class PlayerDataCheckTests
{
    /// <summary><c>most</c>: what the skill trees teach. 0: no tree teaches this skill yet.</summary>
    [Theory]
    [InlineData(nameof(UpgradeStats.HpGainWhenReviveModifier), 20)]
    [InlineData(nameof(UpgradeStats.HealthModifier), 10)]
    [InlineData(nameof(UpgradeStats.BulletSpreadModifier), 10)]
    [InlineData(nameof(UpgradeStats.DashCooldownModifier), -15)]
    [InlineData(nameof(UpgradeStats.ReviveCooldownModifier), -20)]
    [InlineData(nameof(UpgradeStats.ReloadSpeedModifier), 0)]
    public void A_skill_counts_as_far_as_it_can_be_learnt_and_never_the_other_way(string name, int most)
    {
        // With most = -15, a claim of -7.5 counts in full, -30 is cut to -15, and 15 counts as 0,
        // since it has the wrong sign. The two extreme values end at 0 and -15. With most = 0,
        // whatever is claimed counts as 0.
        var skill = typeof(UpgradeStats).GetField(name)!;
        (Fixed Said, Fixed Counted)[] claims =
        [
            (most, most), ((Fixed)most / 2, (Fixed)most / 2), (most * 2, most), (-most, 0),
            (Fixed.MaxValue, Math.Max(most, 0)), (Fixed.MinValue, Math.Min(most, 0)),
        ];
        foreach (var (said, counted) in claims)
        {
            using var raid = Arena.WithDesignersData();
            raid.Join("mal", player =>
            {
                // SetValue on a struct changes the boxed copy, so the box is kept in a variable
                // and written back afterwards. Passing the field directly would lose the change.
                object skills = player.StatsUpgrade;
                skill.SetValue(skills, said);
                player.StatsUpgrade = (UpgradeStats)skills;
            }).Step();
            var skillsThere = raid.Frame.Ref<PlayerCharacter>(raid.Character("mal")).UpgradeStatsData;
            // The claim stands on both sides so that a failure shows which one of them went wrong.
            Assert.Equal((said, counted), (said, (Fixed)skill.GetValue(skillsThere)!));
        }
    }

    [Fact]
    public void Whatever_can_lie_in_a_stash_comes_into_a_raid_but_for_key_cards_and_nothing_else()
    {
        var rules = new RuleContext(RuleContext.ReadContent().Assets);
        foreach (var config in rules.Assets.All.OfType<ItemConfig>())
        {
            // A new stash for each item: its count then tells whether this very item was kept, and
            // no earlier item takes up room.
            var home = new Stash(rules, static _ => { });
            var item = ItemDatabase.Make(config);
            home.Keep([item]);
            using var raid = Arena.WithDesignersData();
            raid.Join("mal", player => player.Backpack.Add(item)).Step();
            // An item comes along if the stash keeps it, it is meant for players and it is no key
            // card. The name is compared with itself just to appear in a failure.
            Assert.Equal((config.Name, home.Items.Count > 0 && config is { IsForPlayers: true } and not KeyCardConfig),
                (config.Name, raid.ItemsOf(raid.Character("mal")).Length > 0));
        }
    }

    /// <summary>A player who leaves before the start keeps all that he had brought. If he could drop items first, each return would double them.</summary>
    [Theory]
    [InlineData(2, false, 0)]
    [InlineData(2, true, 2)]
    [InlineData(1, false, 2)]
    public void Nothing_is_left_in_a_raid_that_others_still_wait_for(int players, bool hasBegun, int left)
    {
        // With two players expected and one there, nothing may be dropped before the start. Once
        // the raid has begun, or when nobody else is expected, both things reach the ground.
        using var raid = Arena.WithDesignersData(config => config.PlayerCount = players, slots: players);
        if (!hasBegun) raid.BeforeItBegins();
        raid.Join("mal", player =>
        {
            player.Weapon = Arena.Item("rifle", ItemType.Weapon);
            player.Backpack.Add(Arena.Item("turret_kit", ItemType.QuickActionItem));
        }).Step();
        var mal = raid.Character("mal");
        // The weapon in its slot isn't among these items, so the kit is the single one.
        var kit = Assert.Single(raid.ItemsOf(mal));
        // The kit leaves the backpack by its instance and the weapon leaves its slot, so both ways
        // of dropping are tried.
        raid.Send(0, new DropInventoryItemCommand { SourceInventory = mal, InstanceId = kit.InstanceId }).Step();
        raid.Send(0, new DropSlotInventoryItemCommand { Owner = mal, SlotType = EquipmentSlotType.Weapon }).Step();
        Assert.Equal(left, raid.All<Pickable>().Length);
    }

    /// <summary>A bandage has two charges and a cooldown of four seconds.</summary>
    [Theory]
    [InlineData(1, 1, 2, 1, 1, 2)]
    [InlineData(900, int.MaxValue, int.MaxValue, 1, 2, 4)]
    [InlineData(0, int.MinValue, int.MinValue, 1, 0, 0)]
    public void A_thing_holds_no_more_than_it_can(int stack, int uses, int rested, int stackThere, int usesThere, int restedThere)
    {
        // The first row is within the limits and stays as it is. In the second, 900 pieces become
        // 1, the charges stop at 2 and the rest at the cooldown of 4 seconds. In the third, the
        // stack is raised to 1 and the negative numbers to 0.
        using var raid = Arena.WithDesignersData();
        raid.Join("mal", player =>
        {
            var bandage = Arena.Item("bandage", ItemType.QuickActionItem) with { StackSize = (ushort)stack };
            bandage.Data.QuickActionItem.CurrentCharges = uses;
            bandage.Data.QuickActionItem.TimeSinceLastUse = rested;
            player.Backpack.Add(bandage);
        }).Step();

        var there = Assert.Single(raid.ItemsOf(raid.Character("mal")));
        Assert.Equal((stackThere, usesThere), (there.StackSize, there.Data.QuickActionItem.CurrentCharges));
        Assert.Equal(restedThere, there.Data.QuickActionItem.TimeSinceLastUse.RoundToInt());
    }

    [Theory]
    [InlineData("vest", EquipmentSlotType.Armor)]
    [InlineData("bandage", EquipmentSlotType.Action1, EquipmentSlotType.Action2)]
    [InlineData("scouter", EquipmentSlotType.Passive1, EquipmentSlotType.Passive2)]
    [InlineData("outfit_3", EquipmentSlotType.Outfit)]
    public void Nobody_wears_a_thing_where_it_does_not_belong(string name, params EquipmentSlotType[] slots)
    {
        using var raid = Arena.WithDesignersData();
        // The same item is claimed for seven slots at once, and those of the wrong kind have to
        // come out empty.
        raid.Join("mal", player =>
        {
            var item = Arena.Item(name);
            player.Weapon = item;
            player.Armor = item;
            player.Outfit = item;
            player.Passive1 = item;
            player.Passive2 = item;
            player.QuickAction1 = item;
            player.QuickAction2 = item;
        }).Step();
        // The filled slots are listed in the order of LoadoutSlot.All, so a row has to name its
        // slots in that order, too.
        Assert.Equal(slots, LoadoutSlot.All.Select(static known => known.Slot).Where(IsFilled));

        bool IsFilled(EquipmentSlotType slot) => !EquipmentSlots.ItemOf(raid.Frame, raid.Character("mal"), slot).IsNull();
    }
}
