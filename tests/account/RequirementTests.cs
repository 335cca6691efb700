/*
 * Checks the requirements that guard upgrades and purchases. A requirement is first written as
 * plain data, and For ties it to the progress of a player; the result of For is what answers IsMet
 * and GetDescription. It raises OnRequirementUpdate between Register and Unregister. Requirements
 * on another upgrade are tied through a whole SkillTree instead, because they name that upgrade by
 * its id.
 */
namespace Draskel.Accounts.Tests;

public class RequirementTests
{
    /// <summary>
    /// The player's chapter, 4, is the left side of the comparison: Greater with 3 asks whether 4
    /// &gt; 3.
    /// </summary>
    [Theory]
    [InlineData(CompareData.Comparison.Greater, 4, false)]
    [InlineData(CompareData.Comparison.Greater, 3, true)]
    [InlineData(CompareData.Comparison.LessOrEqual, 4, true)]
    [InlineData(CompareData.Comparison.Less, 4, false)]
    [InlineData(CompareData.Comparison.Equal, 4, true)]
    [InlineData(CompareData.Comparison.GreaterOrEqual, 5, false)]
    public void The_story_is_compared_with_a_chapter(CompareData.Comparison type, int chapter, bool met) =>
        Assert.Equal(met, new RequirementProgressStory { CompareData = new() { CompareType = type, Value = (Chapter)chapter } }
            .For(new HomePlayer(chapter: 4).Progress).IsMet());

    /// <summary>
    /// A level of -1 is not met here, although 3 is more than that. RequirementUpgrade reads -1
    /// differently, as the last level.
    /// </summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(3, true)]
    [InlineData(4, false)]
    [InlineData(-1, false)]
    public void A_level_is_the_one_that_players_see(int needed, bool met) =>
        Assert.Equal(met, new RequirementLevelPlayer { LevelNeeded = needed }.For(new HomePlayer(level: 3).Progress).IsMet());

    [Fact]
    public void All_are_told_in_words_with_a_sign_for_each()
    {
        var player = new HomePlayer(gold: 40, level: 3).Progress;
        var price = new RequirementPrice { Cost = new() { Amount = 100 } };
        Requirement[] requirements = [new RequirementLevelPlayer { LevelNeeded = 2 }, price];

        // The text keeps the order of the requirements and ends each with a line break, the last
        // one too.
        Assert.Equal(
            "Reach level 2 <sprite name=\"check\">\n<sprite name=\"gold\"> 40/100 <sprite name=\"cross\">\n",
            requirements.Select(requirement => requirement.For(player)).GetDescription());
    }

    [Fact]
    public void Whoever_registers_hears_of_each_change_until_he_leaves()
    {
        var player = new HomePlayer();
        var heard = 0;
        Requirement[] requirements =
        [
            new RequirementLevelPlayer { LevelNeeded = 9 }, new RequirementPrice { Cost = new() { Amount = 100 } },
            new RequirementProgressStory { CompareData = new() { Value = (Chapter)9 } },
        ];
        foreach (ref var requirement in requirements.AsSpan())
        {
            // The result is written back into the array, so that the loop further down unregisters
            // the very objects that were registered here.
            requirement = requirement.For(player.Progress);
            requirement.OnRequirementUpdate += () => heard++;
            requirement.Register();
        }

        Change();
        Assert.Equal(3, heard);
        foreach (var requirement in requirements) requirement.Unregister();
        Change();
        Assert.Equal(3, heard);

        // Touches gold, level and story once each, so each of the three requirements reports one
        // change, which makes 3.
        void Change()
        {
            player.Gold.Add(5);
            player.Reach(player.Progress.Levels.CurrentLevelDisplay + 1);
            player.Progress.Story.Set(1);
        }
    }

    /// <summary>An upgrade with three steps opens another one when it reaches the level <c>needed</c>. If it has no such level, its last one counts.</summary>
    [Theory]
    [InlineData(2, 2)]
    [InlineData(7, 3)]
    [InlineData(-1, 3)]
    public void Another_upgrade_opens_its_successor_once_it_has_come_far_enough(int needed, int opensAt)
    {
        var player = new HomePlayer();
        string first = $"{Guid.NewGuid()}", second = $"{Guid.NewGuid()}";
        var asked = new RequirementUpgrade { UpgradeToCheckId = first, LevelNeeded = needed };
        SkillTreeUpgrade skill = new SkillTreeUpgradeHealth { Name = "Health", Steps = [new(), new(), new()] };
        var tree = new SkillTree
        {
            Categories =
            [
                new()
                {
                    // The upgrade that asks stands before the one it asks for, so finding the id
                    // must not depend on the order in the list.
                    IdCategory = "", Name = "Body",
                    Upgrades =
                    [
                        new() { IdUpgrade = second, UpgradeLink = skill, Requirements = [asked] },
                        new() { IdUpgrade = first, UpgradeLink = skill },
                    ],
                },
            ],
        }.For(player.Skills, null);
        var opened = new List<int>();
        var watched = tree.Find(first)!;
        var owner = tree.Find(second)!;
        // Notes the level at which the upgrade opens. The list must end with a single entry: with
        // 2 needed, reaching level 3 must not raise the event again.
        owner.OnRequirementsValidate += () => opened.Add(watched.UpgradeLink.CurrentLevel);

        // The words name the level that really counts, so 7 and -1 both read "Health level 3".
        Assert.Equal($"Health level {opensAt}", owner.Requirements[0].GetDescription());
        for (var level = 1; level <= 3; level++)
        {
            watched.UpgradeLink.SetLevelUpgrade(level);
            Assert.Equal(level >= opensAt, owner.IsUnlocked());
        }

        Assert.Equal([opensAt], opened);
    }
}
