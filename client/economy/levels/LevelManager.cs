using System.Text.Json.Nodes;

namespace Draskel.Client;

/// <summary>The player's experience. In raids, <c>KillXp</c>, <c>PlayerView</c>, <c>ContainerView</c> and <c>RaidManager</c> add to it.</summary>
public sealed class LevelManager : Manager<LevelManager>
{
    private const float NumberHeight = 3;

    public static Notice OnLevelUpPlayer { get; } = new();

    /// <summary>Raised with the player's old and new total of experience.</summary>
    public static Notice<int, int> OnChangedXP { get; } = new();
    public static Notice<int> OnAddXP { get; } = new();
    public static Notice<int> OnRemoveXP { get; } = new();

    public Levels Levels { get; } = new(GameAssets.Only<LevelData>(), GameAssets.Rules.Random);

    /// <summary>The save has been read.</summary>
    public bool IsInit { get; private set; }

    /// <summary>Counted from 0; players see one more.</summary>
    public int CurrentLevel => Levels.CurrentLevel;
    public int CurrentXP => Levels.CurrentXP;
    public int CurrentLevelDisplay => Levels.CurrentLevelDisplay;
    public LevelData LevelData => Levels.LevelData;

    public int GetLevel(int xp) => Levels.GetLevel(xp);
    public int GetCurrentLevelXP() => Levels.GetCurrentLevelXP();
    public int GetCurrentLevelMaxXP() => Levels.GetCurrentLevelMaxXP();
    public string GetUnlockInfoCurrentLevel() => Levels.GetUnlockInfoCurrentLevel();
    public void AddXPDirect(int xp) => Levels.AddXPDirect(xp);
    public void RemoveXPDirect(int xp) => Levels.RemoveXPDirect(xp);

    /// <summary>Sets the level that belongs to this total. The experience itself stays.</summary>
    public void SetLevelWithXP(int totalXP) => Levels.SetLevelWithXP(totalXP);

    public void AddXpBonus(XpBonus bonus, bool playFeedback = false)
    {
        Levels.AddXpBonus(bonus);
        if (!playFeedback || GameManager.Instance?.LocalView.OrNone() is not { } player) return;
        var over = player.Node.Position + new Vector3(0, NumberHeight, 0);
        DamageNumbersDisplayer.Instance?.XPGainNumberPrefab.Spawn(over, (int)bonus.Xp);
    }

    /// <summary>Adds experience for something that the player has done. <c>xp</c>: how much. Null: as much as the raid's mode gives for this type, or else
    /// <c>LevelData</c>.</summary>
    public void AddXpBonus(string id, XPType type, float? xp = null, bool playFeedback = false)
    {
        if ((GameManager.Instance?.PlayData.GetDataXP(type) ?? LevelData.GetDataXP(type)) is { } data)
            AddXpBonus(new(id, data.Description) { Xp = xp ?? data.Xp }, playFeedback);
        else Log.Error($"Didn't find the xp for the type in Raid and Default{type}");
    }

    public void AddXpBonusLevelUp2() => Levels.AddXpBonusLevelUp2();
    public IReadOnlyList<XpBonus> GetXPBonus() => Levels.XpBonuses;
    public int GetTotalXpBonus() => Levels.GetTotalXpBonus();
    public void CleanBonus() => Levels.CleanBonus();

    protected override void OnCreated()
    {
        base.OnCreated();
        TrackingManager.OnContext.Subscribe(this, context => context["Player_Level"] = CurrentLevelDisplay);
        Levels.OnLevelUpPlayer += () =>
        {
            UIManager.Instance?.ShowPopup<LevelUpScreen>();
            OnLevelUpPlayer.Raise();
            Tracking.AddUserProperty("HQ_XP_level", 1);
        };
        Levels.OnChangedXP += OnChangedXP.Raise;
        Levels.OnRemoveXP += OnRemoveXP.Raise;
        Levels.OnAddXP += xp =>
        {
            OnAddXP.Raise(xp);
            Tracking.AddUserProperty("HQ_XP_current", xp);
        };

        SaveManager.Keep(this, "CurrentXP", () => CurrentXP, Read);
        SaveManager.Keep(this, "XpBonus", Levels.SaveBonuses, Levels.RestoreBonuses);
        SaveManager.OnLoadComplete.Subscribe(this, _ => PayAtHome());
        GameManager.OnStateChange.Subscribe(this, state =>
        {
            if (state == GameManager.State.Lobby) PayAtHome();
        });
    }

    /// <summary>Adds a raid's experience at home if the player didn't finish the raid's end screen, because he closed the game or left early.</summary>
    private void PayAtHome()
    {
        if (GetXPBonus().Count > 0) Run(PayRest());
    }

    /// <summary>Waits until no screen is open: the player may just be asked whether he wants to return to his raid, which isn't over then.</summary>
    private IEnumerator<Wait> PayRest()
    {
        yield return Wait.Until(static () => GameManager.IsAtHome && GameManager.Instance!.LocalView.Alive() && UIManager.Instance is { IsClear: true });
        Levels.PayBonuses();
    }

    private void Read(JsonNode? saved)
    {
        Levels.Restore((int?)saved ?? 0);
        IsInit = true;
    }
}
