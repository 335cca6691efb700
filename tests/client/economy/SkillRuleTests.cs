using System.Reflection;

namespace Draskel.Client.Tests;

/// What players learn has to do something, or `check` must know that it doesn't.
public sealed class SkillRuleTests
{
    const byte Load = 0x7B, LoadAddress = 0x7C;
    const BindingFlags All = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance | BindingFlags.DeclaredOnly;

    /// They pass all skills on, or tell them.
    static readonly Type[] carriers = [typeof(UpgradeStats), typeof(IBitStreamExtensions), typeof(SkillTotals)];

    [Fact]
    public void Each_skill_has_a_rule_that_reads_it_or_a_mark()
    {
        Assembly[] rooms = [typeof(UpgradeStats).Assembly, typeof(SkillTotals).Assembly];
        var read = rooms.SelectMany(static room => room.GetTypes()).Where(static type => !carriers.Contains(type.DeclaringType ?? type))
            .SelectMany(static type => type.GetMethods(All)).SelectMany(FieldsReadBy).ToHashSet();

        var skills = typeof(UpgradeStats).GetFields();
        Assert.All(skills, skill =>
        {
            var isMarked = skill.IsDefined(typeof(WithoutRuleAttribute));
            Assert.True(read.Contains(skill.Name) != isMarked,
                isMarked ? $"{skill.Name} has a rule now: drop its [WithoutRule]." : $"No rule reads {skill.Name}. Write one, or mark it [WithoutRule].");
        });
    }

    /// The names of those of `UpgradeStats`.
    static IEnumerable<string> FieldsReadBy(MethodInfo method)
    {
        var code = method.GetMethodBody()?.GetILAsByteArray() ?? [];
        for (var i = 0; i + 4 < code.Length; i++)
        {
            if (code[i] is not (Load or LoadAddress) || FieldAt(method, BitConverter.ToInt32(code, i + 1)) is not { } field) continue;
            if (field.DeclaringType == typeof(UpgradeStats)) yield return field.Name;
        }
    }

    /// None where the number is no field's: some bytes only look like an instruction.
    static FieldInfo? FieldAt(MethodInfo method, int number)
    {
        if (number >> 24 is not (0x04 or 0x0A)) return null;
        try
        {
            return method.Module.ResolveField(number, method.DeclaringType!.GetGenericArguments(), method.GetGenericArguments());
        }
        catch (ArgumentException)
        {
            return null;
        }
    }
}
