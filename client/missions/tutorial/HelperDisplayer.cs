using Draskel.Engine.Themes;

namespace Draskel.Client;

/// Shows the steps of a lesson one after the other, then the way on.
public sealed class HelperDisplayer : Component
{
    const float SecondsBetween = 2;

    readonly List<UiRect> steps = [];
    UiRect leave = null!;

    public static UiRect Build(string title, (int Icon, string Text)[] lines, UiRect leave, out HelperDisplayer displayer)
    {
        displayer = new HelperDisplayer { leave = leave };
        var lesson = new UiRect(title, At.Full())
        {
            displayer, leave,
            new UiRect("Title", At.Top(0, -70, 900, 60)) { new Text { Value = title, Style = Theme.Title } },
        };
        for (var i = 0; i < lines.Length; i++)
        {
            var step = new UiRect($"Step {i + 1}", At.Middle((i - 1) * 390, 20, 360, 300))
            {
                new Plate(Ground.Field),
                new UiRect("Icon", At.Top(0, -84, 96, 96)) { new Image { Sprite = Sprite.Of(lines[i].Icon), Color = Theme.Accent } },
                new UiRect("Words", At.Bottom(0, 76, 320, 110)) { new Text { Value = lines[i].Text, Style = Theme.Body } },
            };
            displayer.steps.Add(step);
            lesson.Add(step);
        }
        return lesson;
    }

    public void Display() => Run(ShowSteps());

    IEnumerator<Wait> ShowSteps()
    {
        foreach (var step in steps) step.Active = false;
        leave.LocalScale = Vector3.Zero;
        foreach (var step in steps)
        {
            step.Active = true;
            step.PunchScale(new(.06f), .25f, vibrato: 3);
            yield return Wait.Seconds(SecondsBetween);
        }
        leave.Scale(1, .5f).Ease(Ease.OutBack);
    }
}
