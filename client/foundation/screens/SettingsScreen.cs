/*
 * Lets the player change volumes, notices, vibration and graphics, copy the account ID, and reach
 * the problem report and the privacy options. Build makes the tree once and leaves it closed; the
 * controls hold no settings of their own. At each opening OnShow copies the current values from
 * the managers and Prefs into them and subscribes the handlers, which write each change straight
 * back. OnHide detaches those handlers and saves, so every subscription in OnShow needs its
 * counterpart there.
 */
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using QZCore;

namespace Draskel.Client;

/// The player's own settings. Every change holds at once.
public sealed class SettingsScreen : UIScreen
{
    /// <summary>
    /// Stored as 1 or 0. Under another key the player's earlier choice would no longer be found,
    /// and notices would read as off.
    /// </summary>
    const string Notifications = "NotificationsEnabled";

    readonly Slider _soundsVolumeSlider = new(), _musicVolumeSlider = new();
    readonly Toggle _notificationsToggle = new(), _vibrationsToggle = new(), _batteryToggle = new();
    readonly Text _userIDText = new() { Style = Theme.Caption, Color = Theme.Muted };
    /// <summary>
    /// A field, unlike the support button, because OnShow sets its caption anew at each opening.
    /// </summary>
    readonly JuicyButton privacy = new() { Icon = Icon.Info };

    /// <summary>
    /// Hide and HideInstantly return at once when this is false, so the cross, a tap beside the
    /// panel and a replacing screen all depend on it.
    /// </summary>
    public override bool CanClose => true;

    public static UiRect Build()
    {
        var panel = new UiRect("Panel", At.Middle(0, 0, 760, 776)) { new Plate() };
        var screen = new SettingsScreen { _content = panel, _overlay = new(), AnimationType = Animation.Slide, CurrencyDisplay = TypeCurrencyDisplay.None };
        panel.Add(new UiRect("Title", At.TopLeft(240, -54, 400, 60)) { new Text { Value = "Settings", Style = Theme.Title, Align = Corner.Left } });
        panel.Add(new UiRect("Close", At.TopRight(-60, -52, 72, 64)) { ToolButton(Icon.Cross, screen.OnBackButtonClicked) });
        // The sides leave 760 - 28 - 28 = 704, the width of a Setting row. Five rows take 5 × 76 +
        // 4 × 8 = 412, so they end at 104 + 412 = 516 of the panel's 776. Another row adds 84,
        // towards the buttons at the bottom.
        panel.Add(new UiRect("Rows", At.Full(28, 104, 28, 0))
        {
            new Row { Vertical = true, Spacing = 8 },
            Setting("Sounds", Icon.Speaker, new UiRect(At.Right(-190, 0, 340, 56)) { screen._soundsVolumeSlider }),
            Setting("Music", Icon.Music, new UiRect(At.Right(-190, 0, 340, 56)) { screen._musicVolumeSlider }),
            Setting("Notices", Icon.Bell, new UiRect(At.Full(0, 0, 16, 0)) { screen._notificationsToggle }),
            Setting("Vibration", Icon.Hand, new UiRect(At.Full(0, 0, 16, 0)) { screen._vibrationsToggle }),
            Setting("Fast graphics", Icon.Bolt, new UiRect(At.Full(0, 0, 16, 0)) { screen._batteryToggle }),
        });

        var support = new JuicyButton { Caption = "Report a problem", Icon = Icon.Message };
        support.Clicked.Subscribe(screen, screen.OnSupportButtonClicked);
        screen.privacy.Clicked.Subscribe(screen, screen.OnPrivacyButtonClicked);
        panel.Add(new UiRect("Support", At.BottomLeft(200, 190, 344, 72)) { support });
        panel.Add(new UiRect("Privacy", At.BottomRight(-200, 190, 344, 72)) { screen.privacy });

        var id = new Button();
        id.Clicked.Subscribe(screen, screen.OnUserIDClicked);
        // A tap anywhere on the field copies the ID: the plate takes no hits, so it doesn't keep
        // them from the button.
        panel.Add(new UiRect("Player", At.Bottom(0, 100, 704, 64))
        {
            id, new Plate(Ground.Field) { HitTarget = false },
            new UiRect("Copy", At.Left(70, 0, 100, 40)) { new Text { Value = "Copy ID", Style = Theme.Caption } },
            new UiRect("Id", At.Full(140, 0, 16, 0)) { screen._userIDText },
        });
        panel.Add(new UiRect("Version", At.Bottom(0, 36, 700, 40)) { new Text { Value = $"Version {Device.Version}", Style = Theme.Caption, Color = Theme.Muted } });
        return Frame("Settings", screen);
    }

    /// Set first and heard afterwards, so that opening the screen changes nothing.
    public override void OnShow()
    {
        Log.Info("Settings screen shown");
        // The managers must exist by now: a missing one would throw here and leave the controls
        // after it unset and unheard.
        _soundsVolumeSlider.Value = AudioManager.Instance!.SoundsVolume;
        _soundsVolumeSlider.Changed.Subscribe(this, OnSoundsVolumeChanged);
        _musicVolumeSlider.Value = AudioManager.Instance.MusicVolume;
        _musicVolumeSlider.Changed.Subscribe(this, OnMusicVolumeChanged);
        // With nothing stored the default 0 gives off; only a stored 1 shows as on.
        _notificationsToggle.On = Prefs.Get(Notifications, 0) == 1;
        _notificationsToggle.Changed.Subscribe(this, OnNotificationsToggled);
        _vibrationsToggle.On = Haptics.On;
        _vibrationsToggle.Changed.Subscribe(this, OnVibrationToggled);
        _batteryToggle.On = PerformanceManager.Instance!.PerformanceModeEnabled;
        _batteryToggle.Changed.Subscribe(this, OnBatteryToggled);
        _userIDText.Value = SocialManager.Instance!.Account.Id;
        privacy.SetText(Umbrella.GDPR.GetPrivacyButtonText());
        Tracking.TrackEvent("HQ_Config_Opened");
    }

    /// <summary>
    /// Runs as the slide out begins, not when it ends, so the controls are already detached while
    /// the panel still moves.
    /// </summary>
    public override void OnHide()
    {
        _soundsVolumeSlider.Changed.Unsubscribe(OnSoundsVolumeChanged);
        _musicVolumeSlider.Changed.Unsubscribe(OnMusicVolumeChanged);
        _notificationsToggle.Changed.Unsubscribe(OnNotificationsToggled);
        _vibrationsToggle.Changed.Unsubscribe(OnVibrationToggled);
        _batteryToggle.Changed.Unsubscribe(OnBatteryToggled);

        // Not at each step of a slider.
        Prefs.Save();
    }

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
        // On gives a scale of .7, off gives 1. Opening the screen reads only
        // PerformanceModeEnabled, so the two must change together or the toggle would misstate the
        // scale.
        ScreenResolution.Instance!.Scale = value ? .7f : 1;
        PerformanceManager.Instance!.PerformanceModeEnabled = value;
    }

    public void OnUserIDClicked()
    {
        Device.Clipboard = SocialManager.Instance!.Account.Id;
        UIManager.Toast("Copied");
    }

    public void OnSupportButtonClicked() => Troubleshooter.Instance?.ShowScreen();
    public void OnPrivacyButtonClicked() => Umbrella.GDPR.OnPrivacyButtonClicked();
    public void OnBackButtonClicked() => Hide();

    static JuicyButton ToolButton(int icon, Action action)
    {
        var button = new JuicyButton { Icon = icon, Style = ButtonStyle.Tool };
        button.Clicked.Subscribe(button, action);
        return button;
    }

    /// <summary>
    /// The name serves as both node name and visible label. The control comes last, over the plate
    /// and the words; a toggle's rectangle spans the row but for 16 at one side.
    /// </summary>
    static UiRect Setting(string name, int icon, UiRect control) => new(name, At.Size(704, 76))
    {
        new Plate(Ground.Field),
        new UiRect(At.Left(40, 0, 32, 32)) { new Image { Sprite = Sprite.Of(icon), Color = Theme.Muted } },
        new UiRect(At.Left(190, 0, 220, 40)) { new Text { Value = name, Style = Theme.Body, Align = Corner.Left } },
        control,
    };
}
