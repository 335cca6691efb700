/*
 * Shows a notice as a banner that slides in, waits and slides out again. Show builds the node,
 * fills it through Setup, connects the button to OnTap and starts the sequence. The clean-up hangs
 * on the sequence's kill callback, which destroys the node and then calls gone.
 */
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// A banner from above that can be tapped.
public sealed class NotificationPopup : Component
{
    /// <summary>
    /// Heights and times of the slide: the sequence takes .3 + 3 + .3 = 3.6 in all.
    /// </summary>
    const float Hidden = 200, Shown = -50, Moves = .3f, Stays = 3;

    readonly Image _icon = new() { Sprite = Sprite.Of(Icon.Bell) };
    readonly Text _title = new() { Style = Theme.Label, Align = Corner.Left }, _message = new() { Style = Theme.Caption, Align = Corner.Left, Color = Theme.Muted };
    Action? action;

    public static void Show(UiRect container, UIManager.InGameNotification notice, Action gone)
    {
        var popup = new NotificationPopup();
        var button = new Button();
        var node = new UiRect("Notice", At.Top(0, Hidden, 620, 112))
        {
            popup, new Plate(), button,
            new UiRect("Icon", At.Left(60, 0, 48, 48)) { popup._icon },
            new UiRect("Title", At.Full(108, 16, 20, 56)) { popup._title },
            new UiRect("Message", At.Full(108, 58, 20, 14)) { popup._message },
        };
        popup.Setup(notice.icon, notice.title, notice.message, notice.onTap);
        button.Clicked.Subscribe(popup, popup.OnTap);
        node.SetParent(container, keepWorld: false);
        Tweens.Sequence()
            .Append(node.Anchored(new(0, Shown - 30), Moves).Ease(Ease.OutBack))
            .Interval(Stays)
            .Append(node.Anchored(new(0, Hidden), Moves).Ease(Ease.InSine))
            .OnKill(() =>
            {
                node.Destroy();
                gone();
            });
    }

    public void Setup(Sprite? icon, string title, string message, Action? onTap)
    {
        // Without an icon of its own, the notice keeps the bell set in the field.
        if (icon != null) _icon.Sprite = icon;
        (_title.Value, _message.Value, action) = (title, message, onTap);
    }

    public void OnTap()
    {
        // The action runs before the banner's tweens are completed and killed; without an action,
        // a tap only does the latter.
        action?.Invoke();
        Tweens.Kill(Node, complete: true);
    }
}
