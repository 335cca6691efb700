using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using QZCore;
using QZGDPR.GDPR;

namespace Draskel.Publisher;

/// <summary>Shows players what the game records about them, and lets them forbid it.</summary>
public sealed class ConsentDialog : GDPRManager
{
    private const string Answer = "statistics_allowed";

    private Node? _dialog;

    public static bool IsGiven => Prefs.Get(Answer, 1) == 1;
    public override string PrivacyButtonText => "Privacy";

    protected override void OnCreated() => Umbrella.GDPR.Manager = this;

    public override void OnPrivacyButtonClicked()
    {
        if (!_dialog.Alive()) Scenes.Add(_dialog = BuildDialog());
    }

    private void Decide(bool allow)
    {
        Prefs.Set(Answer, allow ? 1 : 0);
        Prefs.Save();
        Close();
    }

    private void Close()
    {
        _dialog!.Destroy();
        _dialog = null;
    }

    private UiRect BuildDialog()
    {
        const string words = "The game notes how raids go, so that it can get better. The notes stay in a file on this machine.";
        var allow = new Button { Caption = "Allow", Style = ButtonStyle.Next, Clicked = { () => Decide(true) } };
        var forbid = new Button { Caption = "Don't allow", Clicked = { () => Decide(false) } };
        var close = new Button { Icon = Icon.Cross, Style = ButtonStyle.Tool, Clicked = { Close } };
        var now = IsGiven ? "You allow it now." : "You don't allow it now.";
        return new UiRect("Privacy", At.Full())
        {
            new Canvas { SortingLayer = "Warning", SortingOrder = 50 }, new Plate(PlateStyle.Dim),
            new UiRect("Panel", At.Middle(0, 0, 760, 380))
            {
                new Plate(),
                new UiRect("Title", At.Top(0, -60, 680, 60)) { new Text { Value = "Your privacy", Style = Theme.Title } },
                new UiRect("Words", At.Top(0, -150, 660, 100)) { new Text { Value = words, Style = Theme.Body } },
                new UiRect("Now", At.Top(0, -224, 660, 40)) { new Text { Value = now, Style = Theme.Caption, Color = Theme.Muted } },
                new UiRect("Close", At.TopRight(-52, -48, 72, 64)) { close },
                new UiRect("Forbid", At.BottomLeft(200, 70, 320, 72)) { forbid },
                new UiRect("Allow", At.BottomRight(-200, 70, 320, 72)) { allow },
            },
        };
    }
}
