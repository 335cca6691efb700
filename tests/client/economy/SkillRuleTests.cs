using System.Reflection;

namespace Draskel.Client.Tests;

/// <summary>Each skill changes something in raids, or is marked as one that doesn't: <c>headless -- check</c> refuses those in designers' data.</summary>
public sealed class SkillRuleTests
{
    [Fact]
    public void Each_skill_has_a_rule_that_reads_it_or_a_mark()
    {
        // The skills that the code reads. Types that only send or show all skills are left out.
        var read = Code.UsedIn([typeof(UpgradeStats), typeof(SkillTotals)], typeof(UpgradeStats), typeof(IBitStreamExtensions), typeof(SkillTotals));
        Assert.All(typeof(UpgradeStats).GetFields(), skill =>
        {
            var isMarked = skill.IsDefined(typeof(WithoutRuleAttribute));
            Assert.True(read.Contains(skill) != isMarked,
                isMarked ? $"{skill.Name} has a rule now: drop its [WithoutRule]." : $"No rule reads {skill.Name}. Write one, or mark it [WithoutRule].");
        });
    }
}
