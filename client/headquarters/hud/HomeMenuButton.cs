using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A button of the headquarters' HUD that opens one of the large screens. These buttons stand on the left, one below the other. After four of them, a
/// second column begins.</summary>
public sealed class HomeMenuButton : Component
{
    private const float Width = 150, Height = 122, Step = 136, First = 177, Aside = 164;
    private const int InRow = 4;

    /// <summary>The style of a locked button, which shows what its building still needs.</summary>
    private static readonly ButtonStyle Shut = new(Theme.Disabled, Theme.Muted);

    public ScreenType Screen { get; private init; }
    public int Number { get; private init; }
    public string Picture { get; private init; } = "";

    /// <summary><c>number</c>: the button's place, counted down the first column and then down the second one. <c>building</c>: the building that unlocks the
    /// button. Null: the button is always there.</summary>
    public static UiRect Build(
        int number, string name, string picture, ScreenType screen,
        NotificationDotController? news = null, string? building = null)
    {
        var usable = new UiRect("Open", At.Full())
        {
            new JuicyButton { Style = ButtonStyle.Tool, Clicked = { () => UIManager.Instance!.GetScreen(screen)?.Show() } },
            HudParts.Drawing((paint, area) => PaintPlace(paint, area, name, picture)), HUDManager.Way(screen),
        };
        var place = new UiRect(name, At.Left(110 + number / InRow * Aside, First - number % InRow * Step, Width, Height)) { usable };
        if (news != null)
        {
            usable.Add(new UiRect("News", At.TopRight(-8, -6, 40, 40)) { news });
            news.Initialize();
        }
        var way = new HomeMenuButton { Screen = screen, Number = number, Picture = picture };
        if (building == null)
        {
            place.Add(way);
            return place;
        }

        var level = new Text { Style = Theme.Caption, Color = Theme.Muted.Lighter(.2f), HitTarget = false };
        var locked = new UiRect("Locked", At.Full())
        {
            new JuicyButton { Style = Shut, Clicked = { () => BuildingPurchaseScreen.Explain(building) } },
            new UiRect("Lock", At.Top(0, -20, 24, 24))
            {
                new Image { Sprite = Sprite.Of(Icon.Lock), Color = Theme.Muted, HitTarget = false },
            },
            new UiRect("Name", At.Top(0, -46, Width, 28)) { new Text { Value = name, Style = Theme.Caption, HitTarget = false } },
            new UiRect("Level", At.Full(4, 60, 4, 4)) { level },
        };
        place.Add(locked);

        // `WaitBuildingDone` stands outside of `place`, so that it notices its building while the button is hidden.
        return new UiRect($"{name} way", At.Full())
        {
            way,
            new WaitBuildingDone
            {
                IdToBuild = building, ParentObj = place, ActivateObj = usable, LockObj = locked, TextLevel = level, ShowIfNext = true,
            },
            place,
        };
    }

    /// <summary>Hides the button if its screen doesn't exist.</summary>
    protected override void OnStarted()
    {
        Node.Active = UIManager.Instance?.GetScreen(Screen) != null;
        if (!Node.Active && UIManager.Instance != null)
            Log.Error(
                $"The way to {Screen} is hidden: no screen has that TypeScreen. "
                + $"Write TypeScreen = ScreenType.{Screen} where the screen is made, and list it in Screens() of its subject.");
    }

    private static void PaintPlace(Painter paint, Rect area, string name, string picture)
    {
        paint.Picture(picture, new(area.X + 25, area.Y + 2, 100, 80));
        paint.Text(Theme.Caption, name, new(area.Centre.X, area.Bottom - 26), Theme.Text, Align.Centre);
    }
}
