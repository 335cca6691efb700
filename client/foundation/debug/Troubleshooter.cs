/*
 * Gathers log lines in memory, shows a form for a problem report, and mails what the player wrote
 * with a copy of the save and the log file. OnCreated starts the gathering and adds the form,
 * still hidden; OnFrame opens it by key or by a finger held in a corner, and opens the debug panel
 * in a like way. The Send button runs SendMail, which builds the letter from the fields, the
 * settings and the files, and hides the form before sending.
 */
using System.Text;
using System.Text.Json;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Publisher;

namespace Draskel.Client;

/// Sends a player's report with the save and the log. It also opens when the upper right corner is held.
public sealed class Troubleshooter : Manager<Troubleshooter>
{
    const string LogFile = "log.txt", SettingsFile = "report.json";
    const float Corner = .2f, DebugSeconds = 2;

    readonly StringBuilder logOutput = new();
    readonly TextInput mailField = new() { Hint = "Your address, if you want an answer" }, messageField = new() { Hint = "What went wrong?" };
    UiRect screen = null!;
    /// <summary>
    /// Seconds that a finger has been held in an upper corner. It returns to 0 when no finger is
    /// down or HideScreen runs; sliding out of the corner only halts it.
    /// </summary>
    float timeClicked;

    /// In a corner.
    public int secondsToHold { get; init; } = 4;

    public void ShowScreen()
    {
        messageField.Value = "";
        screen.Active = true;
        Haptics.Play(HapticPreset.Success);
    }

    public void HideScreen() => (screen.Active, timeClicked) = (false, 0);

    /// The player hears nothing of a failure: he has done what he could.
    public async Task SendMail()
    {
        if (messageField.Value.Length == 0)
        {
            RequiredFeedback();
            return;
        }

        // At version 1.4 and level 12 this is save_1.4_Level12.json; without a LevelManager
        // nothing follows "Level".
        var copy = $"save_{Device.Version}_Level{LevelManager.Instance?.CurrentLevel}.json";
        try
        {
            // Has to come before Attachments, which takes the log only if the file exists and
            // would otherwise miss the newest lines.
            WriteLogFile();
            var settings = ReadSettings();
            // The spread runs the Attachments iterator at once, so the save is copied before the
            // sending starts.
            var letter = new Letter(Subject(), Body(settings), [.. Attachments(copy)]);
            HideScreen();
            await Services.Mailer(settings).Send(letter);
            // The letter names its attachments by path, so the copy must stay until Send is done.
            // Without a save, no copy was made.
            if (Files.Exists(copy)) Files.Delete(copy);
        }
        catch (Exception e)
        {
            Log.Error($"The report can't be sent: {e.GetBaseException().Message}");
            // The failure may have come before the form was hidden above, for instance while
            // writing the log.
            HideScreen();
        }
    }

    public void RequiredFeedback()
    {
        Haptics.Play(HapticPreset.Failure);
        Tweens.Kill(messageField.Rectangle, complete: true);
        messageField.Rectangle.ShakePosition(.3f, new(25), vibrato: 30);
    }

    public void WriteLogFile() => Files.Append(LogFile, logOutput.ToString());

    protected override void OnCreated()
    {
        base.OnCreated();
        Log.Written.Subscribe(this, HandleLog);
        Node.Add(screen = BuildScreen());
    }

    protected override void OnFrame()
    {
        if (Keys.Down(Key.F2)) ShowScreen();
        if (Device.DebugBuild && Keys.Down(Key.F1)) DebugPanel.Show();

        Finger? finger = null;
        foreach (var each in Fingers.All)
            if (finger == null && each.Active) finger = each;
        if (finger == null)
        {
            timeClicked = 0;
            return;
        }

        // As parts of the window, with y growing upwards: in a window of 1000 by 2000, a finger at
        // (900, 1700) gives (0.9, 0.85), which lies in the upper right corner.
        var place = finger.Position / Device.Window;
        var (isRight, isLeft) = (place.X > 1 - Corner, place.X < Corner);
        if (place.Y <= 1 - Corner || !isRight && !isLeft) return;
        timeClicked += Clock.Delta;
        if (timeClicked <= (Device.DebugBuild ? DebugSeconds : secondsToHold)) return;
        // Reached again in each frame while the finger stays. ShowScreen would empty the message
        // and vibrate every time, and DebugPanel.Show returns early while its panel lives.
        if (isRight) screen.Active = true;
        else DebugPanel.Show();
    }

    void HandleLog(LogLine line) => logOutput.Append($"{line.Type}: {line.Text} {line.Stack}\n");

    /// <summary>
    /// Null from Read and a file that holds JSON null both give default settings; malformed JSON
    /// throws, and SendMail catches it.
    /// </summary>
    static MailSettings ReadSettings() => Files.Read(SettingsFile) is { } text ? JsonSerializer.Deserialize<MailSettings>(text) ?? new() : new();
    static string Subject() => $"{(Device.DebugBuild ? "DEV" : "❗️ PROD")} Issue: {Device.AppId} v{Device.Version} - ID: {Services.Analytics.DeviceId}";

    string Body(MailSettings settings)
    {
        var (device, player) = (Services.Analytics.DeviceId, SocialManager.Instance?.Account.Id);
        return $"""

                    A player encountered an issue on {Device.AppId}
                    🔢 VERSION: {Device.Version}
                    💻 PLATFORM: {Device.Platform}
                    📉 ANALYTICS: {settings.DeviceConsole}{device}
                    👾 BACKEND: {settings.PlayerConsole}{player}
                    🆔 DEVICE ID: {device}
                    💌 PLAYER MAIL: {mailField.Value}
                    🛠️ DEVELOPMENT: {Device.DebugBuild}

                    📣 MESSAGE:
                    {messageField.Value}
            """;
    }

    static IEnumerable<string> Attachments(string copy)
    {
        if (SaveManager.HasSave)
        {
            Files.Copy(Path.GetFileName(SaveManager.SaveFilePath), copy);
            yield return Path.Combine(Files.Folder, copy);
        }
        if (Files.Exists(LogFile)) yield return Path.Combine(Files.Folder, LogFile);
    }

    UiRect BuildScreen()
    {
        var send = new JuicyButton { Caption = "Send", Style = ButtonStyle.Next };
        var cancel = new JuicyButton { Caption = "Cancel" };
        send.Clicked.Subscribe(this, () => MainThread.Forget(SendMail(), "Sending the report"));
        cancel.Clicked.Subscribe(this, HideScreen);
        var built = new UiRect("Report", At.Full())
        {
            new Canvas { SortingOrder = 300 }, new Plate(Ground.Dim),
            new UiRect("Panel", At.Middle(0, 0, 860, 480))
            {
                new Plate(),
                new UiRect("Title", At.Top(0, -60, 780, 60)) { new Text { Value = "Report a problem", Style = Theme.Title } },
                new UiRect("Message", At.Middle(0, 60, 780, 72)) { messageField },
                new UiRect("Address", At.Middle(0, -30, 780, 72)) { mailField },
                new UiRect("Cancel", At.BottomLeft(230, 72, 360, 72)) { cancel },
                new UiRect("Send", At.BottomRight(-230, 72, 360, 72)) { send },
            },
        };
        // Left active, the form would cover the game from the start.
        built.Active = false;
        return built;
    }
}
