using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The game's only message box, for all that the player has to acknowledge.</summary>
public sealed class DialogScreen : UIScreen
{
    public enum DialogType { Info = 0, Warning = 1, Error = 2 }

    private const float Width = 740, Gap = Dialog.Padding, TitleTop = 96, TextTop = 138, TextTopAlone = 84;
    private const float ButtonsTop = 40, ButtonHeight = Dialog.ButtonHeight;

    private readonly Text _titleText = new() { Style = Theme.Title }, _messageText = new() { Style = Theme.Body, Color = Theme.Muted.Lighter(.2f) };
    private readonly Answer _okButton = new() { Style = ButtonStyle.Next, IgnoresBlocker = true };
    private readonly JuicyButton _cancelButton = new() { IgnoresBlocker = true };
    private readonly FadeGroup _appearing = new();
    private readonly List<(string Message, Action Ask)> _waiting = [];
    private TextInput? _refused;
    private Func<string>? _currentMessage;
    private float _shownAt;

    public override bool CanClose => true;
    protected override bool MayOpenByItself => true;

    public static UiRect Build()
    {
        var dialog = new DialogScreen
        {
            Content = new("Panel", At.Size(Width, 0)), Overlay = new(), CurrencyDisplay = TypeCurrencyDisplay.None,
            OnOpenAudioClip = new("ui.dialog"),
        };
        dialog.Content.Add(dialog._appearing);
        dialog.Content.Add(new UiRect("Face", At.Full())
        {
            new Plate(),
            new UiRect("Title", At.Top(0, -TitleTop, Width - 2 * Gap, 60)) { dialog._titleText },
            new UiRect("Message", At.Top(0, 0, Width - 2 * Gap, 0)) { dialog._messageText },
            new UiRect("Ok") { dialog._okButton },
            new UiRect("Cancel") { dialog._cancelButton },
            new UiRect("Disc", At.Top(0, 0, 96, 96)) { new CustomGraphic(dialog.PaintDisc) },
        });
        var frame = Frame("Dialog", dialog);
        frame.Add(new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.Dialog });
        return frame;
    }

    /// <summary>Shows a message, after the one that the player is still reading. A button without an action isn't shown. <c>cancelCosts</c>: the player would
    /// lose something by cancelling. Escape doesn't press the cancel button then, since players press it to get rid of any dialog. <c>okCosts</c>: the player
    /// would lose something by agreeing. The OK button is red then, and F presses the cancel button. <c>okIcon</c>: the icon on the OK button.
    /// <c>okMustBeChosen</c>: no key presses the OK button before the player has moved the focus ring to it. <c>canLeave</c>: the dialog can be closed without
    /// an answer. <c>follows</c>: gives the message anew in each frame, for words that change while the dialog is open.</summary>
    public static void Show(
        DialogType type, string title, string message, Action? onOk, Action? onCancel, string okText = "OK!", string cancelText = "CANCEL",
        bool cancelCosts = false, bool okCosts = false, bool canLeave = false, bool okMustBeChosen = false, int okIcon = 0,
        Func<string>? follows = null)
    {
        if (UIManager.Instance is not { } manager) return;
        Log.Warn($"Showing dialog screen:{title} - {message}");
        if (manager.GetScreen<DialogScreen>() is not { } dialog) return;
        dialog._waiting.RemoveAll(other => other.Message == message);
        if (dialog.IsOpen && !Says(message)) dialog._waiting.Add((message, Ask));
        else Ask();

        void Ask()
        {
            dialog.Setup(type, title, message, onOk, onCancel, okText, cancelText);
            dialog._cancelButton.Key = cancelCosts ? Key.None : Key.Escape;
            dialog._cancelButton.OtherKey = okCosts ? Key.F : Key.None;
            dialog._okButton.Style = okCosts ? ButtonStyle.Danger : okMustBeChosen ? ButtonStyle.Own : ButtonStyle.Next;
            dialog._okButton.Icon = okIcon;
            dialog._okButton.MustBeChosen = okMustBeChosen;
            dialog._currentMessage = follows;
            if (canLeave)
            {
                dialog._okButton.OtherKey = Key.None;
                dialog.AllowOverlayClose = true;
            }
            dialog.Show();
        }
    }

    /// <summary>Closes the message, read or not, because it isn't true any more.</summary>
    public static void TakeBack(string message)
    {
        if (UIManager.Instance?.GetScreen<DialogScreen>() is not { } dialog) return;
        dialog._waiting.RemoveAll(other => other.Message == message);
        if (Says(message)) dialog.Hide();
    }

    /// <summary>Moves the focus to this text field once the open dialog is closed. The dialog says why the field's text was refused, and the player can then
    /// correct it at once.</summary>
    public static void FocusAfterwards(TextInput field)
    {
        if (UIManager.Instance?.GetScreen<DialogScreen>() is { IsOpen: true } dialog) dialog._refused = field;
    }

    public static bool Says(string message) =>
        UIManager.Instance?.GetScreen<DialogScreen>() is { IsOpen: true } dialog && dialog._messageText.Value == message;

    public void Setup(
        DialogType type, string title, string message, Action? onOk, Action? onCancel, string okText = "OK!", string cancelText = "CANCEL")
    {
        _titleText.Value = title;
        _messageText.Value = message;
        _currentMessage = null;
        Prepare(_okButton, onOk, okText);
        Prepare(_cancelButton, onCancel, cancelText);

        // Makes the panel as high as its words, with one wide button or two side by side.
        var height = _messageText.NaturalSize.Y;
        var hasBoth = onOk != null && onCancel != null;
        var top = title.Length > 0 ? TextTop : TextTopAlone;
        _messageText.Rectangle.Place(At.Top(0, -top - height / 2, Width - 2 * Gap, height));
        Content.SizeDelta = new(Width, top + height + ButtonsTop + (onOk == null && onCancel == null ? 0 : ButtonHeight + Gap));
        var wide = hasBoth ? (Width - 3 * Gap) / 2 : Width - 2 * Gap;
        var apart = hasBoth ? (wide + Gap) / 2 : 0;
        _okButton.Rectangle.Place(At.Bottom(apart, Gap + ButtonHeight / 2, wide, ButtonHeight));
        _cancelButton.Rectangle.Place(At.Bottom(-apart, Gap + ButtonHeight / 2, wide, ButtonHeight));
        _okButton.OtherKey = onCancel == null ? Key.Escape : Key.None;
        AllowOverlayClose = onOk == null && onCancel == null;
    }

    public override void Show()
    {
        var wasOpen = IsOpen;
        base.Show();
        if (wasOpen) return;
        _shownAt = Clock.Time;
        OnFrame();
    }

    public override void OnShow() { }
    public override void OnHide()
    {
        if (_refused is { Node.ActiveInTree: true } field) field.Focus();
        _refused = null;
    }

    public override void ForgetNext() => _waiting.Clear();

    protected override void ShowNext(bool instantly)
    {
        if (_waiting.Count == 0) return;
        var next = _waiting[0];
        _waiting.RemoveAt(0);
        next.Ask();

        // The player may have pressed twice to close the message before.
        IgnoreHaste();
    }

    /// <summary>Animated without tweens: a lost connection kills them all, just when this dialog has to report it.</summary>
    protected override void OnFrame()
    {
        var share = Easing.Share(Clock.Time, _shownAt, MotionTimes.Panel);
        _appearing.Alpha = share;
        Content.LocalScale = new(.92f + .08f * Easing.OutCubic(share));

        if (_currentMessage is not { } getMessage) return;

        // `getMessage` may open another dialog, whose words must not be replaced by these.
        var message = getMessage();
        if (_currentMessage == getMessage) _messageText.Value = message;
    }

    private void PaintDisc(Painter paint, Rect area) => Dialog.DrawDisc(paint, area.Centre, Icon.Info, Theme.Accent, Clock.Time - _shownAt);

    private void Prepare(JuicyButton button, Action? action, string text)
    {
        button.Node.Active = action != null;
        button.SetText(text);
        button.Clicked.Clear();
        button.Clicked.Subscribe(this, () =>
        {
            action?.Invoke();
            Hide();
        });
    }

    private sealed class Answer : JuicyButton
    {
        public bool MustBeChosen { get; set; }

        protected override bool TakesKeys => !MustBeChosen || Keys.Pointed == this;
    }
}
