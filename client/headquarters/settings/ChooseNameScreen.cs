using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// What others call the player.
public sealed class ChooseNameScreen : UIScreen
{
    const float Width = 760, Inner = Width - 2 * Panels.Margin;

    readonly TextInput _usernameInputField = new() { MostLetters = 20, Hint = "Your name" };
    readonly UiRect _continue = new("Continue", At.Bottom(0, 76, Inner, 88)), confirm = new("Confirm", At.Bottom(0, 76, Inner, 88));
    string asked = "";

    public override bool CanClose => true;

    public static UiRect Build()
    {
        ChooseNameScreen screen = null!;
        var panel = Panels.Titled("What shall we call you?", Width, 380, () => screen.Hide());
        screen = new()
        {
            _content = panel, _overlay = new(), AllowOverlayClose = false, CurrencyDisplay = TypeCurrencyDisplay.None,
        };
        screen._usernameInputField.EndEdit.Subscribe(screen, screen.Take);
        screen.confirm.Add(new JuicyButton { Caption = "Take this name", Style = ButtonStyle.Next, Clicked = { screen.Confirm } });
        screen._continue.Add(new JuicyButton { Caption = "Continue", Style = ButtonStyle.Next, Clicked = { screen.Hide } });
        panel.Add(new UiRect("Name", At.Top(0, -Panels.Top - 40, Inner, 72)) { screen._usernameInputField });
        panel.Add(new UiRect("Hint", At.Top(0, -Panels.Top - 108, Inner, 40))
        {
            new Text { Value = "4 to 20 letters, numbers, underscores and spaces", Style = Theme.Caption, Color = Theme.Muted },
        });
        panel.Add(screen.confirm);
        panel.Add(screen._continue);
        return Frame("Name", screen);
    }

    public override void OnShow()
    {
        _usernameInputField.Value = asked = SocialManager.Instance!.Account.DisplayName;
        (_continue.Active, confirm.Active) = (false, true);
        _usernameInputField.Focus();
    }

    public override void OnHide() { }

    public async Task UpdateUsername(string username)
    {
        var old = SocialManager.Instance!.Account.DisplayName;
        var isAccepted = await SocialManager.Instance.TrySetUsername(username);
        if (!this.Alive()) return;
        if (!isAccepted)
        {
            _usernameInputField.Value = asked = SocialManager.Instance.Account.DisplayName;
            DialogScreen.GoBackTo(_usernameInputField);
            return;
        }
        Tracking.TrackEvent("Player_Update_Name_FirstTime", new() { ["old"] = old, ["new"] = username });
        if (_continue.Active) return;
        (_continue.Active, confirm.Active) = (true, false);
        _continue.Scale(1, .25f).Ease(Ease.OutBack).From(Vector3.Zero);
    }

    /// The editing also ends when the screen closes, which is no answer, and before the button is clicked, which needn't ask again.
    void Take(string name)
    {
        if (!IsOpen || name == asked) return;
        asked = name;
        MainThread.Forget(UpdateUsername(name), "Changing the name");
    }

    void Confirm()
    {
        if (_usernameInputField.Value == SocialManager.Instance!.Account.DisplayName) Hide();
        else Take(_usernameInputField.Value);
    }
}
