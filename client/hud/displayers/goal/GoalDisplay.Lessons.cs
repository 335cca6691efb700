using Draskel.Engine.Themes;

namespace Draskel.Client;

// Shows the gauge to a new player in the middle of the screen. He can't play while it stands there.
public sealed partial class GoalDisplay
{
    private const float Enlarged = 2;

    private readonly UiRect _tutorialFingerGoal = Hint("Finger", At.Bottom(0, -120, 56, 56), Icon.Hand);
    private readonly UiRect _arrowGoldScore = Hint("Arrow", At.Left(-160, 0, 56, 56), Icon.ChevronRight);

    /// <summary>The markers below the gauge: which reward the team gets at which score.</summary>
    public UiRect Rewards => _rewardRaidParent;

    public void DisplayTutorialFingerGoal(bool display) => _tutorialFingerGoal.Active = display;
    public void DisplayArrowGoldScore(bool display) => _arrowGoldScore.Active = display;

    /// <summary>Shows the gauge large in the middle of the screen, and moves it to its place in the last quarter of the time.</summary>
    public void FirstSpawnScoreStreak(float timerTransition)
    {
        _gaugeScoreStreak.LocalPosition = Middle;
        _gaugeScoreStreak.LocalScale = new(Enlarged);
        GoHome(Freeze().Interval(timerTransition * .75f), timerTransition / 4);
    }

    /// <summary>Moves the gauge to the middle of the screen, where it stays for half of the time, and back.</summary>
    public void MoveScoreStreakUIOnMiddle(float totalTimeTransition)
    {
        var quarter = totalTimeTransition / 4;
        GoHome(Go(Freeze(), Middle, Enlarged, quarter).Interval(2 * quarter), quarter);
    }

    /// <summary>The screen's middle.</summary>
    private Vector3 Middle => Node.ToLocal(Vector3.Zero) with { Z = 0 };

    private static UiRect Hint(string name, At at, int icon) => new UiRect(name, at)
    {
        HudParts.Drawing((paint, area) =>
        {
            using var beating = paint.Scaled(area.Centre, 1 + .15f * Easing.Pulse(Clock.Time % 1));
            paint.Disc(area.Centre, area.Width / 2, Theme.Accent);
            paint.Icon(icon, Theme.MediumIcon, area.Centre, Theme.OnAccent);
        }),
    }.Inactive();

    private static Sequence Freeze()
    {
        PlayerControlsManager.Instance?.SetControlsActive(false);
        PlayerControlsManager.Instance?.ResetControls();
        return Tweens.Sequence();
    }

    private void AddHints()
    {
        _gaugeScoreStreak.Add(_tutorialFingerGoal);
        _gaugeScoreStreak.Add(_arrowGoldScore);
    }

    private Sequence Go(Sequence steps, Vector3 to, float scale, float seconds) =>
        steps.Append(_gaugeScoreStreak.LocalMove(to, seconds)).Join(_gaugeScoreStreak.Scale(scale, seconds).Ease(Ease.OutBack));

    private void GoHome(Sequence steps, float seconds) =>
        Go(steps, Vector3.Zero, 1, seconds).Callback(static () => PlayerControlsManager.Instance?.SetControlsActive(true));
}
