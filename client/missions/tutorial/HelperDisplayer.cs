using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Shows the steps of a lesson one after the other, and then the button that leads on.</summary>
public sealed class HelperDisplayer : Component
{
    private const float SecondsBetween = 2, StepWidth = 390;

    /// <summary>One step: a picture, and then its words.</summary>
    private sealed record StepHelper(UiRect Sprite, UiRect Text)
    {
        private const float Pops = .3f, Pause = .1f;

        public void Activate() => Tweens.Sequence()
            .Append(Sprite.Scale(1, Pops).Ease(Ease.OutBack)).Interval(Pause).Append(Text.Scale(1, Pops).Ease(Ease.OutBack));

        public void UnActivate() => Sprite.LocalScale = Text.LocalScale = Vector3.Zero;
    }

    private readonly List<StepHelper> _steps = [];
    private Coroutine? _showing;
    private bool _isHurried, _wasShown;
    private UiRect _exitButtonText = null!;

    public static UiRect Build(string title, (int Icon, string Text)[] lines, UiRect leave, out HelperDisplayer displayer)
    {
        displayer = new HelperDisplayer { _exitButtonText = leave };
        var lesson = new UiRect(title, At.Full())
        {
            displayer,
            new UiRect("Title", At.Top(0, -70, 900, 60)) { new Text { Value = title, Style = Theme.Title } },
        };
        for (var i = 0; i < lines.Length; i++)
        {
            var picture = new UiRect("Icon", At.Top(0, -84, 96, 96)) { new Image { Sprite = Sprite.Of(lines[i].Icon), Color = Theme.Accent } };
            var words = new UiRect("Words", At.Bottom(0, 76, 320, 110)) { new Text { Value = lines[i].Text, Style = Theme.Body } };
            displayer._steps.Add(new(picture, words));
            lesson.Add(new UiRect($"Step {i + 1}", At.Middle((i - 1) * StepWidth, 20, 360, 300)) { new Plate(PlateStyle.Field), picture, words });
        }
        lesson.Add(new UiRect("Hurry", At.Full()) { new Button { Key = Key.F, TakesRing = false, Clicked = { displayer.Hurry } } });
        lesson.Add(leave);
        return lesson;
    }

    public void Display()
    {
        Stop(_showing);
        _showing = Run(ShowSteps());
    }

    public void DisplayLeaveButton() => _exitButtonText.Scale(1, .5f).Ease(Ease.OutBack);

    /// <summary>Called for a click or Enter: shows all steps that are still to come at once.</summary>
    private void Hurry() => _isHurried = true;

    private IEnumerator<Wait> ShowSteps()
    {
        // A player who has closed the page before its button came needn't wait for it again.
        _isHurried = _wasShown;
        _wasShown = true;
        foreach (var step in _steps) step.UnActivate();
        _exitButtonText.LocalScale = Vector3.Zero;
        foreach (var step in _steps)
        {
            step.Activate();
            var next = Clock.Time + SecondsBetween;
            yield return Wait.Until(() => _isHurried || Clock.Time >= next);
        }
        DisplayLeaveButton();
    }
}
