using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The experience of a raid, line by line, and the level that it leads to.</summary>
public sealed class SharedEndScreen : Component
{
    private const float LinesHeight = 360;

    private readonly GaugeDisplayer _gauge = new() { AudioSource = new() { Clip = new("ui.experience") } };
    private (string Name, int Icon, int Times, int Xp)[] _lines = [];
    private int _xpBefore, _levelBefore, _gained;
    private float _age;
    private float? _levelUpAt;

    /// <summary>Shown in place of the lines if there are none.</summary>
    public string Note { get; private set; } = "";

    /// <summary>True: the experience is counted to its end at once.</summary>
    public bool IsHurried { get; set; }

    private static LevelManager Levels => LevelManager.Instance!;
    private int Level => Levels.LevelData.GetLevel(_xpBefore + _gained);
    private int Within => _xpBefore + _gained - Levels.LevelData.GetMaxXP(Level - 1);
    private int Whole => Levels.LevelData.GetXPForNextLevel(Level);

    public UiRect Dress(At at) => new("Experience", at)
    {
        this, HudParts.Drawing(Paint), new UiRect("Gauge", At.Bottom(44, 70, 504, 28)) { _gauge, _gauge.AudioSource! },
    };

    public void Init()
    {
        List(Levels.GetXPBonus());
        _xpBefore = Levels.CurrentXP;
        _gained = 0;
        _age = 0;
        _levelUpAt = null;
        IsHurried = false;
        _levelBefore = Level;
        _gauge.Before = Within / (float)Whole;
        _gauge.SetFillAmount(_gauge.Before, playSound: false);
        Note = _lines.Length == 0 ? "Nothing this time" : "";
    }

    /// <summary>Shows no experience, since the lesson has to be repeated.</summary>
    public void Postpone()
    {
        _lines = [];
        Note = "This lesson starts over and pays at its end";
    }

    /// <summary>Builds a panel with the same lines, which are counted already.</summary>
    public XpPanel Sum() => new()
    {
        Lines = _lines, Sum = _gained, Level = Level + 1, Before = Math.Max(0, Within - _gained), After = Within, Whole = Whole, Next = NextGoal(),
    };

    /// <summary>Pays each bonus when its line is counted, and sets it to 0: a player who leaves half-way isn't paid twice.</summary>
    public IEnumerator<Wait> XpBannerSequence(IReadOnlyList<XpBonus> bonuses, Action completed)
    {
        var due = List(bonuses);
        for (var paid = 0; paid < due.Length;)
        {
            yield return Wait.Frame;

            // The counting waits while a new level is shown.
            if (UIManager.Instance?.GetScreen<LevelUpScreen>() is { IsOpen: true }) continue;
            _age = IsHurried ? EndOf(due.Length) : _age + Clock.Delta;
            Count();
            for (; paid < due.Length && _age >= EndOf(paid); paid++)
            {
                Levels.AddXPDirect(_lines[paid].Xp);
                due[paid].Xp = 0;
            }
        }
        yield return Wait.Until(static () => UIManager.Instance?.GetScreen<LevelUpScreen>() is not { IsOpen: true });
        completed();
    }

    /// <summary>The player's next reward. Levels have rewards up to the tenth. Then there are ranks, and battle passes without end.</summary>
    private static (string When, string What) NextGoal()
    {
        if (Levels.Levels.NextReward() is var (level, reward)) return ($"At level {level}", reward);
        if (SocialManager.Instance?.Rating is { NextEloTier: { } rank } rating && rank.RequiredElo > rating.Elo)
            return ($"At a rating of {rank.RequiredElo:N0}", $"Rank: {rank.Tier}");
        var pass = BattlePassManager.Instance!.Current;
        var left = BattlePassManager.Instance.Passes.GetTimeLeft();
        var step = pass.GetLevelBattlePass();
        return step < pass.ListStep.Count ? ($"At {pass.ListStep[step].XPNeeded:N0} points", $"Battle pass: step {step + 1}")
            : (left.TotalDays < 2 ? "Soon" : $"In {left.Days} days", "A new battle pass");
    }

    private static float EndOf(int line) => line * XpLine.Delay + MotionTimes.Count;

    private static int IconOf(XpBonus bonus) => Array.Find(Levels.LevelData.XPData, data => data.Description == bonus.Description)?.Type switch
    {
        XPType.Kills => Icon.Skull,
        XPType.KillPlayer => Icon.Users,
        XPType.Container => Icon.Box,
        XPType.Extract => Icon.Helicopter,
        XPType.RevivePlayer => Icon.Heart,
        XPType.DistanceWalk => Icon.Shoe,
        _ => Icon.Star,
    };

    private XpBonus[] List(IReadOnlyList<XpBonus> bonuses)
    {
        XpBonus[] due = [.. bonuses.Where(bonus => bonus.Xp >= 1)];
        _lines = [.. due.Select(bonus => (bonus.Description, IconOf(bonus), bonus.Times, (int)bonus.Xp))];
        return due;
    }

    private float SinceLine(int line) => _age - line * XpLine.Delay;

    private void Count()
    {
        var before = _gained;
        var level = Level;
        _gained = 0;
        for (var i = 0; i < _lines.Length; i++) _gained += Counter.Value(0, _lines[i].Xp, SinceLine(i));
        if (Level > level)
        {
            _gauge.Before = 0;
            _levelUpAt = Clock.Time;
            Sounds.Play("ui.level_up");
        }
        _gauge.SetFillAmount(Within / (float)Whole, playSound: _gained > before);
    }

    private void Paint(Painter paint, Rect panel)
    {
        paint.Panel(panel);
        Heading.Draw(paint, new Vector2(panel.X + 24, panel.Y + 35), "Experience");
        var step = MathF.Min(XpLine.Step, LinesHeight / Math.Max(1, _lines.Length));
        for (var i = 0; i < _lines.Length; i++) PaintLine(paint, new(panel.X + 20, panel.Y + 78 + step * i, panel.Width - 40, step - 8), i);
        if (_lines.Length == 0) paint.Text(Theme.Body, Note, new(panel.Centre.X, panel.Y + 240), Theme.Muted, Align.Centre);
        else
        {
            var width = paint.Text(Theme.Display, $"+{_gained:N0}", new Vector2(panel.X + 24, panel.Y + 485), Theme.Text);
            paint.Text(Theme.Label, "XP", new Vector2(panel.X + 40 + width, panel.Y + 496), Theme.Muted.Lighter(.1f));
        }
        PaintLevel(paint, new(panel.X + 24, panel.Y + 552, panel.Width - 48, 72));
    }

    private void PaintLine(Painter paint, Rect area, int place)
    {
        var line = _lines[place];
        var since = SinceLine(place);

        // The line's empty place is shown before the line.
        var there = Easing.OutCubic(since / MotionTimes.Panel);
        if (there < 1) paint.Fill(area, Theme.Round, Theme.Ink.Fade(.3f * (1 - there)));
        XpLine.Draw(paint, area, line.Icon, line.Name, line.Times, line.Xp, since, isLatest: place == _lines.Length - 1);
    }

    private void PaintLevel(Painter paint, Rect area)
    {
        var disc = new Vector2(area.X + 36, area.Centre.Y);
        var y = area.Centre.Y - 30;
        using (paint.Scaled(disc, Counter.Punch(Clock.Time - _levelUpAt ?? 1))) LevelDisc.Draw(paint, disc, Level + 1);
        var width = paint.Text(Theme.Caption, $"Level {Level + 1}", new Vector2(area.X + 92, y), Theme.Text);
        if (Level > _levelBefore) paint.Text(Theme.Caption, "Level up!", new Vector2(area.X + 108 + width, y), Theme.Gold);
        paint.Text(Theme.Caption, $"{Within:N0} / {Whole:N0}", new Vector2(area.Right - 4, y), Theme.Muted.Lighter(.2f), Align.Right);
    }
}
