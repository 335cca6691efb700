namespace Draskel.Accounts;

/// <summary>How much experience each level takes, and what players get experience for.</summary>
[AssetFolder("levels")]
public sealed class LevelData : Asset, IChecked
{
    /// <summary><c>xp</c>: the player's total experience at the end of the level. <c>unlockText</c>: what he reads when he reaches it.</summary>
    public struct LevelDataStruct
    {
        [Allowed(1, 1000)] public int level;
        [Allowed(0, 100000000)] public int xp;
        public string unlockText;
    }

    public required LevelDataStruct[] xpLevels { get; init; }

    /// <summary>For levels after the last one in the list: each ends at this many times the total experience at which the level before it ends.</summary>
    [Allowed(1, 100)] public float multiplicatorEnd { get; init; } = 1.2f;
    public required XPData[] xpDatas { get; init; }

    public int GetMaxXP(int level)
    {
        if (level < 0) return 0;
        var total = xpLevels[Math.Min(level, xpLevels.Length - 1)].xp;
        for (var i = xpLevels.Length; i <= level; i++) total = (int)(multiplicatorEnd * total);
        return total;
    }

    /// <summary>The level that a player has with this total experience. A level that ends at <c>int.MaxValue</c> is the last one, since totals can't grow
    /// beyond that.</summary>
    public int GetLevel(int totalXP)
    {
        var level = 0;
        while (GetMaxXP(level) is var end && totalXP >= end && end < int.MaxValue) level++;
        return level;
    }

    public int GetXPForNextLevel(int level) => GetMaxXP(level) - GetMaxXP(level - 1);
    public int GetXPForCurrentLevel(int currentLevel, int currentXP) => Math.Max(0, currentXP - GetMaxXP(currentLevel - 1));

    /// <summary>Null if the designers' data lacks the type.</summary>
    public XPData? GetDataXP(XPType type) => Array.Find(xpDatas, data => data.type == type);

    public void Check(CheckReport report)
    {
        if (xpLevels.Length == 0)
        {
            report.Problem(nameof(xpLevels), "is empty. Write at least one.");
            return;
        }

        if (xpLevels.Index().FirstOrDefault(each => each.Item.level != each.Index + 1) is { Item.level: > 0 } wrong)
            report.Problem(nameof(xpLevels), $"has level {wrong.Item.level} where level {wrong.Index + 1} has to stand.");
        for (var i = 0; i < xpLevels.Length; i++)
        {
            if (xpLevels[i].xp <= GetMaxXP(i - 1)) report.Problem(nameof(xpLevels), $"[{i}] has to take more xp than the one before it.");
        }

        if (GetMaxXP(xpLevels.Length) <= xpLevels[^1].xp)
            report.Problem(nameof(multiplicatorEnd), "has to be above 1, or the levels after the list never end.");
    }
}
