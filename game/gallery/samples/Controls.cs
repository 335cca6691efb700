/*
 * Builds a full-screen sample of the interface: a title over three panels of 600 by 560, placed at
 * the left, the centre and the right. Build makes the screen and calls one method per panel;
 * Buttons and Settings fill theirs through the small helpers Tool and Setting. The controls have
 * no handlers here, so the scene shows looks and states only. Sizes are fixed numbers that have to
 * add up inside each panel, so a new entry means checking the sums again.
 */
using Draskel.Engine;
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Shows buttons, text fields, sliders and toggles, and some texts.</summary>
internal static class Controls
{
    [Scene("look/controls")]
    private static Node Build() => new()
    {
        new UiRect("Screen")
        {
            new Canvas(),
            new Image { Gradient = new(Theme.Room.Top, Theme.Room.Bottom), GradientVertical = true },
            new UiRect("Title", At.TopLeft(320, -54, 600, 80))
            {
                new Text { Value = "Controls", Style = Theme.Display, Align = Corner.Left },
            },
            Buttons(),
            Settings(),
            Texts(),
        },
    };

    /// <summary>
    /// The margin of 32 leaves 600 - 64 = 536 for the width of each entry. In height, 88 + 4 * 72
    /// for the entries and 4 * 24 for the gaps make 472 of the 496 available, too little room for
    /// another button.
    /// </summary>
    private static UiRect Buttons() => new("Buttons", At.TopLeft(320, -410, 600, 560))
    {
        new Plate(),
        new UiRect("List", At.Full(32))
        {
            new Row { Vertical = true, Spacing = 24 },
            new UiRect("Play", At.Size(536, 88)) { new Button { Caption = "Play", Style = ButtonStyle.Next } },
            new UiRect("Sell", At.Size(536, 72)) { new Button { Caption = "Sell for 150", Icon = Icon.Coins, Style = ButtonStyle.Price } },
            new UiRect("Delete", At.Size(536, 72)) { new Button { Caption = "Delete all", Icon = Icon.Trash, Style = ButtonStyle.Danger } },
            new UiRect("Later", At.Size(536, 72)) { new Button { Caption = "Level 5", Icon = Icon.Lock, Interactable = false } },
            new UiRect("Tools", At.Size(536, 72))
            {
                new Row { Spacing = 16 },
                Tool(Icon.ChevronLeft), Tool(Icon.Gear), Tool(Icon.Friends), Tool(Icon.Map), Tool(Icon.Cross),
            },
        },
    };

    /// <summary>
    /// Five of these with gaps of 16 take 5 * 94 + 4 * 16 = 534, which just fits the 536 of the
    /// Tools row.
    /// </summary>
    private static UiRect Tool(int icon) => new(At.Size(94, 72)) { new Button { Icon = icon, Style = ButtonStyle.Tool } };

    /// <summary>
    /// Six settings of 76 with five gaps of 8 take 496 of the 528 that the margin of 16 leaves, so
    /// a seventh would not fit. One toggle is on and the other keeps its default, to show both
    /// states.
    /// </summary>
    private static UiRect Settings() => new("Settings", At.Top(0, -410, 600, 560))
    {
        new Plate(),
        new UiRect("List", At.Full(16))
        {
            new Row { Vertical = true, Spacing = 8 },
            Setting("Name", Icon.Person, new UiRect(At.Right(-150, 0, 280, 56)) { new TextInput { Value = "Nova" } }),
            Setting("Sounds", Icon.Speaker, new UiRect(At.Right(-150, 0, 280, 56)) { new Slider { Max = 100, Value = 80 } }),
            Setting("Music", Icon.Music, new UiRect(At.Right(-150, 0, 280, 56)) { new Slider { Max = 100, Value = 35 } }),
            Setting("Fast graphics", Icon.Bolt, new UiRect(At.Full(0, 0, 10, 0)) { new Toggle { On = true } }),
            Setting("Vibration", Icon.Hand, new UiRect(At.Full(0, 0, 10, 0)) { new Toggle() }),
            Setting("Health", Icon.Heart, new UiRect(At.Right(-150, 0, 280, 24))
            {
                new Slider { Look = SliderLook.Bar, Value = .7f, Color = Theme.Danger },
            }),
        },
    };

    /// <summary>
    /// Icon and name sit at fixed places on the left. The control brings its own placement, so the
    /// caller must keep it clear of them: inputs and sliders hang from the right edge, and toggles
    /// span the row. The width of 568 is the panel's 600 less 16 on either side.
    /// </summary>
    private static UiRect Setting(string name, int icon, UiRect control) => new(name, At.Size(568, 76))
    {
        new Plate(PlateStyle.Field),
        new UiRect(At.Left(40, 0, 32, 32)) { new Image { Sprite = Sprite.Of(icon), Color = Theme.Muted } },
        new UiRect(At.Left(190, 0, 220, 40)) { new Text { Value = name, Style = Theme.Body, Align = Corner.Left } },
        control,
    };

    private static UiRect Texts() => new("Texts", At.TopRight(-320, -410, 600, 560))
    {
        new Plate(PlateStyle.Glass),
        new UiRect(At.Full(28))
        {
            new Text
            {
                // The with expression makes a changed copy, so Theme.Body keeps its size for the
                // other texts. The value mixes bold, colour, size and sprite tags, with sprites
                // picked both by name and by index, to put the tag parser through its cases in one
                // text that also has to wrap.
                Style = Theme.Body with { Size = 32 }, Align = Corner.TopLeft,
                Value = "A <b>rare</b> rifle pays <sprite name=gold> <color=gold>450</color>, an <color=#C896FF>epic</color> one "
                    + "<sprite index=13> 12. <size=65>Sell both</size> <sprite name=check> or keep them "
                    + "<sprite name=star><sprite name=star><sprite name=star_grey>",
            },
        },
        new UiRect(At.Bottom(0, 140, 540, 90))
        {
            new Text
            {
                Value = "Level up!", Style = Theme.Display,
                Gradient = new(Theme.Gold.Lighter(.5f), Theme.Accent), GradientOn = true,
            },
        },
        new UiRect(At.Bottom(0, 56, 540, 60)) { new Text { Value = "Right of the middle", Style = Theme.Caption, Align = Corner.Right } },
    };
}
