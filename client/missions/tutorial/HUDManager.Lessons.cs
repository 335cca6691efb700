namespace Draskel.Client;

// What lessons hide, show and point out.
public sealed partial class HUDManager
{
    public enum ButtonType
    {
        PlayButton = 0, SkillButton = 1, ShopButton = 2, LoadoutRetrievalButton = 3, BattlePassButton = 4, ReadyForRaid = 5, Loadout = 6,
    }

    private static readonly Dictionary<ScreenType, ButtonType> Ways = new()
    {
        [ScreenType.StashScreen] = ButtonType.Loadout, [ScreenType.SkillTreeScreen] = ButtonType.SkillButton,
        [ScreenType.ShopScreen] = ButtonType.ShopButton, [ScreenType.BattlePassScreen] = ButtonType.BattlePassButton,
    };

    /// <summary>Null: there is no such button.</summary>
    public ButtonSetPriority? TutorialButton(ButtonType? type) => type == null ? null
        : Array.Find(Node.AllInChildren<ButtonSetPriority>(inactive: true).ToArray(), button => button.Type == type);

    /// <summary>Added to a button that leads to <c>screen</c>, so that a lesson can point it out.</summary>
    public static ButtonSetPriority Way(ScreenType screen) => new() { Type = WayTo(screen) };
    public static ButtonType? WayTo(ScreenType screen) => Ways.TryGetValue(screen, out var way) ? way : null;

    /// <summary>Points out a button, or stops pointing it out. Only one button is pointed out at a time.</summary>
    public void DisplayTutorialButton(ButtonType type, bool display)
    {
        if (display) StopPointing();
        TutorialButton(type)?.SetPriority(display, isTutorial: true);
    }

    public void StopPointing()
    {
        foreach (var button in Node.AllInChildren<ButtonSetPriority>(inactive: true)) button.HidePriority();
    }

    public void DisplayTimerRaid(bool display) => Part<RaidTimer>().Active = display;
    public void DisplayCompass(bool display) => Part<ExitCompass>().Active = display;

    /// <summary>Shows or hides the leaderboard and the map. The first lesson hides them, since the map would be empty there.</summary>
    public void DisplayInfoRaidFTUE(bool display) => Part<InGameLeaderboard>().Active = Part<MapExplorerUI>().Active = display;
    public void DisplayTutorialGoal(bool display) => GoalDisplay.DisplayTutorialFingerGoal(display);
    public void FirstDisplayScoreStreak(float seconds) => GoalDisplay.FirstSpawnScoreStreak(seconds);
    public void FocusScoreStreak(float seconds) => GoalDisplay.MoveScoreStreakUIOnMiddle(seconds);
    public void DisplayArrowScoreStreak(bool display) => GoalDisplay.DisplayArrowGoldScore(display);
    public void DisplayKillStreak(bool display) => GoalDisplay.Rewards.Active = display;

    public void DisplayGoalRaidFTUE(bool display)
    {
        if (display) GoalDisplay.Node.PopIn();
        else GoalDisplay.Node.Active = false;
    }

    /// <summary>Shows or hides the counters of what the player has found in the raid.</summary>
    public void DisplayInfoCorner(bool display) =>
        Part<InRaidGoldCounter>().Active = Part<InRaidLootCounter>().Active = Part<FoundInRaidWidgetController>().Active = display;

    /// <summary>Shows everything again that lessons may have hidden. The HUD outlives each raid, and a raid may end in the middle of a lesson.</summary>
    private void ForgetLessons()
    {
        DisplayTimerRaid(true);
        DisplayCompass(true);
        DisplayInfoRaidFTUE(true);
        DisplayKillStreak(true);
        DisplayInfoCorner(true);
        DisplayArrowScoreStreak(false);
        DisplayTutorialGoal(false);
        GoalDisplay.Node.Active = true;
    }

    private Node Part<T>() where T : Component => InRaidHUD.Node.InChildren<T>(inactive: true)!.Node;
}
