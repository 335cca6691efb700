namespace Draskel.Accounts;

public enum XPType { Kills, Extract, Container, DistanceWalk, KillPlayer, RevivePlayer }

/// How much experience each level takes, and what brings some.
public sealed class LevelData
{
    public sealed record XPData(XPType Type, string Description, float Xp);

    /// All that one has gathered when one leaves the level of this place.
    public required int[] XpLevels { get; init; }

    /// Each level after those takes so many times the last one.
    public float MultiplicatorEnd { get; init; } = 1.2f;
    public required XPData[] XpDatas { get; init; }

    public int GetMaxXP(int level)
    {
        if (level < 0) return 0;
        var total = XpLevels[Math.Min(level, XpLevels.Length - 1)];
        for (var i = XpLevels.Length; i <= level; i++) total = (int)(MultiplicatorEnd * total);
        return total;
    }

    public int GetLevel(int totalXP)
    {
        var level = 0;
        while (totalXP >= GetMaxXP(level)) level++;
        return level;
    }

    public int GetXPForNextLevel(int level) => GetMaxXP(level) - GetMaxXP(level - 1);

    public XPData GetDataXP(XPType type) => Array.Find(XpDatas, data => data.Type == type) ?? new(XPType.Kills, "", 0);
}
