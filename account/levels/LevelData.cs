namespace Draskel.Accounts;

/// <summary>How much experience each level takes, and what players get experience for.</summary>
[AssetFolder("levels")]
public sealed class LevelData : Asset, IChecked
{
    /// <summary><c>Xp</c>: the player's total experience at the end of the level. <c>UnlockText</c>: what he reads when he reaches it.</summary>
    public struct LevelDataStruct
    {
        [Allowed(1, 1000)] public int Level;
        [Allowed(0, 100000000)] public int Xp;
        public string UnlockText;
    }

    public required LevelDataStruct[] XpLevels { get; init; }

    /// <summary>For levels after the last one in the list: each ends at this many times the total experience at which the level before it ends.</summary>
    [Allowed(1, 100)] public float MultiplierEnd { get; init; } = 1.2f;
    public required XPData[] XPData { get; init; }

    public int GetMaxXP(int level)
    {
        if (level < 0) return 0;
        var total = XpLevels[Math.Min(level, XpLevels.Length - 1)].Xp;
        for (var i = XpLevels.Length; i <= level; i++) total = (int)(MultiplierEnd * total);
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
    public XPData? GetDataXP(XPType type) => Array.Find(XPData, data => data.Type == type);

    public void Check(CheckReport report)
    {
        if (XpLevels.Length == 0)
        {
            report.Problem(nameof(XpLevels), "is empty. Write at least one.");
            return;
        }

        if (XpLevels.Index().FirstOrDefault(each => each.Item.Level != each.Index + 1) is { Item.Level: > 0 } wrong)
            report.Problem(nameof(XpLevels), $"has level {wrong.Item.Level} where level {wrong.Index + 1} has to stand.");
        for (var i = 0; i < XpLevels.Length; i++)
        {
            if (XpLevels[i].Xp <= GetMaxXP(i - 1)) report.Problem(nameof(XpLevels), $"[{i}] has to take more xp than the one before it.");
        }

        if (GetMaxXP(XpLevels.Length) <= XpLevels[^1].Xp)
            report.Problem(nameof(MultiplierEnd), "has to be above 1, or the levels after the list never end.");
    }
}
