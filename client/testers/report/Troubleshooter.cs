using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Publisher;

namespace Draskel.Client;

/// <summary>Lets the player report a problem, and sends his save and the log with it. F2 opens the report, and so does holding the upper right corner of the
/// screen. F1 or the upper left corner opens the testers' options.</summary>
public sealed class Troubleshooter : Manager<Troubleshooter>
{
    private const string LogFile = "log.txt", SettingsFile = "report.json";
    private const float Corner = .2f, DebugSeconds = 2;

    /// <summary>At most how many letters of the log are kept for a report: enough for hours of normal play.</summary>
    private const int MostLetters = 1 << 20;

    private readonly StringBuilder _logOutput = new();
    private readonly TextInput _mailField = new() { Hint = "Your address, if you want an answer" };
    private readonly TextInput _messageField = new() { Hint = "What went wrong?" };
    private readonly JuicyButton _send = new() { Style = ButtonStyle.Next };
    private readonly Text _note = new() { Style = Theme.Caption, Color = Theme.Muted };
    private UiRect _screen = null!;
    private float _timeClicked;

    public static Notice OnToggled { get; } = new();

    public bool IsOpen => _screen.Active;

    /// <summary>How long a corner has to be held. In debug builds, <c>DebugSeconds</c> counts instead.</summary>
    public int SecondsToHold { get; init; } = 4;

    public void ShowScreen()
    {
        _messageField.Value = "";
        Toggle(true);
        _messageField.Focus();
        Vibrations.Success();
    }

    public void HideScreen()
    {
        _timeClicked = 0;
        Toggle(false);
    }

    /// <summary>Keeps the report on this machine, and then mails it if there is a mail server. The kept one is deleted only when the server has taken it, so that
    /// no report gets lost without a connection, or if the game closes at once.</summary>
    public async Task SendMail()
    {
        if (_messageField.Value.Length == 0)
        {
            RequiredFeedback();
            return;
        }

        KeptLetter kept;
        var settings = ReadSettings();
        try
        {
            kept = Keep(settings);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // The page stays open, with the player's words. He can make room on his disk and try again.
            Log.Warn($"The report can't be saved: {e.Message}");
            _note.Value = $"It can't be saved: {e.Message}";
            Vibrations.Failure();
            return;
        }

        HideScreen();
        if (settings.Host.Length == 0) return;
        try
        {
            await new MailServer(settings).Send(kept.Letter);
            kept.Delete();
        }
        catch (Exception e)
        {
            Log.Warn($"The report can't be sent: {e.GetBaseException().Message}");
            UIManager.Notify(null, "Your report can't be sent", "It is kept in \"letters\", beside your save.", null);
        }
    }

    public void RequiredFeedback()
    {
        Vibrations.Failure();
        Tweens.Kill(_messageField.Rectangle, complete: true);
        _messageField.Rectangle.ShakePosition(.3f, new(25), vibrato: 30);
        _messageField.Focus();
    }

    public void WriteLogFile() => Files.Append(LogFile, _logOutput.ToString());

    protected override void OnCreated()
    {
        base.OnCreated();
        Log.Written.Subscribe(this, HandleLog);
        Node.Add(_screen = BuildScreen());
    }

    protected override void OnFrame()
    {
        if (Keys.Down(Key.F2) && !_screen.Active) ShowScreen();
        if (Keys.Down(Key.F1)) DebugPanel.Toggle();
        if (Holder() is { } finger) Hold(finger);
        else _timeClicked = 0;
    }

    /// <summary>The finger or mouse that may be holding a corner. In a raid the mouse doesn't count: a player who fires to the upper left holds it there for seconds.</summary>
    private static Finger? Holder()
    {
        var isFighting = GameManager.IsInRaid;
        for (var i = 0; i < Fingers.All.Count; i++)
            if (Fingers.All[i] is { Active: true } finger && (finger.Index >= 0 || !isFighting)) return finger;
        return null;
    }

    private void Hold(Finger finger)
    {
        var place = finger.Position / Device.Window;
        var (isRight, isLeft) = (place.X > 1 - Corner, place.X < Corner);
        if (place.Y <= 1 - Corner || !isRight && !isLeft) return;
        _timeClicked += Clock.Delta;
        if (_timeClicked <= (Device.DebugBuild ? DebugSeconds : SecondsToHold)) return;
        if (isRight) Toggle(true);
        else DebugPanel.Show();
    }

    private void Toggle(bool isShown)
    {
        if (isShown == _screen.Active) return;
        if (isShown) TellWhereItGoes();
        _screen.Active = isShown;
        OnToggled.Raise();
    }

    /// <summary>Without a mail server the report stays on this machine, and the player has to pass it on himself.</summary>
    private void TellWhereItGoes()
    {
        var isMailed = ReadSettings().Host.Length > 0;
        _send.Caption = isMailed ? "Send" : "Save";
        _note.Value = isMailed ? "Your save and the game's log go with it." : $"Saved with your progress and the game's log in\n{MailFolder.Place}";
    }

    /// <summary>If the log gets too long, only its second half stays: what came last says most about a fault.</summary>
    private void HandleLog(LogLine line)
    {
        _logOutput.Append($"{line.Type}: {line.Text} {line.Stack}\n");
        if (_logOutput.Length > MostLetters) _logOutput.Remove(0, _logOutput.Length - MostLetters / 2);
    }

    private static MailSettings ReadSettings()
    {
        try
        {
            return JsonSerializer.Deserialize<MailSettings>(Files.Read(SettingsFile) ?? "{}") ?? new();
        }
        catch (JsonException e)
        {
            Log.Warn($"{SettingsFile} can't be read, so reports aren't sent: {e.Message}");
            return new();
        }
    }

    private KeptLetter Keep(MailSettings settings)
    {
        WriteLogFile();
        var save = $"save_{Device.Version}_Level{LevelManager.Instance?.CurrentLevel ?? 0}.json";
        var kept = MailFolder.Keep(new(Subject(), Body(settings), [.. Attachments(save)]));
        Files.Delete(save);
        return kept;
    }

    private static string Subject() =>
        $"{(Device.DebugBuild ? "DEV" : "❗️ PROD")} Issue: {Device.AppId} v{Device.Version} - ID: {Services.Analytics.DeviceId}";

    private string Body(MailSettings settings)
    {
        var device = Services.Analytics.DeviceId;
        var player = SocialManager.Instance?.Account.Id;
        return $"""

                    A player encountered an issue on {Device.AppId}
                    🔢 VERSION: {Device.Version}
                    💻 PLATFORM: {Device.Platform}
                    📉 ANALYTICS: {settings.DeviceConsole}{device}
                    👾 BACKEND: {settings.PlayerConsole}{player}
                    🆔 DEVICE ID: {device}
                    💌 PLAYER MAIL: {_mailField.Value}
                    🛠️ DEVELOPMENT: {Device.DebugBuild}

                    📣 MESSAGE:
                    {_messageField.Value}
            """;
    }

    private static IEnumerable<string> Attachments(string copy)
    {
        if (SaveManager.HasSave)
        {
            // Sends a copy of the save without the secret that lets the player back into his raids. The secret is removed from the text, because a damaged save
            // can't be read. The checksum goes, too: the game would take the shortened save for a damaged one.
            var save = Files.Read(Path.GetFileName(SaveManager.SaveFilePath))!;
            Files.Replace(copy, Regex.Replace(save, @"(""(?:Checksum|Place)"":\s*"")(?:[^""\\]|\\.)*", "$1"));
            yield return Path.Combine(Files.Folder, copy);
        }
        if (Files.Exists(LogFile)) yield return Path.Combine(Files.Folder, LogFile);
    }

    private UiRect BuildScreen()
    {
        const float width = 900, inner = width - 2 * Panels.Margin, half = (inner - 16) / 2, side = Panels.Margin + half / 2;
        _send.Clicked.Add(() => MainThread.Forget(SendMail(), "Sending the report"));
        var cancel = new JuicyButton { Caption = "Cancel", Key = Key.Escape, Clicked = { HideScreen } };
        var panel = Panels.Titled("Report a problem", width, 464, close: null);
        panel.Add(new UiRect("Message", At.Top(0, -140, inner, 72)) { _messageField });
        panel.Add(new UiRect("Address", At.Top(0, -228, inner, 72)) { _mailField });
        panel.Add(new UiRect("Note", At.Top(0, -308, inner, 64)) { _note });
        panel.Add(new UiRect("Cancel", At.BottomLeft(side, 64, half, 72)) { cancel });
        panel.Add(new UiRect("Send", At.BottomRight(-side, 64, half, 72)) { _send });
        var built = new UiRect("Report", At.Full()) 
        {
            new Canvas { SortingOrder = SortingOrders.Report, IsScreen = true }, new Plate(PlateStyle.Dim), panel,
        };
        built.Active = false;
        return built;
    }
}
