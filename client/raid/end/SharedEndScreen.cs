using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The experience of a raid, line by line, and the level that it leads to.</summary>
public sealed class SharedEndScreen : Component
{
    const float LinesHeight = 360;

    readonly GaugeDisplayer gauge = new() { _audioSource = new() { Clip = new("ui.experience") } };
    (string Name, int Icon, int Times, int Xp)[] lines = [];
    int xpBefore, levelBefore, gained;
    float age;
    float? levelUpAt;

    /// <summary>Shown in place of the lines if there are none.</summary>
    public string Note { get; private set; } = "";

    /// <summary>True: the experience is counted to its end at once.</summary>
    public bool IsHurried { get; set; }

    static LevelManager Levels => LevelManager.Instance!;
    int Level => Levels.levelData.GetLevel(xpBefore + gained);
    int Within => xpBefore + gained - Levels.levelData.GetMaxXP(Level - 1);
    int Whole => Levels.levelData.GetXPForNextLevel(Level);

    public UiRect Dress(At at) => new("Experience", at)
    {
        this, HudParts.Drawing(Paint), new UiRect("Gauge", At.Bottom(44, 70, 504, 28)) { gauge, gauge._audioSource! },
    };

    public void Init()
    {
        List(Levels.GetXPBonus());
        xpBefore = Levels.CurrentXP;
        gained = 0;
        age = 0;
        levelUpAt = null;
        IsHurried = false;
        levelBefore = Level;
        gauge.Before = Within / (float)Whole;
        gauge.SetFillAmount(gauge.Before, playSound: false);
        Note = lines.Length == 0 ? "Nothing this time" : "";
    }

    /// <summary>Shows no experience, since the lesson has to be repeated.</summary>
    public void Postpone()
    {
        lines = [];
        Note = "This lesson starts over and pays at its end";
    }

    /// <summary>Builds a panel with the same lines, which are counted already.</summary>
    public XpPanel Sum() => new()
    {
        Lines = lines, Sum = gained, Level = Level + 1, Before = Math.Max(0, Within - gained), After = Within, Whole = Whole, Next = NextGoal(),
    };

    /// <summary>Pays each bonus when its line is counted, and sets it to 0: a player who leaves half-way isn't paid twice.</summary>
    public IEnumerator<Wait> XpBannerSequence(IReadOnlyList<XpBonus> bonuses, Action completed)
    {
        var due = List(bonuses);
        for (var paid = 0; paid < due.Length;)
        {
            yield return Wait.Frame;

            // The counting waits while a new level is shown.
            if (UIManager.Instance?.GetScreen<LevelUPScreen>() is { IsOpen: true }) continue;
            age = IsHurried ? EndOf(due.Length) : age + Clock.Delta;
            Count();
            for (; paid < due.Length && age >= EndOf(paid); paid++)
            {
                Levels.AddXPDirect(lines[paid].Xp);
                due[paid].Xp = 0;
            }
        }
        yield return Wait.Until(static () => UIManager.Instance?.GetScreen<LevelUPScreen>() is not { IsOpen: true });
        completed();
    }

    /// <summary>The player's next reward. Levels have rewards up to the tenth. Then there are ranks, and battle passes without end.</summary>
    static (string When, string What) NextGoal()
    {
        if (Levels.Levels.NextReward() is var (level, reward)) return ($"At level {level}", reward);
        if (SocialManager.Instance?.Rating is { NextEloTier: { } rank } rating && rank.requiredElo > rating.Elo)
            return ($"At a rating of {rank.requiredElo:N0}", $"Rank: {rank.tier}");
        var pass = BattlePassManager.Instance!.Current;
        var left = BattlePassManager.Instance.Passes.GetTimeLeft();
        var step = pass.GetLevelBattlePass();
        return step < pass.ListStep.Count ? ($"At {pass.ListStep[step].XPNeeded:N0} points", $"Battle pass: step {step + 1}")
            : (left.TotalDays < 2 ? "Soon" : $"In {left.Days} days", "A new battle pass");
    }

    static float EndOf(int line) => line * XpLine.Delay + MotionTimes.Count;

    static int IconOf(XpBonus bonus) => Array.Find(Levels.levelData.xpDatas, data => data.Description == bonus.Description)?.type switch
    {
        XPType.Kills => Icon.Skull,
        XPType.KillPlayer => Icon.Users,
        XPType.Container => Icon.Box,
        XPType.Extract => Icon.Helicopter,
        XPType.RevivePlayer => Icon.Heart,
        XPType.DistanceWalk => Icon.Shoe,
        _ => Icon.Star,
    };

    XpBonus[] List(IReadOnlyList<XpBonus> bonuses)
    {
        XpBonus[] due = [.. bonuses.Where(bonus => bonus.Xp >= 1)];
        lines = [.. due.Select(bonus => (bonus.Description, IconOf(bonus), bonus.Times, (int)bonus.Xp))];
        return due;
    }

    float SinceLine(int line) => age - line * XpLine.Delay;

    void Count()
    {
        var before = gained;
        var level = Level;
        gained = 0;
        for (var i = 0; i < lines.Length; i++) gained += Counter.Value(0, lines[i].Xp, SinceLine(i));
        if (Level > level)
        {
            gauge.Before = 0;
            levelUpAt = Clock.Time;
            Sounds.Play("ui.level_up");
        }
        gauge.SetFillAmount(Within / (float)Whole, playSound: gained > before);
    }

    void Paint(Painter paint, Rect panel)
    {
        paint.Panel(panel);
        Heading.Draw(paint, new Vector2(panel.X + 24, panel.Y + 35), "Experience");
        var step = MathF.Min(XpLine.Step, LinesHeight / Math.Max(1, lines.Length));
        for (var i = 0; i < lines.Length; i++) PaintLine(paint, new(panel.X + 20, panel.Y + 78 + step * i, panel.Width - 40, step - 8), i);
        if (lines.Length == 0) paint.Text(Theme.Body, Note, new(panel.Centre.X, panel.Y + 240), Theme.Muted, Align.Centre);
        else
        {
            var width = paint.Text(Theme.Display, $"+{gained:N0}", new Vector2(panel.X + 24, panel.Y + 485), Theme.Text);
            paint.Text(Theme.Label, "XP", new Vector2(panel.X + 40 + width, panel.Y + 496), Theme.Muted.Lighter(.1f));
        }
        PaintLevel(paint, new(panel.X + 24, panel.Y + 552, panel.Width - 48, 72));
    }

    void PaintLine(Painter paint, Rect area, int place)
    {
        var line = lines[place];
        var since = SinceLine(place);

        // The line's empty place is shown before the line.
        var there = Easing.OutCubic(since / MotionTimes.Panel);
        if (there < 1) paint.Fill(area, Theme.Round, Theme.Ink.Fade(.3f * (1 - there)));
        XpLine.Draw(paint, area, line.Icon, line.Name, line.Times, line.Xp, since, isLatest: place == lines.Length - 1);
    }

    void PaintLevel(Painter paint, Rect area)
    {
        var disc = new Vector2(area.X + 36, area.Centre.Y);
        var y = area.Centre.Y - 30;
        using (paint.Scaled(disc, Counter.Punch(Clock.Time - levelUpAt ?? 1))) LevelDisc.Draw(paint, disc, Level + 1);
        var width = paint.Text(Theme.Caption, $"Level {Level + 1}", new Vector2(area.X + 92, y), Theme.Text);
        if (Level > levelBefore) paint.Text(Theme.Caption, "Level up!", new Vector2(area.X + 108 + width, y), Theme.Gold);
        paint.Text(Theme.Caption, $"{Within:N0} / {Whole:N0}", new Vector2(area.Right - 4, y), Theme.Muted.Lighter(.2f), Align.Right);
    }
}
