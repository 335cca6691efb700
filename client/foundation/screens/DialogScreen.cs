using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// The one message box. What must be acknowledged goes through it.
public sealed class DialogScreen : UIScreen
{
    public enum DialogType { Info = 0, Warning = 1, Error = 2 }

    const float Width = 640, Gap = 32, TitleTop = 96, TextTop = 138, ButtonHeight = 80, ButtonsTop = 40, Appears = .25f, DiscLands = .1f;

    readonly Text _titleText = new() { Style = Theme.Title }, _messageText = new() { Style = Theme.Body, Color = Theme.Muted.Lighter(.2f) };
    readonly JuicyButton _okButton = new() { Style = ButtonStyle.Next }, _cancelButton = new();
    readonly UiRect messagePlace, okPlace, cancelPlace, disc = new("Disc", At.Top(0, 0, 96, 96)) { new Painted(PaintDisc) { HitTarget = false } };

    DialogScreen()
    {
        messagePlace = new UiRect("Message", At.Top(0, 0, Width - 2 * Gap, 0)) { _messageText };
        okPlace = new UiRect("Ok") { _okButton };
        cancelPlace = new UiRect("Cancel") { _cancelButton };
    }

    public override bool CanClose => true;

    public static UiRect Build()
    {
        var panel = new UiRect("Panel", At.Size(Width, 0)) { new Plate() };
        var dialog = new DialogScreen { _content = panel, _overlay = new(), CurrencyDisplay = TypeCurrencyDisplay.None, OnOpenAudioClip = new("ui.dialog") };
        panel.Add(new UiRect("Title", At.Top(0, -TitleTop, Width - 2 * Gap, 60)) { dialog._titleText });
        panel.Add(dialog.messagePlace);
        panel.Add(dialog.okPlace);
        panel.Add(dialog.cancelPlace);
        panel.Add(dialog.disc);
        return Frame("Dialog", dialog);
    }

    /// Replaces whatever the dialog shows at the moment. A button without an action isn't shown.
    public static void Show(DialogType type, string title, string message, Action? onOk, Action? onCancel, string okText = "OK!", string cancelText = "CANCEL")
    {
        if (UIManager.Instance is not { } manager) return;
        Log.Warn($"Showing dialog screen:{title} - {message}");
        if (manager.GetScreen<DialogScreen>() is not { } dialog) return;
        dialog.Setup(type, title, message, onOk, onCancel, okText, cancelText);
        dialog.Show();
    }

    public void Setup(DialogType type, string title, string message, Action? onOk, Action? onCancel, string okText = "OK!", string cancelText = "CANCEL")
    {
        (_titleText.Value, _messageText.Value) = (title, message);
        Prepare(_okButton, okPlace, onOk, okText);
        Prepare(_cancelButton, cancelPlace, onCancel, cancelText);

        // As high as its words, with one wide button or two beside each other.
        var (height, hasBoth) = (_messageText.NaturalSize.Y, onOk != null && onCancel != null);
        messagePlace.Place(At.Top(0, -TextTop - height / 2, Width - 2 * Gap, height));
        _content.SizeDelta = new(Width, TextTop + height + ButtonsTop + (onOk == null && onCancel == null ? 0 : ButtonHeight + Gap));
        var wide = hasBoth ? (Width - 3 * Gap) / 2 : Width - 2 * Gap;
        var apart = hasBoth ? (wide + Gap) / 2 : 0;
        okPlace.Place(At.Bottom(apart, Gap + ButtonHeight / 2, wide, ButtonHeight));
        cancelPlace.Place(At.Bottom(-apart, Gap + ButtonHeight / 2, wide, ButtonHeight));
        AllowOverlayClose = onOk == null && onCancel == null;
    }

    public override void Show()
    {
        var wasOpen = IsOpen;
        base.Show();
        if (wasOpen) return;
        _content.Scale(1, Appears).Ease(Ease.OutCubic).From(new Vector3(.92f));
        disc.Scale(1, Appears).Delay(DiscLands).Ease(Ease.OutBack).From(Vector3.Zero);
    }

    public override void OnShow() { }
    public override void OnHide() { }

    static void PaintDisc(Painter paint, Rect area)
    {
        paint.Disc(area.Centre, area.Width / 2, new Ramp(Theme.Accent.Lighter(.15f), Theme.Accent.Darker(.12f)));
        paint.Icon(Icon.Info, Theme.LargeIcon, area.Centre, Theme.White);
    }

    void Prepare(JuicyButton button, UiRect place, Action? action, string text)
    {
        place.Active = action != null;
        button.SetText(text);
        button.Clicked.Clear();
        button.Clicked.Subscribe(this, () =>
        {
            action?.Invoke();
            Hide();
        });
    }
}
