using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using QZCore;
using QZGDPR.GDPR;

namespace Draskel.Publisher;

/// Tells what the game writes down, and lets players forbid it.
public sealed class HouseConsent : GDPRManager
{
    const string Answer = "statistics_allowed";

    Node? dialog;

    public static bool IsGiven => Prefs.Get(Answer, 1) == 1;
    public override string PrivacyButtonText => "Privacy";

    protected override void OnCreated() => Umbrella.GDPR.Manager = this;

    public override void OnPrivacyButtonClicked()
    {
        if (!dialog.Alive()) Scenes.Add(dialog = BuildDialog());
    }

    void Decide(bool allow)
    {
        Prefs.Set(Answer, allow ? 1 : 0);
        Prefs.Save();
        dialog!.Destroy();
        dialog = null;
    }

    UiRect BuildDialog()
    {
        var allow = new Button { Caption = "Allow", Style = ButtonStyle.Next };
        var forbid = new Button { Caption = "Don't allow" };
        allow.Clicked.Subscribe(this, () => Decide(true));
        forbid.Clicked.Subscribe(this, () => Decide(false));
        return new UiRect("Privacy", At.Full())
        {
            new Canvas { SortingLayer = "Warning", SortingOrder = 50 }, new Plate(Ground.Dim),
            new UiRect("Panel", At.Middle(0, 0, 760, 440))
            {
                new Plate(),
                new UiRect("Title", At.Top(0, -60, 680, 60)) { new Text { Value = "Your privacy", Style = Theme.Title } },
                new UiRect("Words", At.Middle(0, 20, 660, 180))
                {
                    new Text { Value = "The game notes how raids go, so that it can get better. The notes stay in a file on this machine.", Style = Theme.Body },
                },
                new UiRect("Forbid", At.BottomLeft(200, 70, 320, 72)) { forbid },
                new UiRect("Allow", At.BottomRight(-200, 70, 320, 72)) { allow },
            },
        };
    }
}
