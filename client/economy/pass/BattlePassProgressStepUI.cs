using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Shows how far the player is from the next step, also when he wins points while he looks at it.</summary>
public sealed class BattlePassProgressStepUI : Graphic
{
    const float Seconds = .25f;

    float share, count;
    int step, span = 1;
    bool isEnd;

    public BattlePassProgressStepUI() => HitTarget = false;

    /// <summary>The player's points on the way to the next step, such as "70 / 250", or "MAX" after the last step.</summary>
    public string Progress => isEnd && share >= 1 ? "MAX" : $"{(int)count} / {span}";

    public void UpdateProgress(int currentStep, int currentXP, int maxXp, bool end, bool animated)
    {
        Tweens.Kill(this, complete: true);
        var goal = end ? 1 : currentXP / (float)maxXp;
        if (!animated)
        {
            Begin(goal, currentXP);
            return;
        }

        if (currentStep == step)
        {
            Run(goal, currentXP);
            return;
        }

        // Completes the old step before the new one begins.
        Run(1, span).OnComplete(() =>
        {
            Begin(end ? 1 : 0, 0);
            if (!end) Run(goal, currentXP);
        });

        void Begin(float from, float xp)
        {
            step = currentStep;
            span = maxXp;
            isEnd = end;
            share = from;
            count = xp;
        }
    }

    protected override void Paint(Painter paint, Rect area)
    {
        var bar = new Rect(area.X + 190, area.Centre.Y - 14, area.Width - 390, 28);
        paint.Text(Theme.Label, $"Step {step}", new(bar.X - 20, bar.Centre.Y), Theme.Text, Align.Right);
        Bar.Draw(paint, bar, share, Theme.Accent);
        if (isEnd && share >= 1) paint.Text(Theme.Label, "MAX", new(bar.Right + 20, bar.Centre.Y), Theme.Text);
        else paint.Text(Theme.Label, $"{(int)count} / {span}", new(bar.Right + 20, bar.Centre.Y), Theme.Text);
    }

    Tween Run(float goal, float xp)
    {
        var (fromShare, fromCount) = (share, count);
        return Tweens.To(this, static () => 0f, Fill, 1f, Seconds);

        void Fill(float way)
        {
            share = fromShare + (goal - fromShare) * way;
            count = fromCount + (xp - fromCount) * way;
        }
    }
}
