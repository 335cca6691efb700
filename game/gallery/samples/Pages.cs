using Draskel.Engine;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Shows pages that scroll down one after the other, and a question in front of them.</summary>
internal static class Pages
{
    [Scene("look/pages")]
    private static Node Build()
    {
        var pager = new Pager { StartingPage = 2 };
        UiRect question = null!;
        question = new UiRect("Question", At.Full())
        {
            Active = false,
            Components = { new Canvas { OverrideSorting = true, SortingOrder = 2000 }, new Plate(PlateStyle.Dim) },
            Children = { Sure(() => question.Active = false) },
        };
        return new()
        {
            new UiRect("Screen")
            {
                new Canvas(),
                new Image { Gradient = new(Theme.Room.Top, Theme.Room.Bottom), GradientVertical = true },
                question,
                new UiRect("View", At.Middle(0, 40, 1000, 760))
                {
                    new ScrollArea(), pager,
                    new UiRect("Pages")
                    {
                        Page("Experience", "+250 <sprite name=xp>", "To the headquarters", () => question.Active = true),
                        Page("Carried out", "14 things, worth <sprite name=gold> 3,200", "Next", pager.Next),
                        Page("You made it out", "Nobody else did.", "Next", pager.Next),
                    },
                },
            },
        };
    }

    private static UiRect Page(string title, string text, string next, Action click) => new(title)
    {
        new UiRect(At.Full(40))
        {
            new Plate(),
            new UiRect(At.Top(0, -120, 800, 100)) { Sparks() },
            new UiRect(At.Top(0, -120, 800, 100)) { new Text { Value = title, Style = Theme.Display } },
            new UiRect(At.Middle(0, 0, 800, 100)) { new Text { Value = text, Style = Theme.Title } },
            new UiRect(At.Bottom(0, 90, 400, 88)) { new Button { Caption = next, Style = ButtonStyle.Next, Clicked = { click } } },
        },
    };

    private static UiRect Sure(Action close) => new("Panel", At.Middle(0, 0, 560, 340))
    {
        new Plate(),
        new UiRect(At.Top(0, -100, 500, 60)) { new Text { Value = "Leave everything behind?", Style = Theme.Title } },
        new UiRect(At.Bottom(-130, 80, 230, 80)) { new Button { Caption = "Leave", Style = ButtonStyle.Danger, Clicked = { close } } },
        new UiRect(At.Bottom(130, 80, 230, 80)) { new Button { Caption = "Stay", Key = Key.Escape, Clicked = { close } } },
    };

    /// <summary>An effect in the interface. Its lengths are in units of the canvas, like those of models there.</summary>
    private static ParticleEffect Sparks() => new()
    {
        Look = new Emitter
        {
            Rate = 12, Lifetime = 1.6f, Radius = 300, Speed = 120, Spread = 30, Gravity = 60,
            Shape = ParticleShape.Star, Size = 14, EndSize = 4, Color = 0xFFC53D,
        },
        Loop = true, PlayWhenEnabled = true,
    };
}
