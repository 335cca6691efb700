/*
 * Checks how experience turns into levels, which events and unlock texts follow, and how the first
 * raid is topped up. Tests feed XP to a Levels object built on one of two small curves and compare
 * what it reports. CurrentLevel counts from zero, while the numbers shown to players are one
 * higher.
 */
namespace Draskel.Accounts.Tests;

public class LevelTests
{
    /// <summary>
    /// Xp is the total at which a level ends, while UnlockText belongs to the level with the
    /// entry's own index. "Bigger bag" at index 1 thus comes on reaching level 1 at 100 XP, not at
    /// 250.
    /// </summary>
    private readonly LevelData _curve = new()
    {
        XpLevels = [new() { Xp = 100 }, new() { Xp = 250, UnlockText = "Bigger bag" }, new() { Xp = 450 }], XPData = [],
    };
    private readonly LevelData _rich = new()
    {
        XpLevels = [new() { Xp = 100 }, new() { Xp = 250, UnlockText = "Bigger bag" }, new() { Xp = 450 }, new() { Xp = 700, UnlockText = "Faster dash" }],
        XPData = [],
    };

    /// <summary>
    /// A total equal to a limit already counts for the next level: 99 is level 0 and 100 is level
    /// 1. Past the table the limits go on as 540, 648 and 777, so 776 is the last point of level 5.
    /// A span of 0 skips the second check.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 100)]
    [InlineData(99, 0, 100)]
    [InlineData(100, 1, 150)]
    [InlineData(450, 3, 90)]    // from here on each level takes a fifth more
    [InlineData(539, 3, 90)]
    [InlineData(540, 4, 108)]
    [InlineData(776, 5, 129)]
    [InlineData(int.MaxValue, 87, 0)]   // a save may say so
    public void Experience_makes_levels(int xp, int level, int span)
    {
        Assert.Equal(level, _curve.GetLevel(xp));
        if (span > 0) Assert.Equal(span, _curve.GetXPForNextLevel(level));
    }

    [Fact]
    public void Several_levels_at_once_are_one_event_which_comes_first()
    {
        var levels = new Levels(_curve, new(1));
        var told = new List<string>();
        levels.OnLevelUpPlayer += () =>
        {
            told.Add($"level {levels.CurrentLevelDisplay} {levels.GetUnlockInfoCurrentLevel()}".Trim());
            // Without this the unlock text would stay unread and turn up again in the line for
            // level 4, which brings nothing of its own.
            levels.MarkRewardsRead();
        };
        levels.OnChangedXP += (before, now) => told.Add($"{before} > {now}");
        levels.OnAddXP += xp => told.Add($"+{xp}");
        levels.OnRemoveXP += xp => told.Add($"-{xp}");

        levels.AddXPDirect(0);
        levels.AddXPDirect(120);
        levels.AddXPDirect(380);
        levels.RemoveXPDirect(600);

        // The jump from 120 to 500 passes two levels but raises one level event, ahead of the XP
        // events. Adding reports the totals before the amount, removing the other way round.
        // Taking 600 from 500 stops at 0, yet the full 600 is reported.
        Assert.Equal(["0 > 0", "+0", "level 2 Bigger bag", "0 > 120", "+120", "level 4", "120 > 500", "+380", "-600", "500 > 0"], told);
        Assert.Equal(0, levels.CurrentLevel);
    }

    [Theory]
    [InlineData(new[] { 500 }, false, "Bigger bag\nFaster dash")]
    [InlineData(new[] { 120, 150, 230 }, false, "Bigger bag\nFaster dash")]    // the player skips the pages at the end of a raid
    [InlineData(new[] { 120, 150, 230 }, true, "Faster dash")]
    public void Who_reaches_several_levels_reads_once_what_each_has_brought(int[] gains, bool readsEach, string info)
    {
        var levels = new Levels(_rich, new(1));
        foreach (var xp in gains)
        {
            // Marking before a gain leaves the last gain's text unread. The totals 120, 270 and
            // 500 reach levels 1, 2 and 3, so "Bigger bag" is read on the way and "Faster dash"
            // remains.
            if (readsEach) levels.MarkRewardsRead();
            levels.AddXPDirect(xp);
        }
        Assert.Equal(info, levels.GetUnlockInfoCurrentLevel());
    }

    /// <summary>The reward of the level that the player has just reached is no longer shown as the next one.</summary>
    [Theory]
    [InlineData(0, 2, "Bigger bag")]
    [InlineData(100, 4, "Faster dash")]
    [InlineData(250, 4, "Faster dash")]
    [InlineData(450, 0, "")]
    public void Players_hear_what_the_next_level_that_brings_something_brings(int xp, int level, string reward)
    {
        var levels = new Levels(_rich, new(1));
        levels.AddXPDirect(xp);
        // NextReward gives null when no later level brings anything, as at 450 XP, where level 3
        // already has the last text.
        Assert.Equal((level, reward), levels.NextReward() ?? (0, ""));
    }

    [Theory]
    [InlineData(0, 6.3f, true)]
    [InlineData(0, 99f, true)]
    [InlineData(0, 100f, false)]
    public void The_first_raid_always_ends_with_a_new_level(int xp, float earned, bool helps)
    {
        var levels = new Levels(_curve, new(1));
        levels.AddXPDirect(xp);
        levels.AddXpBonus(new("KillEnemy", "Kills") { Xp = 0.7f });
        // Both bonuses share a key and add up in one line, so a second line can come only from the
        // top-up.
        levels.AddXpBonus(new("KillEnemy", "Kills") { Xp = earned - 0.7f });

        levels.AddXpBonusLevelUp2();

        Assert.Equal(helps ? 2 : 1, levels.XpBonuses.Count);
        // The cast drops fractions line by line, so 6.3 counts as 6 and the top-up must bring at
        // least 94 to reach 100.
        foreach (var line in levels.XpBonuses) levels.AddXPDirect((int)line.Xp);
        Assert.Equal(1, levels.CurrentLevel);
    }
}
