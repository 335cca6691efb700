using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>The player's experience, and the level that it makes.</summary>
public sealed class Levels(LevelData data, ClientRandom random)
{
    private readonly List<XpBonus> _xpBonus = [];

    /// <summary>The highest level whose rewards the player has read about.</summary>
    private int _levelRead;

    /// <summary>The player has reached a new level. Raised once if he reaches several together.</summary>
    public event Action? OnLevelUpPlayer;

    /// <summary>The player's total experience has changed. Passes the old total and the new one.</summary>
    public event Action<int, int>? OnChangedXP;
    public event Action<int>? OnAddXP;
    public event Action<int>? OnRemoveXP;

    public LevelData LevelData => data;

    /// <summary>The player's level, counted from 0. Players see it counted from 1: <c>CurrentLevelDisplay</c>.</summary>
    public int CurrentLevel { get; private set; }
    public int CurrentLevelDisplay => CurrentLevel + 1;
    public int CurrentXP { get; private set; }

    /// <summary>Experience that the last raid has brought, and that isn't paid yet.</summary>
    public IReadOnlyList<XpBonus> XpBonuses => _xpBonus;

    public int GetLevel(int xp) => data.GetLevel(xp);
    public int GetCurrentLevelXP() => data.GetXPForCurrentLevel(CurrentLevel, CurrentXP);
    public int GetCurrentLevelMaxXP() => data.GetXPForNextLevel(CurrentLevel);

    /// <summary>The rewards of all levels that the player has reached since he last read about them: a line for each level that has one.</summary>
    public string GetUnlockInfoCurrentLevel() => string.Join('\n', data.XpLevels.Take(CurrentLevel + 1).Skip(_levelRead + 1)
        .Select(static level => level.UnlockText).Where(static text => !string.IsNullOrEmpty(text)));

    /// <summary>The player has read what his levels have brought.</summary>
    public void MarkRewardsRead() => _levelRead = CurrentLevel;

    /// <summary>The next level that has a reward, counted from 1 as players see it, and the reward. Null: no further level has one.</summary>
    public (int Level, string Reward)? NextReward()
    {
        for (var level = CurrentLevel + 1; level < data.XpLevels.Length; level++)
            if (data.XpLevels[level].UnlockText is { Length: > 0 } reward) return (level + 1, reward);
        return null;
    }

    public void AddXPDirect(int xp)
    {
        var before = CurrentXP;
        var level = CurrentLevel;
        CurrentXP = (int)Math.Clamp((long)before + xp, 0, int.MaxValue);
        SetLevelWithXP(CurrentXP);
        if (CurrentLevel != level) OnLevelUpPlayer?.Invoke();
        OnChangedXP?.Invoke(before, CurrentXP);
        OnAddXP?.Invoke(xp);
    }

    /// <summary>Takes experience away. The player may lose levels by that, for which no event is raised.</summary>
    public void RemoveXPDirect(int xp)
    {
        var before = CurrentXP;
        CurrentXP = Math.Max(0, before - xp);
        SetLevelWithXP(CurrentXP);
        _levelRead = Math.Min(_levelRead, CurrentLevel);
        OnRemoveXP?.Invoke(xp);
        OnChangedXP?.Invoke(before, CurrentXP);
    }

    /// <summary>Sets only the level. <c>CurrentXP</c> stays.</summary>
    public void SetLevelWithXP(int totalXP) => CurrentLevel = data.GetLevel(totalXP);

    /// <summary>Sets the experience from a save, without events.</summary>
    public void Restore(int totalXP)
    {
        CurrentXP = Math.Max(0, totalXP);
        SetLevelWithXP(CurrentXP);
        MarkRewardsRead();
    }

    /// <summary>Adds a bonus. If there is already one with the same id, the two become one.</summary>
    public void AddXpBonus(XpBonus bonus)
    {
        if (_xpBonus.Find(known => known.IdBonus == bonus.IdBonus) is not { } same)
        {
            _xpBonus.Add(bonus);
            return;
        }

        same.Xp += bonus.Xp;
        same.Times++;
    }

    /// <summary>Adds a bonus if the bonuses so far don't bring a new level. Called when a player on his first level has won or lost a raid, since the shop and
    /// further skills need level 2.</summary>
    public void AddXpBonusLevelUp2()
    {
        const string name = "First Raid";
        var sum = _xpBonus.Sum(bonus => bonus.Xp);
        var span = GetCurrentLevelMaxXP();
        if (sum + CurrentXP < span) AddXpBonus(new(name, name) { Xp = span - sum + random.Next(10, 100) });
    }

    public int GetTotalXpBonus() => _xpBonus.Sum(bonus => (int)bonus.Xp);
    public void CleanBonus() => _xpBonus.Clear();

    /// <summary>Pays the bonuses that are still due. Usually the pages at the end of a raid pay them, but the player may have closed the game before.</summary>
    public void PayBonuses()
    {
        var due = GetTotalXpBonus();
        CleanBonus();
        if (due > 0) AddXPDirect(due);
    }

    public JsonArray SaveBonuses() => new([.. _xpBonus.Where(bonus => bonus.Xp >= 1).Select(bonus => new JsonObject
    {
        ["ID"] = bonus.IdBonus, ["Description"] = bonus.Description, ["Xp"] = (int)bonus.Xp, ["Times"] = bonus.Times,
    })]);

    public void RestoreBonuses(JsonNode? saved)
    {
        CleanBonus();
        foreach (var record in saved?.AsArray() ?? [])
            _xpBonus.Add(new((string)record!["ID"]!, (string)record["Description"]!) { Xp = (int)record["Xp"]!, Times = (int)record["Times"]! });
    }
}
