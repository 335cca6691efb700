using System.Reflection;

namespace Draskel.Client.Tests;

/// What players learn has to do something, or `check` must know that it doesn't.
public sealed class SkillRuleTests
{
    [Fact]
    public void Each_skill_has_a_rule_that_reads_it_or_a_mark()
    {
        // Without those that pass all skills on, or tell them.
        var read = Code.UsedIn([typeof(UpgradeStats), typeof(SkillTotals)], typeof(UpgradeStats), typeof(IBitStreamExtensions), typeof(SkillTotals));
        Assert.All(typeof(UpgradeStats).GetFields(), skill =>
        {
            var isMarked = skill.IsDefined(typeof(WithoutRuleAttribute));
            Assert.True(read.Contains(skill) != isMarked,
                isMarked ? $"{skill.Name} has a rule now: drop its [WithoutRule]." : $"No rule reads {skill.Name}. Write one, or mark it [WithoutRule].");
        });
    }
}
