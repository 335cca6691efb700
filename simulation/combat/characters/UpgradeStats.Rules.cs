namespace Draskel.Simulation;

public partial struct UpgradeStats
{
    /// <summary>Limits each skill to the value in <c>most</c>, and to its direction: a skill that can shorten a time never makes it longer.</summary>
    public readonly UpgradeStats AtMost(in UpgradeStats most)
    {
        object skills = this;
        foreach (var skill in typeof(UpgradeStats).GetFields())
            skill.SetValue(skills, Limit(skill.GetValue(skills)!, skill.GetValue(most)!));
        return (UpgradeStats)skills;
    }

    private static object Limit(object skill, object most) => (skill, most) switch
    {
        (ushort has, ushort limit) => Math.Min(has, limit),
        (Fixed has, Fixed limit) => (object)Fixed.Clamp(has, Fixed.Min(limit, 0), Fixed.Max(limit, 0)),
        (Bool32 has, Bool32 limit) => (Bool32)(has & limit),
        _ => throw new NotSupportedException($"Say here what limits a skill of type {skill.GetType().Name}."),
    };
}
