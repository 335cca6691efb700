using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// What others call the player.
public sealed class ChooseNameScreen : UIScreen
{
    readonly TextInput _usernameInputField = new() { MostLetters = 20 };
    readonly UiRect _continue;

    ChooseNameScreen()
    {
        var button = new JuicyButton { Caption = "Continue", Style = ButtonStyle.Next };
        button.Clicked.Subscribe(this, Hide);
        _continue = new UiRect("Continue", At.Bottom(0, 76, 360, 88)) { button };
    }

    public override bool CanClose => true;

    public static UiRect Build()
    {
        var panel = new UiRect("Panel", At.Middle(0, 0, 760, 420)) { new Plate() };
        var screen = new ChooseNameScreen { _content = panel, _overlay = new(), AllowOverlayClose = false, CurrencyDisplay = TypeCurrencyDisplay.None };
        screen._usernameInputField.EndEdit.Subscribe(screen, name => MainThread.Forget(screen.UpdateUsername(name), "Changing the name"));
        panel.Add(new UiRect("Title", At.Top(0, -70, 680, 60)) { new Text { Value = "What shall we call you?", Style = Theme.Title } });
        panel.Add(new UiRect("Name", At.Middle(0, 20, 600, 72)) { screen._usernameInputField });
        panel.Add(new UiRect("Hint", At.Middle(0, -44, 640, 40))
        {
            new Text { Value = "4 to 20 letters, digits or spaces. Enter takes the name.", Style = Theme.Caption, Color = Theme.Muted },
        });
        panel.Add(screen._continue);
        return Frame("Name", screen);
    }

    public override void OnShow()
    {
        _usernameInputField.Value = SocialManager.Instance!.Account.DisplayName;
        _continue.Active = false;
    }

    public override void OnHide() { }

    public async Task UpdateUsername(string username)
    {
        var old = SocialManager.Instance!.Account.DisplayName;
        if (!await SocialManager.Instance.TrySetUsername(username))
        {
            _usernameInputField.Value = SocialManager.Instance.Account.DisplayName;
            return;
        }
        Tracking.TrackEvent("Player_Update_Name_FirstTime", new() { ["old"] = old, ["new"] = username });
        if (_continue.Active) return;
        _continue.Active = true;
        _continue.Scale(1, .25f).Ease(Ease.OutBack).From(Vector3.Zero);
    }
}
