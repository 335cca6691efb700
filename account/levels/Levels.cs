using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// The player's experience, and the level that it makes.
public sealed class Levels(LevelData data, ClientRandom random)
{
    private readonly List<XpBonus> _xpBonus = [];

    /// The highest level of which the player has read what it brings.
    private int _told;

    /// The player has reached a new level. Raised once if he reaches several together.
    public event Action? OnLevelUpPlayer;

    /// The old total and the new one.
    public event Action<int, int>? OnChangedXP;
    public event Action<int>? OnAddXP;
    public event Action<int>? OnRemoveXP;

    public LevelData levelData => data;

    /// Counted from 0; players see one more.
    public int CurrentLevel { get; private set; }
    public int CurrentLevelDisplay => CurrentLevel + 1;
    public int CurrentXP { get; private set; }

    /// Experience that the last raid has brought, and that isn't paid yet.
    public IReadOnlyList<XpBonus> XpBonuses => _xpBonus;

    public int GetLevel(int xp) => data.GetLevel(xp);
    public int GetCurrentLevelXP() => data.GetXPForCurrentLevel(CurrentLevel, CurrentXP);
    public int GetCurrentLevelMaxXP() => data.GetXPForNextLevel(CurrentLevel);

    /// What the new levels of which the player hasn't read yet have brought, with a line for each that brings something.
    public string GetUnlockInfoCurrentLevel() => string.Join('\n', data.xpLevels.Take(CurrentLevel + 1).Skip(_told + 1)
        .Select(static level => level.unlockText).Where(static text => !string.IsNullOrEmpty(text)));

    /// The player has read what his levels have brought.
    public void NoteTold() => _told = CurrentLevel;

    /// The next level that brings something, as players count levels, and what it brings. Null after the last one.
    public (int Level, string Reward)? NextReward()
    {
        for (var level = CurrentLevel + 1; level < data.xpLevels.Length; level++)
            if (data.xpLevels[level].unlockText is { Length: > 0 } reward) return (level + 1, reward);
        return null;
    }

    public void AddXPDirect(int xp)
    {
        var (before, level) = (CurrentXP, CurrentLevel);
        CurrentXP = (int)Math.Clamp((long)before + xp, 0, int.MaxValue);
        SetLevelWithXP(CurrentXP);
        if (CurrentLevel != level) OnLevelUpPlayer?.Invoke();
        OnChangedXP?.Invoke(before, CurrentXP);
        OnAddXP?.Invoke(xp);
    }

    /// May take levels away, for which there is no event.
    public void RemoveXPDirect(int xp)
    {
        var before = CurrentXP;
        CurrentXP = Math.Max(0, before - xp);
        SetLevelWithXP(CurrentXP);
        _told = Math.Min(_told, CurrentLevel);
        OnRemoveXP?.Invoke(xp);
        OnChangedXP?.Invoke(before, CurrentXP);
    }

    /// Sets only the level. `CurrentXP` stays.
    public void SetLevelWithXP(int totalXP) => CurrentLevel = data.GetLevel(totalXP);

    /// Sets the experience from a save, without events.
    public void Restore(int totalXP)
    {
        CurrentXP = Math.Max(0, totalXP);
        SetLevelWithXP(CurrentXP);
        NoteTold();
    }

    /// Adds to the bonus of the same id, if there is one.
    public void AddXpBonus(XpBonus bonus)
    {
        if (_xpBonus.Find(line => line.IDBonus == bonus.IDBonus) is { } line) (line.Xp, line.Times) = (line.Xp + bonus.Xp, line.Times + 1);
        else _xpBonus.Add(bonus);
    }

    /// The first raid always ends with a new level, because the headquarters open with it.
    public void AddXpBonus_LevelUP_2()
    {
        const string name = "First Raid";
        var (sum, span) = (_xpBonus.Sum(line => line.Xp), GetCurrentLevelMaxXP());
        if (sum + CurrentXP < span) AddXpBonus(new(name, name) { Xp = span - sum + random.Next(10, 100) });
    }

    public int GetTotalXpBonus() => _xpBonus.Sum(line => (int)line.Xp);
    public void CleanBonus() => _xpBonus.Clear();

    /// Pays a player who closed the game before the pages at the end of his raid had paid him.
    public void PayBonuses()
    {
        var due = GetTotalXpBonus();
        CleanBonus();
        if (due > 0) AddXPDirect(due);
    }

    public JsonArray SaveBonuses() => new([.. _xpBonus.Where(line => line.Xp >= 1).Select(line => new JsonObject
    {
        ["ID"] = line.IDBonus, ["Description"] = line.Description, ["Xp"] = (int)line.Xp, ["Times"] = line.Times,
    })]);

    public void RestoreBonuses(JsonNode? saved)
    {
        CleanBonus();
        foreach (var line in saved?.AsArray() ?? [])
            _xpBonus.Add(new((string)line!["ID"]!, (string)line["Description"]!) { Xp = (int)line["Xp"]!, Times = (int)line["Times"]! });
    }
}
