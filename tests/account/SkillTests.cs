/*
 * Plays the buying, building, saving and loading of skills on a HomePlayer, and checks levels,
 * totals, gold and the reasons for a refusal. StartNextStepUpgrade pays for a step and starts it,
 * Wait and Restart let time pass, and a finished step counts only after Look was called for its
 * upgrade. Learn does all of this for one step, for tests that need only the outcome. After
 * Restart or a successful Load, the tests fetch upgrades again from Track or Skills instead of
 * using those from before.
 */
using System.Text.Json.Nodes;

namespace Draskel.Accounts.Tests;

public class SkillTests
{
    /// <summary>The totals of a player who has learnt everything: as designers want them, and as the raid reads them.</summary>
    [Fact]
    public void All_skills_together_make_these_totals()
    {
        var player = new HomePlayer(level: 20);
        // A player who has learnt nothing already has one gear slot, one quick item slot and the
        // armor slot. The 2 and 2 expected below are therefore these plus one of each.
        Assert.Equal((1, 1, true, false), (player.Skills.Totals.GearSlotUnlock, player.Skills.Totals.QuickItemSlotUnlock,
            (bool)player.Skills.Totals.ArmorSlotUnlock, (bool)player.Skills.Totals.DashAvailable));

        // One Learn takes an upgrade one step further, so it is repeated until GetNextStep returns
        // null. If Learn failed to raise the level, this loop would not end.
        foreach (var upgrade in player.Skills.All.SelectMany(tree => tree.All))
        {
            while (upgrade.UpgradeLink.GetNextStep() != null) player.Learn(upgrade);
        }

        // UpgradeStats is a struct, so this is a copy. It has to be taken after the loop, because
        // a copy from before would still hold the starting values.
        var totals = player.Skills.Totals;
        Assert.Equal((2, 2), (totals.GearSlotUnlock, totals.QuickItemSlotUnlock));
        Assert.Equal((8, 3), (totals.BackpackSlotModifier, totals.PocketSlotUnlock));
        // The numbers stand in the order of the array below: health 10, speed 5, weapon damage 10,
        // dash cooldown -15 and so on. Whoever adds a modifier has to put it at the same place in
        // both lists.
        Assert.Equal([10, 5, 10, -15, 5, 10, -50, -20, 20],
            new[]
            {
                totals.HealthModifier, totals.SpeedModifier, totals.WeaponDamageModifier, totals.DashCooldownModifier,
                totals.DodgeChanceModifier, totals.BulletSpreadModifier, totals.DiscoverItemsModifier, totals.ReviveCooldownModifier, totals.HpGainWhenReviveModifier,
            }.Select(value => value.ToInt()));
        Assert.True(totals.DashAvailable);

        // Raids accept these totals, and no higher ones.
        Assert.Empty(Differences(totals, totals.AtMost(player.Rules.Assets.Find<GameplaySettings>("gameplay")!.MostSkills)));
        Assert.Equal(24, player.Skills.GetStashCells(ClientInventory.TypeInventory.Armor));

        // Unlearning has to lead back to the totals of a new player, not to zeros, since a new
        // player begins with some slots open.
        player.Skills.CleanAll();
        Assert.Equal(new HomePlayer().Skills.Totals, player.Skills.Totals);
    }

    /// <summary>
    /// Each public field is set to 1 and then limited by totals that are all zero. A field that
    /// AtMost forgets keeps its 1, and Differences puts its name into the failure message.
    /// </summary>
    [Fact]
    public void Whoever_brings_every_skill_to_a_raid_that_allows_none_has_none()
    {
        // Held as an object because SetValue changes the boxed struct. With a variable of type
        // UpgradeStats, each call would box a new copy, and the value would be lost.
        object all = default(UpgradeStats);
        // Fields that are neither Fixed nor Bool32 get a ushort. Reflection widens numbers but
        // doesn't narrow them, so a plain 1, which is an int, would be refused by a ushort field.
        // A new field of a type that takes no ushort makes SetValue throw here, and needs a case
        // of its own.
        foreach (var skill in typeof(UpgradeStats).GetFields())
            skill.SetValue(all, skill.FieldType == typeof(Fixed) ? Fixed.One : skill.FieldType == typeof(Bool32) ? (Bool32)true : (object)(ushort)1);

        Assert.Empty(Differences(default, ((UpgradeStats)all).AtMost(default)));
    }

    /// <summary>The names of the skills that differ.</summary>
    private static IEnumerable<string> Differences(UpgradeStats one, UpgradeStats other) =>
        typeof(UpgradeStats).GetFields().Where(skill => !Equals(skill.GetValue(one), skill.GetValue(other))).Select(skill => skill.Name);

    /// <summary>
    /// The first learnt skills of the track are learnt, then the one at index place is asked for.
    /// In the row 1, 1, 1, 149, the second skill costs 150, so one coin is missing. The row before
    /// it has the 150, but not the first skill, and the answer is NotUnlocked.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 1, 0, TimedUpgrade.ReasonCantUpgrade.None)]             // the first one is free
    [InlineData(0, 1, 1, 150, TimedUpgrade.ReasonCantUpgrade.NotUnlocked)]    // the one before it first
    [InlineData(1, 1, 1, 149, TimedUpgrade.ReasonCantUpgrade.CantBuy)]
    [InlineData(1, 1, 1, 150, TimedUpgrade.ReasonCantUpgrade.None)]
    [InlineData(1, 0, 1, 150, TimedUpgrade.ReasonCantUpgrade.FullyUpgrade)]
    [InlineData(2, 2, 1, 300, TimedUpgrade.ReasonCantUpgrade.NotUnlocked)]    // level 2 first
    [InlineData(2, 2, 2, 300, TimedUpgrade.ReasonCantUpgrade.None)]
    public void A_skill_can_be_bought_when_nothing_is_missing(
        int learnt, int place, int level, int gold, TimedUpgrade.ReasonCantUpgrade answer)
    {
        var player = new HomePlayer(level: level);
        for (var i = 0; i < learnt; i++) player.Learn(player.Track.Upgrades[i]);
        // Set after the learning, so that the player has exactly this much gold, whatever Learn
        // has done to it.
        player.Gold.Set(gold);

        // The returned bool is left aside, because the reason says as much: None means that the
        // skill can be bought.
        player.Track.Upgrades[place].CanUpgrade(out var reason);

        Assert.Equal(answer, reason);
    }

    [Fact]
    public void Only_one_step_of_a_tree_is_built_at_a_time_and_other_trees_have_their_own()
    {
        // With this much gold, a lack of money can't be the reason for the refusal below.
        var player = new HomePlayer(gold: 5000);
        var storage = player.Skills.GetCurrentSkillTree(UpgradeTree.TypeSkillTree.StashPlayer)!;
        var scouting = player.Skills.GetCurrentSkillTree(UpgradeTree.TypeSkillTree.Shop)!;
        storage.Categories[0].Upgrades[0].StartNextStepUpgrade();

        // The refused skill belongs to another category than the one being built. So the limit
        // holds for the whole tree, not for a single category.
        Assert.False(storage.Categories[1].Upgrades[0].CanUpgrade(out var reason));
        Assert.Equal(TimedUpgrade.ReasonCantUpgrade.AlreadyInProcess, reason);
        Assert.True(scouting.Categories[0].Upgrades[0].CanUpgrade(out _));
    }

    /// <summary><c>away</c>: for how many seconds the game is closed. <c>played</c>: for how many seconds the player then plays before he looks at his
    /// skills.</summary>
    [Theory]
    [InlineData(0, 59, 0)]
    [InlineData(0, 61, 1)]
    [InlineData(61, 0, 1)]
    [InlineData(30, 31, 1)]
    public void A_step_that_was_paid_is_built_through_restarts_and_counts_once_it_is_looked_at(int away, int played, int level)
    {
        var player = new HomePlayer();
        player.Learn(player.Track.Upgrades[0]);
        player.Gold.Set(200);
        // The second skill costs 150, which leaves 50 of the 200. Its step takes about a minute:
        // after 59 seconds it is still being built, after 61 it is done.
        player.Track.Upgrades[1].StartNextStepUpgrade();
        Assert.Equal(50, player.Gold.Amount);

        // Time away and time played add up: in the last row, neither 30 nor 31 seconds would be
        // enough, but 61 are.
        player.Restart(away);
        player.Wait(played);
        var health = player.Track.Upgrades[1];
        // Still 0 in each row, even when the minute is over, because nobody has looked at the
        // skill yet.
        Assert.Equal(0, health.UpgradeLink.CurrentLevel);
        player.Look(health);
        Assert.Equal((level, level * 10), (health.UpgradeLink.CurrentLevel, player.Skills.Totals.HealthModifier.ToInt()));

        // The second restart is long enough to finish the step in the row where 59 seconds were
        // too few. In the other rows, it must neither raise the level again nor touch the
        // remaining 50 gold. So all rows end alike.
        player.Restart(100_000);
        player.Wait(0);
        player.Look(player.Track.Upgrades[1]);
        Assert.Equal((1, 50), (player.Track.Upgrades[1].UpgradeLink.CurrentLevel, player.Gold.Amount));
    }

    /// <summary>The timer of a step may be missing from a save. The player has paid for the step, so it counts as built.</summary>
    [Fact]
    public void A_step_whose_timer_is_lost_is_finished()
    {
        var player = new HomePlayer(gold: 300);
        player.Skills.GetCurrentSkillTree(UpgradeTree.TypeSkillTree.StashPlayer)!.Categories[0].Upgrades[2].StartNextStepUpgrade();
        // Cleared between the payment and the restart, so that the step comes back as begun, but
        // without a timer that could ever end it.
        player.Timers.Clear();

        player.Restart();
        var shelf = player.Skills.GetCurrentSkillTree(UpgradeTree.TypeSkillTree.StashPlayer)!.Categories[0].Upgrades[2];
        player.Look(shelf);

        Assert.Equal((1, TimedUpgrade.StateUpgrade.None), (shelf.UpgradeLink.CurrentLevel, shelf.State));
        Assert.Equal(8, player.Skills.GetStashCells(ClientInventory.TypeInventory.ActionItem));
    }

    /// <summary>A listener may save the game as soon as a skill has a new level. That save must not say that the step still waits.</summary>
    [Fact]
    public void A_new_level_is_told_when_nothing_of_its_step_is_left()
    {
        var player = new HomePlayer();
        var dash = player.Track.Upgrades[0];
        var told = new List<string>();
        // Reads dash.State at the moment of the call, not afterwards. The list thus holds what a
        // save made by this listener would have found.
        player.Skills.OnApplyUpgradeStatic += upgrade => told.Add($"{upgrade.Name} {upgrade.CurrentLevel} {dash.State}");
        player.Skills.OnSendUpgrades += () => told.Add($"dash: {player.Skills.Totals.DashAvailable}");
        player.Skills.OnStepDone += done => told.Add(player.Skills.GetIndexUpgrade(done.IdUpgrade));

        player.Learn(dash);

        // The order matters too: first the new level, with the state already Done, then the totals
        // with the dash in them, and last the finished step, by the index of its upgrade.
        Assert.Equal(["Dash 1 Done", "dash: true", "Player_1"], told);
    }

    /// <summary>The game may be killed at any moment, and comes back with whatever was saved then.</summary>
    [Fact]
    public void Whatever_moment_a_save_catches_what_was_paid_is_learnt_or_being_built()
    {
        var player = new HomePlayer(level: 20);
        var chance = new ClientRandom(7);
        var saves = 0;
        var skills = player.Skills;
        var upgrades = player.Skills.All.SelectMany(tree => tree.All).ToArray();
        // The price of all steps of all upgrades together. The player can buy everything with it
        // and has nothing left over, so 0 gold at the end means that each step was paid for.
        var gold = upgrades.Sum(upgrade => upgrade.UpgradeLink.Steps.Sum(step => step.Price.Sum(cost => cost.Amount)));
        player.Gold.Set(gold);
        // Saves as soon as the gold changes, in the middle of a purchase. The step must count as
        // being built by then, or the gold would be gone with nothing to show for it. Whoever
        // reorders payment and start has to keep this.
        player.Gold.Changed += (_, _) => Save();
        skills.OnApplyUpgradeStatic += _ => Save();
        skills.OnSendUpgrades += Save;
        skills.OnStepDone += _ => Save();
        foreach (var upgrade in upgrades) upgrade.UpgradeLink.OnStartUpgrade += Save;

        // The 2000 rounds only keep the test from running forever. If they don't suffice, the
        // check for 0 gold fails.
        for (var i = 0; i < 2000 && player.Gold.Amount > 0; i++)
        {
            var upgrade = chance.Pick(upgrades);
            if (upgrade.CanUpgrade(out _)) upgrade.StartNextStepUpgrade();
            if (chance.Next() < .5f) player.Wait(chance.Next(0, 20_000));
            // Only about half of the rounds look at the upgrade, so that some steps are over but
            // not yet counted when a save comes.
            if (chance.Next() < .5f) player.Look(upgrade);
            Save();
        }

        Assert.Equal(0, player.Gold.Amount);
        // Keeps the test from passing with hardly any save checked.
        Assert.True(saves > 300, $"{saves} saves");

        void Save()
        {
            saves++;
            // Zip pairs records and upgrades by their order alone, so ToSave has to write the
            // upgrades in the order of tree.All.
            var worth = skills.All.SelectMany(tree => Records(tree.ToSave()).Zip(tree.All)).Sum(pair =>
            {
                var building = (int)pair.First["StateUpgrade"]! is 1 or 2 ? 1 : 0;
                // A step that is being built is paid for but not yet in the level, so it is added.
                // An upgrade of level 1 with its next step under way counts the prices of its
                // first two steps.
                var steps = pair.Second.UpgradeLink.Steps.Take((int)pair.First["UpgradeLevel"]! + building);
                return steps.Sum(step => step.Price.Sum(cost => cost.Amount));
            });
            Assert.Equal(gold - player.Gold.Amount, worth);
        }

        // A track has no categories: its record holds the upgrades directly, and is wrapped here
        // as if it were a single category. It is cloned because a JsonNode can have only one
        // parent, and adding one that already has a parent throws.
        static IEnumerable<JsonNode> Records(JsonNode tree) =>
            (tree["Categories"]?.AsArray() ?? [tree.DeepClone()]).SelectMany(row => row!["Upgrades"]!.AsArray()).Select(record => record!);
    }

    [Fact]
    public void Saved_levels_stay_with_their_upgrade_in_trees_and_with_their_place_in_tracks()
    {
        var player = new HomePlayer();
        var storage = player.Skills.Templates[0];
        var track = player.Skills.Templates[^1];
        var tree = storage.ToSave();
        var row = track.ToSave();
        var categories = tree["Categories"]!.AsArray();
        categories[0]!["Upgrades"]![0]!["UpgradeLevel"] = 2;
        // Both level and id are changed: in a tree, a level whose id doesn't match is dropped, so
        // this upgrade ends at 0 and not at 3.
        categories[0]!["Upgrades"]![1]!["UpgradeLevel"] = 3;
        categories[0]!["Upgrades"]![1]!["IDUpgrade"] = $"{Guid.Empty}";
        // Pushes the real category from index 0 to 1, so that it can be found only by its id. It
        // has to come after the lines above, which reach that category by index 0. The new one has
        // no upgrades, and Load has to cope with that.
        categories.Insert(0, new JsonObject { ["IDCategory"] = $"{Guid.Empty}" });
        row["Upgrades"]![0]!["UpgradeLevel"] = 1;
        // The same change of id as in the tree, but in a track the level stays with its place, so
        // the first skill is learnt.
        row["Upgrades"]![0]!["IDUpgrade"] = $"{Guid.Empty}";

        player.Skills.Load(storage, tree);
        player.Skills.Load(track, row);

        Assert.Equal([2, 0], player.Skills.All[0].All.Take(2).Select(upgrade => upgrade.UpgradeLink.CurrentLevel));
        Assert.Equal(1, player.Track.Upgrades[0].UpgradeLink.CurrentLevel);

        // If a record can't be read, the player keeps the skills that he has.
        row["Upgrades"]![0]!.AsObject().Remove("UpgradeLevel");
        // Load has to read the whole record before it replaces anything. Otherwise, the dash from
        // the load before would be gone.
        Assert.ThrowsAny<Exception>(() => player.Skills.Load(track, row));
        Assert.True(player.Skills.Totals.DashAvailable);
    }

    /// <summary>The save is older than the first skill of the track and of a category: since then, designers have put them before the others.</summary>
    [Fact]
    public void New_skills_before_those_that_a_player_has_learnt_take_none_away()
    {
        var player = new HomePlayer(level: 20);
        foreach (var upgrade in player.Skills.All.SelectMany(tree => tree.All)) player.Learn(upgrade);
        var storage = player.Skills.Templates[0];
        var track = player.Skills.Templates[^1];
        var tree = player.Skills.All[0].ToSave();
        var row = player.Track.ToSave();
        tree["Categories"]![0]!["Upgrades"]!.AsArray().RemoveAt(0);
        // The first record is now that of the second skill. Matched by place, the levels would
        // move up and the last skill would lose its own. So a track goes by id where it knows the
        // id, and by place only where it doesn't.
        row["Upgrades"]!.AsArray().RemoveAt(0);

        player.Skills.Load(storage, tree);
        player.Skills.Load(track, row);

        Assert.Equal([0, 1, 1, 1], player.Skills.All[0].All.Take(4).Select(upgrade => upgrade.UpgradeLink.CurrentLevel));
        Assert.Equal([0, .. Enumerable.Repeat(1, player.Track.Upgrades.Length - 1)], player.Track.Upgrades.Select(upgrade => upgrade.UpgradeLink.CurrentLevel));
        // The new skill is offered first, although those after it are learnt already.
        Assert.Same(player.Track.Upgrades[0], player.Skills.GetNextAvailableUpgrade());
    }

    [Theory]
    [InlineData(0, "Unlock Dash", "Unlock Dash")]
    [InlineData(1, "0hp > 10hp", "+10hp")]           // the player has no character in the headquarters
    [InlineData(2, "Unlock Gear Slot 2", "Unlock Gear Slot 2")]
    [InlineData(3, "12 > 16 slots", "+4 slots")]
    [InlineData(4, "0% > 5%", "+5%")]
    [InlineData(5, "Unlock Quick Item Slot 2", "Unlock Quick Item Slot 2")]
    [InlineData(6, "0% > 5%", "+5%")]
    [InlineData(7, "Network Error", "Network Error")]
    [InlineData(9, "16 > 20 slots", "+4 slots")]
    [InlineData(10, "0% > 10%", "+10% steadier")]
    [InlineData(11, "5% > 10%", "+10%")]
    public void A_skill_tells_what_its_next_step_changes(int place, string text, string shortly)
    {
        var player = new HomePlayer(level: 20);
        // Learns all skills before the one that is asked, because the text starts from what they
        // have given: the skill at place 9 begins at 16 slots, since the one at place 3 has raised
        // 12 to 16.
        for (var i = 0; i < place; i++) player.Learn(player.Track.Upgrades[i]);

        var skill = player.Track.Upgrades[place].UpgradeLink;

        Assert.Equal((text, shortly), (skill.GetNextStepValue(), skill.GetNextStepValueSimple()));
    }

    [Theory]
    [InlineData(UpgradeTree.TypeSkillTree.StashPlayer, 0, 0, "40 slots > 48 slots", "48 slots > 56 slots")]
    [InlineData(UpgradeTree.TypeSkillTree.StashPlayer, 1, 0, "0 slots > 1 slots", "1 slots > 2 slots")]
    [InlineData(UpgradeTree.TypeSkillTree.Shop, 0, 0, "1s > 0.87s", "0.87s > 0.77s")]
    [InlineData(UpgradeTree.TypeSkillTree.Shop, 0, 2, "0hp > 10hp", "10hp > 20hp")]
    public void Later_steps_count_from_where_the_player_is(
        UpgradeTree.TypeSkillTree tree, int category, int place, string first, string second)
    {
        var player = new HomePlayer();
        var upgrade = player.Skills.GetCurrentSkillTree(tree)!.Categories[category].Upgrades[place];

        Assert.Equal(first, upgrade.UpgradeLink.GetNextStepValue());
        player.Learn(upgrade);
        // The second text has to begin where the first one ended: 40 > 48, then 48 > 56.
        Assert.Equal(second, upgrade.UpgradeLink.GetNextStepValue());
    }

    [Fact]
    public void Nothing_is_learnt_in_a_category_that_waits_for_a_level()
    {
        var player = new HomePlayer(gold: 5000);
        var known = player.Skills.GetCurrentSkillTree(UpgradeTree.TypeSkillTree.Shop)!.Categories[0];
        // Builds a tree of its own from a category of the shop, with a required level added. With
        // no save given to For, nothing in it is learnt.
        var tree = new SkillTree
        {
            Categories =
            [
                new()
                {
                    IdCategory = known.IdCategory, Name = known.Name, Upgrades = known.Upgrades,
                    Requirements = [new RequirementLevelPlayer { LevelNeeded = 3 }],
                },
            ],
        }.For(player.Skills, saved: null);
        var skill = tree.All.First();
        Assert.False(skill.CanUpgrade(out var reason));
        Assert.Equal(TimedUpgrade.ReasonCantUpgrade.NotUnlocked, reason);

        // The skill object stays the same, so the requirement has to be checked anew at each call,
        // not once when the tree is built.
        player.Reach(3);
        Assert.True(skill.CanUpgrade(out _));
    }

    [Fact]
    public void What_is_learnt_to_its_end_promises_nothing_more()
    {
        var player = new HomePlayer();
        var seeker = player.Skills.GetCurrentSkillTree(UpgradeTree.TypeSkillTree.Shop)!.Categories[0].Upgrades[0];
        for (var i = 0; i < 3; i++) player.Learn(seeker);
        // After three steps, there is no next one. The text then shows the present value on both
        // sides, instead of failing.
        Assert.Equal("0.67s > 0.67s", seeker.UpgradeLink.GetNextStepValue());
    }

    [Fact]
    public void The_next_skill_is_the_first_open_one_and_none_while_one_is_built()
    {
        var player = new HomePlayer(gold: 150);
        player.Learn(player.Track.Upgrades[0]);
        Assert.Same(player.Track.Upgrades[1], player.Skills.GetNextAvailableUpgrade());

        player.Track.Upgrades[1].StartNextStepUpgrade();
        Assert.Null(player.Skills.GetNextAvailableUpgrade());
        player.Wait(100);
        player.Look(player.Track.Upgrades[1]);
        // Looking has finished the second skill, so nothing is being built any more. What still
        // holds back the third one is the player's level.
        Assert.NotSame(player.Track.Upgrades[2], player.Skills.GetNextAvailableUpgrade());   // level 2 first
        player.Reach(2);
        Assert.Same(player.Track.Upgrades[2], player.Skills.GetNextAvailableUpgrade());
    }
}
