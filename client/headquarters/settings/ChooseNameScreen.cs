using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Asks for the name that other players see.</summary>
public sealed class ChooseNameScreen : UIScreen
{
    private const float Width = 760, Inner = Width - 2 * Panels.Margin;

    private readonly TextInput _usernameInputField = new() { MostLetters = 20, Hint = "Your name" };
    private string _asked = "";

    public override bool CanClose => true;

    public static UiRect Build()
    {
        ChooseNameScreen screen = null!;
        var panel = Panels.Titled("What shall we call you?", Width, 380, () => screen.Hide());
        screen = new()
        {
            Content = panel, Overlay = new(), AllowOverlayClose = false, CurrencyDisplay = TypeCurrencyDisplay.None,
        };
        screen._usernameInputField.Entered.Subscribe(screen, _ => screen.Confirm());
        panel.Add(new UiRect("Name", At.Top(0, -Panels.Top - 40, Inner, 72)) { screen._usernameInputField });
        panel.Add(new UiRect("Hint", At.Top(0, -Panels.Top - 108, Inner, 40))
        {
            new Text { Value = "4 to 20 letters, numbers, underscores and spaces", Style = Theme.Caption, Color = Theme.Muted },
        });
        panel.Add(new UiRect("Confirm", At.Bottom(0, 76, Inner, 88))
        {
            new JuicyButton { Caption = "Take this name", Style = ButtonStyle.Next, Clicked = { screen.Confirm } },
        });
        return Frame("Name", screen);
    }

    public override void OnShow()
    {
        _usernameInputField.Value = _asked = SocialManager.Instance!.Account.DisplayName;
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
            _usernameInputField.Value = _asked = SocialManager.Instance.Account.DisplayName;
            DialogScreen.FocusAfterwards(_usernameInputField);
            return;
        }
        Tracking.TrackEvent("Player_Update_Name_FirstTime", new() { ["old"] = old, ["new"] = username });
        if (IsOpen) Hide();
    }

    /// <summary>Asks the server for the new name. The answer may take its time, so pressing again doesn't ask for the same name twice.</summary>
    private void Confirm()
    {
        var name = _usernameInputField.Value;
        if (name == SocialManager.Instance!.Account.DisplayName) Hide();
        else if (name != _asked) MainThread.Forget(UpdateUsername(_asked = name), "Changing the name");
    }
}
