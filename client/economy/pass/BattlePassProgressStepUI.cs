using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Shows how far the player is from the next step, also when he wins points while he looks at it.</summary>
public sealed class BattlePassProgressStepUI : Graphic
{
    private const float Seconds = .25f;

    private float _share, _count;
    private int _step, _span = 1;
    private bool _isEnd;

    public BattlePassProgressStepUI() => HitTarget = false;

    /// <summary>The player's points on the way to the next step, such as "70 / 250", or "MAX" after the last step.</summary>
    public string Progress => _isEnd && _share >= 1 ? "MAX" : $"{(int)_count} / {_span}";

    public void UpdateProgress(int currentStep, int currentXP, int maxXP, bool end, bool animated)
    {
        Tweens.Kill(this, complete: true);
        var goal = end ? 1 : currentXP / (float)maxXP;
        if (!animated)
        {
            Begin(goal, currentXP);
            return;
        }

        if (currentStep == _step)
        {
            Run(goal, currentXP);
            return;
        }

        // Completes the old step before the new one begins.
        Run(1, _span).OnComplete(() =>
        {
            Begin(end ? 1 : 0, 0);
            if (!end) Run(goal, currentXP);
        });

        void Begin(float from, float xp)
        {
            _step = currentStep;
            _span = maxXP;
            _isEnd = end;
            _share = from;
            _count = xp;
        }
    }

    protected override void Paint(Painter paint, Rect area)
    {
        var bar = new Rect(area.X + 190, area.Centre.Y - 14, area.Width - 390, 28);
        paint.Text(Theme.Label, $"Step {_step}", new(bar.X - 20, bar.Centre.Y), Theme.Text, Align.Right);
        Bar.Draw(paint, bar, _share, Theme.Accent);
        if (_isEnd && _share >= 1) paint.Text(Theme.Label, "MAX", new(bar.Right + 20, bar.Centre.Y), Theme.Text);
        else paint.Text(Theme.Label, $"{(int)_count} / {_span}", new(bar.Right + 20, bar.Centre.Y), Theme.Text);
    }

    private Tween Run(float goal, float xp)
    {
        var (fromShare, fromCount) = (_share, _count);
        return Tweens.To(this, static () => 0f, Fill, 1f, Seconds);

        void Fill(float way)
        {
            _share = fromShare + (goal - fromShare) * way;
            _count = fromCount + (xp - fromCount) * way;
        }
    }
}
