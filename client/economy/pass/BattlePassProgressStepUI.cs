using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// How far it is to the next step. What was won while the player looks at it counts up in front of him.
public sealed class BattlePassProgressStepUI : Graphic
{
    const float Seconds = .25f;

    float share, count;
    int step, span = 1;
    bool isEnd;

    public BattlePassProgressStepUI() => HitTarget = false;

    /// "70 / 250", or "MAX".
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

        // First the old one fills up.
        Run(1, span).OnComplete(() =>
        {
            Begin(end ? 1 : 0, 0);
            if (!end) Run(goal, currentXP);
        });

        void Begin(float from, float xp) => (step, span, isEnd, share, count) = (currentStep, maxXp, end, from, xp);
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
        return Tweens.To(this, static () => 0, way => (share, count) = (fromShare + (goal - fromShare) * way, fromCount + (xp - fromCount) * way), 1, Seconds);
    }
}
