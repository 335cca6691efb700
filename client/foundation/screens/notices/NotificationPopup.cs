using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>A banner from above that can be tapped.</summary>
public sealed class NotificationPopup : Component
{
    /// <summary>How far the banner hangs below its container while it is shown. In the head of a page, it stands higher.</summary>
    public const float BelowContainer = 50;

    /// <summary>The banner's width. It fits between the two speakers of a dialogue at home.</summary>
    public const float Width = 560;

    private const float SecondsToRead = 3, Hidden = 200, Shown = -BelowContainer, InHead = 48, Moves = .3f, Height = 112, Left = 108, Right = 20;
    private const float Gap = 10, Margin = 8, Room = Width - Left - Right;

    private readonly Image _icon = new() { Sprite = Sprite.Of(Icon.Bell), Color = Theme.Accent };
    private readonly Text _title = new() { Style = Theme.Label, Align = Corner.Left };
    private readonly Text _message = new() { Style = Theme.Caption, Align = Corner.BottomLeft, Color = Theme.Muted };
    private Action? _action;
    private Tween? _life;

    public void Setup(Sprite? icon, string title, string message, Action? onTap)
    {
        if (icon != null)
        {
            _icon.Sprite = icon;
            _icon.Color = Color.White;
        }
        _title.Value = TextMeasure.CutWords(_title.Style, title, Room);

        // Line breaks are meant for dialogs, which are wider.
        _message.Value = TextMeasure.CutWords(_message.Style, message.Replace('\n', ' '), Room);
        _action = onTap;

        // Long names and reasons take a second line.
        var (head, words) = (HeightOf(_title), HeightOf(_message));
        var height = MathF.Max(Height, head + Gap + words + 2 * Margin);
        var edge = (height - head - Gap - words) / 2;
        ((UiRect)Node).Size = new(Width, height);
        _title.Rectangle.Place(At.Full(Left, edge, Right, edge + words + Gap));
        _message.Rectangle.Place(At.Full(Left, edge + head + Gap, Right, edge));
    }

    /// <summary>Shows the banner: it slides down, stays to be read, and slides away. <c>inHead</c>: it stands higher, in the head of a page. <c>gone</c>:
    /// called when it has gone, even if all tweens were stopped. Otherwise, no other banner would ever come.</summary>
    public void Play(bool inHead, Action gone)
    {
        var rect = (UiRect)Node;
        _life = Tweens.Sequence()
            .Append(rect.Anchored(new(0, inHead ? InHead : Shown), Moves).Ease(Ease.OutBack))
            .Interval(SecondsToRead)
            .Append(rect.Anchored(new(0, Hidden), Moves).Ease(Ease.InSine))
            .OnKill(rect.Destroy)
            .OnKill(gone);
    }

    /// <summary>Runs the banner's action, and closes the banner.</summary>
    public void OnTap()
    {
        _action?.Invoke();
        _life?.Kill(complete: true);
    }

    /// <summary>Removes the banner at once, without letting it slide away.</summary>
    public void Withdraw() => _life?.Kill();

    private static float HeightOf(Text text) => TextMeasure.Size(text.Style, text.Value, Room).Y;

    [Template(nameof(NotificationPopup))]
    private static Node Build()
    {
        var popup = new NotificationPopup();
        return new UiRect("Notice", At.Top(0, Hidden, Width, Height))
        {
            Pivot = Corner.Top,
            Components = { popup, new Plate(), new Button { Clicked = { popup.OnTap } } },
            Children =
            {
                new UiRect("Icon", At.Left(60, 0, 48, 48)) { popup._icon },
                new UiRect("Title") { popup._title },
                new UiRect("Message") { popup._message },
            },
        };
    }
}
