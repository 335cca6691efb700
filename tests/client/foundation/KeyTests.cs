namespace Draskel.Client.Tests;

/// <summary>The game's own screens and dialogs, controlled with keys.</summary>
public sealed class KeyTests : MenuTest
{
    private readonly List<string> _answers = [];

    [Theory]
    [InlineData(Key.F, "yes")]
    [InlineData(Key.Enter, "yes")]
    [InlineData(Key.Escape, "no")]
    public void A_dialogs_two_buttons_hear_their_keys_and_what_lies_behind_it_hears_none(Key key, string answer)
    {
        var raids = Open<RaidSelectionScreen>();
        Ask("yes", "no");
        Strike(key);
        Assert.Equal((answer, true), (Assert.Single(_answers), raids.IsOpen));
    }

    [Fact]
    public void Escape_closes_one_screen_after_the_other()
    {
        var (raids, settings) = (Open<RaidSelectionScreen>(), Open<SettingsScreen>());
        Ask("understood", null);
        Strike(Key.Escape);
        Assert.Equal(("understood", true), (Assert.Single(_answers), settings.IsOpen));
        Strike(Key.Escape);
        Assert.Equal((false, true), (settings.IsOpen, raids.IsOpen));
        Strike(Key.Escape);
        Assert.False(Ui.UIOpen);
    }

    /// <summary>The dialog's only button leads to another screen, so Escape must not press it.</summary>
    [Fact]
    public void Escape_only_closes_a_dialog_that_can_be_left_without_an_answer()
    {
        DialogScreen.Show(default, "No weapon", "", () => _answers.Add("to the stash"), null, canLeave: true);
        Frame(30);
        Strike(Key.Escape);
        Assert.Equal((0, false), (_answers.Count, Ui.UIOpen));
    }

    /// <summary>Tab reaches every control that can have the focus ring.</summary>
    [Theory]
    [InlineData(typeof(SettingsScreen))]
    [InlineData(typeof(RaidSelectionScreen))]
    [InlineData(typeof(PlayScreen))]
    [InlineData(typeof(ChooseNameScreen))]
    public void Every_screen_can_be_gone_through_and_left_without_a_mouse(Type kind)
    {
        var screen = Ui.Screens.Single(screen => screen.GetType() == kind);
        screen.Show();
        Frame(30);
        Control[] all = [.. screen.Node.AllInChildren<Control>().Where(control => control is { Interactable: true, TakesRing: true })];
        var reached = new HashSet<Control>();
        for (var i = 0; i <= all.Length; i++)
        {
            Strike(Key.Tab);
            reached.Add(Keys.Pointed!);
        }
        Assert.Empty(all.Except(reached).Select(control => $"{control.Node.Parent?.Name}/{control.Node.Name}"));
        Strike(Key.Escape);
        Assert.False(Ui.UIOpen);
    }

    /// <summary>The player types without selecting the field first. Enter accepts the name and closes the screen.</summary>
    [Theory]
    [InlineData(Key.Enter, "Nova", true)]
    [InlineData(Key.Escape, "PLAYER000001", false)]
    public void A_name_is_typed_without_a_mouse_and_a_half_typed_one_is_forgotten(Key key, string name, bool isTaken)
    {
        var naming = Open<ChooseNameScreen>();
        Input.Typed.AddRange("Nova");
        Frame();
        Input.Typed.Clear();
        Strike(key);
        Assert.Equal((name, !isTaken), (SocialManager.Instance!.Account.DisplayName, naming.IsOpen));
        Assert.Equal(isTaken ? 1 : 0, Events("Player_Update_Name_FirstTime").Length);
        if (!isTaken) Strike(key);
        Assert.False(naming.IsOpen);
    }

    private void Ask(string yes, string? no)
    {
        DialogScreen.Show(default, "Leave?", "", () => _answers.Add(yes), no == null ? null : () => _answers.Add(no));
        Frame(30);
    }
}
