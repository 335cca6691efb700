using System.Text.Json.Nodes;

namespace Draskel.Client;

/// The player's experience. In raids `KillXp`, the views of what he does and `RaidManager` add to it.
public sealed class LevelManager : Manager<LevelManager>
{
    readonly List<XpBonus> xpBonus = [];

    public static Notice OnLevelUpPlayer { get; } = new();

    /// The old total and the new one.
    public static Notice<int, int> OnChangedXP { get; } = new();

    /// Counted from 0; players see one more.
    public int CurrentLevel { get; private set; }
    public int CurrentXP { get; private set; }
    public int CurrentLevelDisplay => CurrentLevel + 1;
    public LevelData levelData { get; } = Content.Asset<LevelData>("LevelData");

    public int GetCurrentLevelXP() => Math.Max(0, CurrentXP - levelData.GetMaxXP(CurrentLevel - 1));
    public int GetCurrentLevelMaxXP() => levelData.GetXPForNextLevel(CurrentLevel);

    public void AddXPDirect(int xp)
    {
        var (before, level) = (CurrentXP, CurrentLevel);
        CurrentXP += xp;
        CurrentLevel = levelData.GetLevel(CurrentXP);
        if (CurrentLevel != level)
        {
            OnLevelUpPlayer.Raise();
            Tracking.AddUserProperty("HQ_XP_level", 1);
        }
        OnChangedXP.Raise(before, CurrentXP);
        Tracking.AddUserProperty("HQ_XP_current", xp);
    }

    /// The experience itself stays.
    public void SetLevelWithXP(int totalXP) => CurrentLevel = levelData.GetLevel(totalXP);

    /// Adds to the line of the same id.
    public void AddXpBonus(XpBonus bonus)
    {
        if (xpBonus.Find(line => line.IDBonus == bonus.IDBonus) is { } line) (line.Xp, line.Times) = (line.Xp + bonus.Xp, line.Times + 1);
        else xpBonus.Add(bonus);
    }

    public void AddXpBonus(string id, XPType type, float? xp = null, bool playFeedback = false)
    {
        var data = levelData.GetDataXP(type);
        AddXpBonus(new(id, data.Description) { Xp = xp ?? data.Xp });
        if (playFeedback && GameManager.Instance?.LocalView.OrNone() is { } player)
            DamageNumbersDisplayer.Instance?.XPGainNumberPrefab.Spawn(player.Node.Position, (int)(xp ?? data.Xp));
    }

    public IReadOnlyList<XpBonus> GetXPBonus() => xpBonus;
    public int GetTotalXpBonus() => xpBonus.Sum(line => (int)line.Xp);
    public void CleanBonus() => xpBonus.Clear();

    protected override void OnCreated()
    {
        base.OnCreated();
        TrackingManager.OnContext.Subscribe(this, context => context["Player_Level"] = CurrentLevelDisplay);

        // What is still to be counted on the end screen is earned: whoever closes the game there has it too.
        SaveManager.Keep(this, "CurrentXP", () => CurrentXP + GetTotalXpBonus(), Read);
    }

    void Read(JsonNode? saved)
    {
        CurrentXP = (int?)saved ?? 0;
        CurrentLevel = levelData.GetLevel(CurrentXP);
    }
}
