using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Online;
using QZCore;

namespace Draskel.Client;

/// <summary>The player's settings, which take effect at once. Here he also leaves a raid, or at home the game.</summary>
public sealed class SettingsScreen : UIScreen
{
    private const string Notifications = "NotificationsEnabled";
    private const float Width = 900, Height = 964, NameWidth = 424;
    private const float RowHeight = 67, RowWidth = Width - 2 * Panels.Margin, Half = (RowWidth - 16) / 2;

    private readonly Slider _soundsVolumeSlider = new(), _musicVolumeSlider = new();
    private readonly Toggle _notificationsToggle = new(), _vibrationsToggle = new(), _batteryToggle = new(), _fullScreen = new();
    private readonly Text _userIdText = new() { Style = Theme.Caption, Color = Theme.Muted, Align = Corner.Right };
    private readonly JuicyButton _name = new() { Style = ButtonStyle.Second }, _privacy = new() { Icon = Icon.Info };

    private readonly UiRect _leaving = new("Leave"), _quitting = new("Quit");
    private readonly JuicyButton _leave = new() { Style = ButtonStyle.Danger }, _quit = new() { Caption = "Quit the game", Icon = Icon.Exit };

    public override bool CanClose => true;

    private static bool IsInFirstLesson => GameManager.IsInRaid && TutorialRaid.IsDue;

    public static UiRect Build()
    {
        SettingsScreen screen = null!;
        screen = new()
        {
            Content = Panels.Titled("Settings", Width, Height, () => screen.OnBackButtonClicked()), Overlay = new(),
            AnimationType = Animation.Slide, CurrencyDisplay = TypeCurrencyDisplay.None, PauseGameInSolo = true,
        };
        screen.Content.Add(screen.Rows());
        screen._leave.Clicked.Add(screen.AskToLeave);
        screen._quit.Clicked.Add(Quit);
        screen._leaving.Add(screen._leave);
        screen._quitting.Add(screen._quit);
        screen.Content.Add(screen._leaving);
        screen.Content.Add(screen._quitting);
        screen.Content.Add(screen.Foot());
        return Frame("Settings", screen);
    }

    public override void Show()
    {
        ShowWaysOut();
        base.Show();
    }

    /// <summary>Sets each control before it subscribes to it, so that opening the screen changes nothing.</summary>
    public override void OnShow()
    {
        Log.Info("Settings screen shown");
        _soundsVolumeSlider.Value = AudioManager.Instance!.SoundsVolume;
        _soundsVolumeSlider.Changed.Subscribe(UntilDisabled, OnSoundsVolumeChanged);
        _musicVolumeSlider.Value = AudioManager.Instance.MusicVolume;
        _musicVolumeSlider.Changed.Subscribe(UntilDisabled, OnMusicVolumeChanged);
        _notificationsToggle.On = Prefs.Get(Notifications, 0) == 1;
        _notificationsToggle.Changed.Subscribe(UntilDisabled, OnNotificationsToggled);
        _vibrationsToggle.On = Haptics.On;
        _vibrationsToggle.Changed.Subscribe(UntilDisabled, OnVibrationToggled);
        _batteryToggle.On = PerformanceManager.Instance!.PerformanceModeEnabled;
        _batteryToggle.Changed.Subscribe(UntilDisabled, OnBatteryToggled);
        _fullScreen.On = Device.FullScreen;
        _fullScreen.Changed.Subscribe(UntilDisabled, OnScreenToggled);
        _userIdText.Value = SocialManager.Instance!.Account.Id;
        ShowName(SocialManager.Instance.Account);

        // The server may take a new name only after the player has closed the screen in which he wrote it.
        SocialManager.Notices.OnAccountUpdated.Subscribe(UntilDisabled, ShowName);
        _privacy.SetText(Umbrella.GDPR.GetPrivacyButtonText());
        Tracking.TrackEvent("HQ_Config_Opened");
    }

    /// <summary>Saved here, and not at each step of a slider.</summary>
    public override void OnHide() => Prefs.Save();

    public void OnSoundsVolumeChanged(float value) => AudioManager.Instance!.SoundsVolume = value;
    public void OnMusicVolumeChanged(float value) => AudioManager.Instance!.MusicVolume = value;
    public void OnVibrationToggled(bool value) => Haptics.On = value;

    public void OnNotificationsToggled(bool value)
    {
        Prefs.Set(Notifications, value ? 1 : 0);
        Prefs.Save();
    }

    public void OnBatteryToggled(bool value)
    {
        ScreenResolution.Instance!.Scale = value ? ScreenResolution.PerformanceScale : 1;
        PerformanceManager.Instance!.PerformanceModeEnabled = value;
    }

    private static void OnScreenToggled(bool value) => Device.FullScreen = value;

    public void OnUserIdClicked()
    {
        Device.Clipboard = SocialManager.Instance!.Account.Id;
        var note = DamageNumbersDisplayer.Instance?.CopiedToClipboardPrefab.Spawn(_userIdText.Node.Position);
        note?.Node.SetParent(Node);
    }

    public void OnSupportButtonClicked() => Troubleshooter.Instance?.ShowScreen();
    public void OnPrivacyButtonClicked() => Umbrella.GDPR.OnPrivacyButtonClicked();
    public void OnBackButtonClicked() => Hide();

    /// <summary>Closes the screen when the session ends: a player whose connection broke is at home then, and can't leave a raid there.</summary>
    protected override void OnCreated() => MultiplayerManager.OnDisconnectedEvent.Subscribe(this, () =>
    {
        if (IsOpen) Hide();
    });

    /// <summary>Keeps the switch up to date, because F11 also changes between window and full screen.</summary>
    protected override void OnFrame() => _fullScreen.On = Device.FullScreen;

    /// <summary>Shows the button that leaves the raid, the one that quits the game, or both. Both are there in the first lesson, from which a player can't go
    /// home.</summary>
    private void ShowWaysOut()
    {
        _leaving.Active = GameManager.IsInRaid;
        _quitting.Active = !_leaving.Active || IsInFirstLesson;
        var (width, apart) = _leaving.Active && _quitting.Active ? (Half, (RowWidth - Half) / 2) : (RowWidth, 0);
        _leaving.Place(At.Bottom(-apart, 212, width, 72));
        _quitting.Place(At.Bottom(apart, 212, width, 72));
        _leave.SetText(IsInFirstLesson ? "Start over" : "Leave the raid");
        _leave.Icon = IsInFirstLesson ? 0 : Icon.Exit;
    }

    private static void Quit()
    {
        if (IsInFirstLesson) Ask("Quit the game?", "This lesson starts over the next time.", static () => Device.Quits = true, "Quit");
        else Device.Quits = true;
    }

    private void AskToLeave()
    {
        if (IsInFirstLesson)
        {
            Ask("Start over?", "This lesson begins anew.", () =>
            {
                Hide();
                TutorialRaid.Restart();
            }, "Start over");
            return;
        }
        var price = RaidEndManager.Instance is not { LeavingCosts: true } ? ""
            : RaidEndManager.Instance.Open!.Kit!.Gear.Any() ? "What you carry is lost.\nAt home you can get back what you wore at the start."
            : "What you carry is lost.";
        Ask("Leave the raid?", price, Leave, "Leave");
    }

    private static void Ask(string title, string price, Action leave, string yes) =>
        DialogScreen.Show(DialogScreen.DialogType.Warning, title, price, leave, static () => { }, yes, "Stay", okCosts: true);

    private void Leave()
    {
        Hide();
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
    }

    private void ShowName(Account account) => _name.SetText(TextMeasure.Cut(Theme.Label, account.DisplayName, NameWidth - 48));

    private void OnNameClicked()
    {
        if (UIManager.Instance?.GetScreen<ChooseNameScreen>() is not { } naming) return;
        naming.SetScreenToDisplayWhenHide(this);
        naming.Show();
    }

    private UiRect Rows()
    {
        _name.Clicked.Add(OnNameClicked);
        var copy = new Button { Clicked = { OnUserIdClicked } };
        return new("Rows", At.Full(Panels.Margin, Panels.Top, Panels.Margin, 180))
        {
            new Row { Vertical = true, Spacing = 7 },
            Setting("Name", Icon.Person, new(At.Right(-224, 0, NameWidth, 58)) { _name }),
            Setting("Sounds", Icon.Speaker, Volume(_soundsVolumeSlider)),
            Setting("Music", Icon.Music, Volume(_musicVolumeSlider)),
            Setting("Fast graphics", Icon.Bolt, Switch(_batteryToggle)),
            Setting("Full screen", Icon.Expand, Switch(_fullScreen)),
            Setting("Vibration", Icon.Hand, Switch(_vibrationsToggle)),
            Setting("Notifications", Icon.Bell, Switch(_notificationsToggle)),
            Setting("Copy your ID", Icon.KeyCard, new(At.Full()) { copy, new UiRect(At.Full(280, 0, 24, 0)) { _userIdText } }),
        };
    }

    private UiRect Foot()
    {
        _privacy.Clicked.Add(OnPrivacyButtonClicked);
        var support = new JuicyButton { Caption = "Report a problem", Icon = Icon.Message, Clicked = { OnSupportButtonClicked } };
        var version = new Text { Value = $"Version {Device.Version}", Style = Theme.Caption, Color = Theme.Muted };
        return new("Foot", At.Bottom(0, 92, RowWidth, 136))
        {
            new UiRect("Support", At.TopLeft(Half / 2, -36, Half, 72)) { support },
            new UiRect("Privacy", At.TopRight(-Half / 2, -36, Half, 72)) { _privacy },
            new UiRect("Version", At.Bottom(0, 20, RowWidth, 40)) { version },
        };
    }

    private static UiRect Switch(Toggle toggle) => new(At.Full(0, 0, 16, 0)) { toggle };

    private static UiRect Volume(Slider slider) => new(At.Full())
    {
        new CustomGraphic((paint, area) =>
            paint.Text(Theme.Label, $"{slider.Value * 100:0}", new(area.Right - 24, area.Centre.Y), Theme.Text, Align.Right)),
        new UiRect(At.Right(-271, 0, 330, RowHeight)) { slider },
    };

    private static UiRect Setting(string name, int icon, UiRect control) => new(name, At.Size(RowWidth, RowHeight))
    {
        new Plate(PlateStyle.Field),
        new UiRect(At.Left(40, 0, 32, 32)) { new Image { Sprite = Sprite.Of(icon), Color = Theme.Muted.Lighter(.1f) } },
        new UiRect(At.Left(190, 0, 220, 40)) { new Text { Value = name, Style = Theme.Body, Align = Corner.Left } },
        control,
    };
}
