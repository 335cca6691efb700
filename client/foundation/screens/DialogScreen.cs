using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// The one message box. What must be acknowledged goes through it.
public sealed class DialogScreen : UIScreen
{
    public enum DialogType { Info = 0, Warning = 1, Error = 2 }

    readonly Text _titleText = new() { Style = Theme.Title }, _messageText = new() { Style = Theme.Body };
    readonly JuicyButton _okButton = new() { Style = ButtonStyle.Next, Caption = "OK!" }, _cancelButton = new() { Caption = "CANCEL" };
    readonly UiRect okPlace, cancelPlace;

    DialogScreen()
    {
        okPlace = new UiRect("Ok", At.Bottom(0, 72, 300, 72)) { _okButton };
        cancelPlace = new UiRect("Cancel", At.Bottom(0, 72, 300, 72)) { _cancelButton };
    }

    public override bool CanClose => true;

    public static UiRect Build()
    {
        var panel = new UiRect("Panel", At.Middle(0, 0, 760, 420)) { new Plate() };
        var dialog = new DialogScreen { _content = panel, _overlay = new(), CurrencyDisplay = TypeCurrencyDisplay.None, OnOpenAudioClip = new("ui.dialog") };
        panel.Add(new UiRect("Title", At.Top(0, -62, 680, 60)) { dialog._titleText });
        panel.Add(new UiRect("Message", At.Full(40, 130, 40, 110)) { dialog._messageText });
        panel.Add(dialog.okPlace);
        panel.Add(dialog.cancelPlace);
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

        // Alone in the middle, together side by side.
        var apart = onOk != null && onCancel != null ? 166 : 0;
        okPlace.Anchored = okPlace.Anchored with { X = apart };
        cancelPlace.Anchored = cancelPlace.Anchored with { X = -apart };
        AllowOverlayClose = onOk == null && onCancel == null;
    }

    public override void OnShow() { }
    public override void OnHide() { }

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
