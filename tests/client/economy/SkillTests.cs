/*
 * Follows skills from the purchase to the character who has them, through raids, the way home and
 * restarts. Learn does the whole way at once: it pays, ends the timer, and opens and closes the
 * tree, which raises the level. Tests about news leave out the last step, so that a finished skill
 * stays waiting. ToldAfterRaid then goes home and collects the names of the skills whose banners
 * appear.
 */
namespace Draskel.Client.Tests;

/// <summary>A skill learnt at home works at once, in the next raid and after a restart.</summary>
public sealed class SkillTests : PlayedTest
{
    /// <summary>
    /// Looked up at each use, so it leads to the present manager also after the engine has been
    /// reset.
    /// </summary>
    private static SkillTrees Skills => SkillTreeManager.Instance!.Skills;
    private static SkillTreeLinear Track => Skills.GetCurrentSkillTreeLinear(UpgradeTree.TypeSkillTree.Player)!;

    /// <summary>
    /// What the learnt skills make of the character, read from the running game and not from the
    /// skill trees. A character without a pocket counts as one with 0 cells there.
    /// </summary>
    private static (int Cells, int Rows, int Health, int Pocket) Character
    {
        get
        {
            var (bag, me) = (Q.FV.Ref<Inventory>(Q.Me), Q.FV.Ref<PlayerCharacter>(Q.Me));
            return (bag.TotalSlots, bag.CurrentHeight, me.UpgradeStatsData.HealthModifier.ToInt(),
                Q.FV.TryGet(me.PocketSlots, out Inventory pocket) ? pocket.TotalSlots : 0);
        }
    }

    [Fact]
    public void A_skill_changes_the_character_at_home_in_raids_and_after_a_restart()
    {
        StartAtHome();
        var before = Character;
        ResourceManager.Instance!.Gold.Set(20_000);
        LevelManager.Instance!.AddXPDirect(30_000);
        // The track is learnt from its beginning, as each skill needs the one before it.
        for (var i = 0; i < 4; i++) Learn(Track.Upgrades[i]);
        var pockets = Skills.GetCurrentSkillTree(UpgradeTree.TypeSkillTree.StashPlayer)!.Categories[1].Upgrades[0];
        Learn(pockets);
        Learn(pockets);

        // Each new skill sends all of them to the character, which takes some ticks.
        Frame(10);
        // The four skills bring one more row of four cells and 10 health. The pockets are learnt
        // twice, which makes two cells.
        var after = (before.Cells + 4, before.Rows + 1, before.Health + 10, 2);
        Assert.Equal(after, Character);

        StartRaid();
        Assert.Equal(after, Character);
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        Assert.Equal(after, Character);

        SaveManager.Instance!.Save();
        // Everything that wasn't saved is gone after this, so the character can only get his
        // skills back from the save.
        Engine.Engine.Reset();
        StartAtHome();
        Assert.Equal(after, Character);
    }

    [Fact]
    public void Cards_tell_what_a_skill_makes_of_the_character_also_after_a_raid()
    {
        StartAtHome();
        Look();
        StartRaid();
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        Look();

        void Look()
        {
            UIManager.Instance!.ShowPopup<SkillTreeScreen>();
            Frame(2);
            var screen = UIManager.Instance.GetScreen<SkillTreeScreen>()!;
            // 3 s less 15% is 2.55 s. Nothing is learnt between the two looks, so the raid must
            // not change the values from which the cards start.
            Assert.Equal("3s > 2.55s", screen.Shown!.Cards.Single(static card => card.CurrentUpgrade.UpgradeLink.Name == "Agility").Effect);
            Assert.Equal("+10% steadier", screen.Shown.Cards.Single(static card => card.CurrentUpgrade.UpgradeLink.Name == "Steady hand").Effect);
            screen.Hide();
        }
    }

    /// <summary>The banner for a finished skill comes only once, and may be missed.</summary>
    [Fact]
    public void The_way_to_the_skills_is_marked_while_one_that_was_paid_waits_there()
    {
        StartAtHome();
        Learn(Track.Upgrades[0]);
        // Exactly the price of the second skill, whose timer then runs. It may be marked only when
        // the timer has ended, and no longer once the tree has been opened.
        ResourceManager.Instance!.Gold.Set(150);
        Assert.True(SkillTreeManager.Instance!.TryUpgrade(Track.Upgrades[1], out _));
        var mark = Scenes.Find<SkillTreeButton>()!.NotifDot;
        Assert.Equal(0, mark.NotificationCount);
        Track.Upgrades[1].Timer!.EndTimer();
        Assert.Equal(1, mark.NotificationCount);
        Track.Open();
        Track.Close();
        Assert.Equal(0, mark.NotificationCount);
    }

    /// <summary>A player may miss the banner, and would go on without what he has paid for.</summary>
    [Fact]
    public void After_each_raid_the_player_reads_which_skills_wait_until_he_uses_them()
    {
        StartAtHome();
        ResourceManager.Instance!.Gold.Set(1000);
        Learn(Track.Upgrades[0]);
        var (health, rack) = (Track.Upgrades[1], Skills.GetCurrentSkillTree(UpgradeTree.TypeSkillTree.StashPlayer)!.Categories[0].Upgrades[0]);
        // The two skills belong to different trees, so they can be built at the same time.
        foreach (var skill in (TimedUpgrade[])[health, rack]) Assert.True(SkillTreeManager.Instance!.TryUpgrade(skill, out _));

        StartRaid();
        // Both timers end during the raid, so the news has to wait until the player is home.
        health.Timer!.EndTimer();
        rack.Timer!.EndTimer();
        Assert.Equal(["Health", "Weapon rack"], ToldAfterRaid());
        StartRaid();
        // Being told isn't enough: until the tree is opened, the finished skill gives the
        // character no health.
        Assert.Equal(0, Character.Health);

        // The banner leads to its own skill, although another one is ready, too.
        Assert.Equal(["Health", "Weapon rack"], ToldAfterRaid(tapped: "Weapon rack"));
        // The tap collected only the skill it named, so the next way home must speak of health
        // alone.
        Assert.Equal((0, 1), (health.UpgradeLink.CurrentLevel, rack.UpgradeLink.CurrentLevel));
        StartRaid();
        Assert.Equal(["Health"], ToldAfterRaid());
    }

    /// <summary>The player has built three steps of one skill, and used two of them.</summary>
    [Fact]
    public void After_a_raid_each_skill_that_waits_is_named_once()
    {
        StartAtHome();
        ResourceManager.Instance!.Gold.Set(100000);
        LevelManager.Instance!.AddXPDirect(30_000);
        var tree = Skills.GetCurrentSkillTree(UpgradeTree.TypeSkillTree.StashPlayer)!;
        var rack = tree.Categories[0].Upgrades[0];
        for (var steps = 1; steps <= 3; steps++)
        {
            Assert.True(SkillTreeManager.Instance!.TryUpgrade(rack, out _));
            rack.Timer!.EndTimer();
            // Gives the banner of this step time to come and go, so that it isn't counted after
            // the raid.
            Frame(300);
            // The third step stays uncollected, and is the one to be announced. The first two are
            // collected below, and must not be named again.
            if (steps == 3) break;
            tree.Open();
            tree.Close();
            Frame(2);
        }

        StartRaid();
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        var (times, wasShown) = (0, false);
        for (var i = 0; i < 1500; i++)
        {
            Frame();
            var isShown = Words().Contains("Ready: Weapon rack");
            // Counts only the change from hidden to shown, since one banner stands for many
            // frames.
            if (isShown && !wasShown) times++;
            wasShown = isShown;
        }

        Assert.Equal(1, times);
    }

    /// <summary>Leaves the raid, and returns which skills are then said to be ready.</summary>
    private List<string> ToldAfterRaid(string tapped = "")
    {
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        List<string> told = [];
        for (var i = 0; i < 600; i++)
        {
            Frame();
            // Looks for just these two names, and prefers "Health" if both are there. A name
            // enters the list when it first shows, so the result has the order of appearance
            // without repeats.
            var news = new[] { "Health", "Weapon rack" }.FirstOrDefault(static skill => UIManager.Instance!.HasNotification($"Ready: {skill}"));
            if (news == null || told.Contains(news)) continue;
            told.Add(news);
            if (news != tapped) continue;
            Frame();
            // The screen that the tap opens is closed again, because no banners come up for skills
            // that the player has open, and the loop still waits for the others.
            Scenes.Find<NotificationPopup>()!.OnTap();
            Frame(4);
            UIManager.Instance!.HidePopup<SkillTreeScreen>();
        }

        return told;
    }

    /// <summary>
    /// The skill's price and conditions must be met beforehand, or the test fails here with the
    /// reason for the refusal. It is the opening of the tree that raises the level: after the timer
    /// alone, the skill would still be waiting.
    /// </summary>
    private void Learn(TimedUpgrade upgrade)
    {
        Assert.True(SkillTreeManager.Instance!.TryUpgrade(upgrade, out var reason), $"{upgrade.UpgradeLink.Name}: {reason}");
        upgrade.Timer!.EndTimer();
        var tree = Skills.All.First(tree => tree.All.Contains(upgrade));
        tree.Open();
        tree.Close();
    }
}
