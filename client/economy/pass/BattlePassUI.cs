using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The track of a pass: its steps from left to right, premium rewards above them, free ones below.</summary>
public sealed class BattlePassUI : Component
{
    public const float StepWidth = 240, Height = 772;

    /// <summary>How much room is left before the first step, for the glow around its rewards.</summary>
    public const float Edge = 30;

    /// <summary>How far the middle of the line, of the premium rewards and of the free rewards is below the track's upper edge.</summary>
    private const float Line = 386, Premium = 167, Free = 605;

    private readonly BattlePassRewardUI[] _rewards;
    private readonly BattlePass _pass;

    public BattlePassUI(BattlePass pass)
    {
        _pass = pass;
        _rewards =
        [
            .. pass.ListStep.SelectMany(static step =>
                new[] { new BattlePassRewardUI { IsBig = false }, new BattlePassRewardUI { IsBig = step.BigPreview } }),
        ];
    }

    /// <summary>The free and the premium reward of each step, in turn.</summary>
    public IReadOnlyList<BattlePassRewardUI> Rewards => _rewards;

    /// <summary>The first reward that can be collected. Lessons point to it.</summary>
    public BattlePassRewardUI? SelectFirstAvailableRewardTutorial() => Array.Find(_rewards, static reward => reward.Reward.CanCollect);

    /// <summary>The reward to which the screen scrolls first: one that can be collected, or otherwise one of the next step.</summary>
    public BattlePassRewardUI? FirstToSee() => SelectFirstAvailableRewardTutorial() ?? _rewards.ElementAtOrDefault(NextStep().Step * 2);

    public UiRect Dress()
    {
        var track = new UiRect("Track", At.Size(Edge + _pass.ListStep.Count * StepWidth + 20, Height)) { this, HudParts.Drawing(PaintLine) };
        for (var i = 0; i < _rewards.Length; i++)
        {
            var step = _pass.ListStep[i / 2];
            var x = Edge + (i / 2 + .5f) * StepWidth;
            track.Add(_rewards[i].Dress(At.TopLeft(x, i % 2 == 0 ? -Free : -Premium, StepWidth - 20, BattlePassRewardUI.Height)));
            _rewards[i].InitReward(i % 2 == 0 ? step.FreeReward : step.PremiumReward);
        }

        UpdateBattlePassUI();
        return track;
    }

    public void UpdateBattlePassUI()
    {
        var first = SelectFirstAvailableRewardTutorial();
        foreach (var reward in _rewards) reward.SetState(isFirst: reward == first);
    }

    /// <summary>The next step, counted from 0, and how many of its points the player has. <c>End</c>: all steps are reached.</summary>
    public (int Step, int Gained, int Span, bool End) NextStep()
    {
        var reached = _pass.GetLevelBattlePass();
        if (reached >= _pass.ListStep.Count) return (reached, 1, 1, true);
        var from = reached == 0 ? 0 : _pass.ListStep[reached - 1].XPNeeded;
        return (reached, _pass.XPBattlePass - from, _pass.ListStep[reached].XPNeeded - from, false);
    }

    private void PaintLine(Painter paint, Rect area)
    {
        var (reached, gained, span, end) = NextStep();
        var line = new Rect(area.X + Edge, area.Y + Line - 12, area.Width - Edge, 24);
        paint.Fill(line, 0, Theme.Trough);
        var length = end ? line.Width : MathF.Max(0, (reached - .5f + gained / (float)span) * StepWidth);
        paint.Fill(line.Inset(0, 4, 0, 4) with { Width = length }, 0, new Ramp(Theme.Accent.Lighter(.28f), Theme.Accent));
        for (var i = 0; i < _pass.ListStep.Count; i++)
        {
            var disc = new Vector2(line.X + (i + .5f) * StepWidth, line.Centre.Y);
            paint.Blur(Rect.Around(disc + new Vector2(0, 4), 60), 30, 10, Theme.Shade.Fade(.5f));
            paint.Disc(disc, 30, i < reached ? new Ramp(Theme.Accent.Lighter(.25f), Theme.Accent) : new Ramp(Theme.Line, Theme.Raised));
            paint.LitEdge(Rect.Around(disc, 60), 30, .5f, .05f);
            paint.Text(Theme.Label, $"{i + 1}", disc, i < reached ? Theme.OnAccent : Theme.Text, Align.Centre);
        }
    }
}
