using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A button that offers what the player can do where he stands, such as opening a box. The thing's name stands beside it.</summary>
public sealed class ContextualActionButtonController : Component
{
    public const int
        OpenCrateIcon = Icon.Box, UseHealingStationIcon = Icon.Heart, HackAutomaticTurretIcon = Icon.Plug,
        CallHelicopterIcon = Icon.Helicopter, ExtractIcon = Icon.Exit, ExecuteIcon = Icon.Skull, AssistIcon = Icon.Help,
        LootIcon = Icon.Hand, EquipIcon = Icon.Swap, LookIcon = Icon.Search;

    // The button's size, and how it pops up. It begins at `PopsFrom` of its size, so that a player in a hurry can press it in its first frame.
    private const float LeastWidth = 300, Height = 72, PopSeconds = .25f, PopsFrom = .2f;

    /// <summary><c>Furniture</c>: the width of key, icon and margins beside the caption. <c>NameMargin</c>: around the thing's name. <c>NameGap</c>: between name and
    /// button.</summary>
    private const float Furniture = 150, NameMargin = 18, NameGap = 12;

    private Action? _onClick;

    public required JuicyButton JuicyButton { get; init; }
    public required Node TutorialFinger { get; init; }

    public bool IsShown => Node.Active;
    public int Glyph => JuicyButton.Icon;
    public string ActionText => JuicyButton.Caption;
    public string ContextText { get; private set; } = "";

    /// <summary>The area that the button covers, with the name beside it.</summary>
    public UiRect Room { get; } = new("Room", At.Full());

    /// <summary><c>height</c>: of the button's middle, above the screen's lower edge.</summary>
    public static UiRect Build(float height, Key key, ButtonStyle style, out ContextualActionButtonController controller)
    {
        var button = new JuicyButton { Style = style, Key = key };
        var finger = LessonHand.Build(At.BottomRight(20, -4, 72, 72));
        var made = controller = new() { JuicyButton = button, TutorialFinger = finger };
        button.Clicked.Subscribe(made, () => made._onClick?.Invoke());
        var root = new UiRect($"Offer {key}", At.Bottom(0, height, LeastWidth, Height))
        {
            made,
            new UiRect("Pop", At.Full())
            {
                new CustomGraphic(made.PaintContext) { HitTarget = false },
                new UiRect("Button", At.Full()) { button },
                finger,
            },
        };
        root.Add(made.Room);
        root.Active = false;
        return root;
    }

    /// <summary>Replaces the offer that was shown before.</summary>
    public void Show(string action, string context, int sign, Action click)
    {
        JuicyButton.Caption = action;
        ContextText = context;
        JuicyButton.Icon = sign;
        _onClick = click;
        ((UiRect)Node).SizeDelta = new(Math.Max(LeastWidth, TextMeasure.Width(Theme.Label, action) + Furniture), Height);
        Room.Place(At.Full(context.Length == 0 ? 0 : -NameGap - NameWidth(context), 0, 0, 0));
        Node.Active = true;
    }

    public void Hide()
    {
        _onClick = null;
        Node.Active = false;
    }

    protected override void OnEnabled()
    {
        var pop = Node.Children[0];
        Tweens.Kill(pop);
        pop.Scale(1, PopSeconds).Ease(Ease.OutBack).From(new Vector3(PopsFrom));
    }

    private static float NameWidth(string name) => TextMeasure.Width(Theme.Body, name) + 2 * NameMargin;

    private void PaintContext(Painter paint, Rect button)
    {
        if (ContextText.Length == 0) return;
        // The name stands to the left of the button, because the dash button is on the right.
        var width = NameWidth(ContextText);
        var label = new Rect(button.X - NameGap - width, button.Y + 9, width, 48);
        paint.Glass(label);
        paint.Text(Theme.Body, ContextText, label.Centre, Theme.Text, Align.Centre);
    }
}
