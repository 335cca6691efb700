namespace Draskel.Client.Tests;

public sealed class DialogTests : MenuTest
{
    readonly List<string> answers = [];

    static DialogScreen Dialog => Ui.GetScreen<DialogScreen>()!;

    void Ask(string name, bool hasButtons = true)
    {
        DialogScreen.Show(DialogScreen.DialogType.Info, name, "Really?",
            hasButtons ? () => answers.Add($"{name} yes") : null, hasButtons ? () => answers.Add($"{name} no") : null);
        Frame(20);
    }

    [Theory]
    [InlineData("OK!", "second yes")]
    [InlineData("CANCEL", "second no")]
    public void Only_the_newest_question_is_answered(string button, string answer)
    {
        Ask("first");
        Ask("second");
        Click(button);
        Assert.Equal([answer], answers);
        Assert.False(Dialog.IsOpen);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_tap_beside_it_closes_only_one_without_buttons(bool hasButtons)
    {
        Ask("question", hasButtons);
        Click(new System.Numerics.Vector2(900, 60));
        Assert.Equal(hasButtons, Dialog.IsOpen);
    }

    /// As after a lost connection.
    [Fact]
    public void It_can_be_answered_while_everything_else_is_covered_and_blocked()
    {
        Ui.ShowLoading();
        Ui.BlockRaycast(true);
        Ui.BlockRaycastTUTO(true);
        Ask("again");
        Click("OK!");
        Assert.Equal(["again yes"], answers);
    }

    [Fact]
    public void One_that_its_own_button_opens_is_closed_with_it()
    {
        DialogScreen.Show(DialogScreen.DialogType.Info, "First", "", () => DialogScreen.Show(default, "Second", "", null, null), null);
        Frame(20);
        Click("OK!");
        Assert.False(Dialog.IsOpen);
    }

    [Fact]
    public void A_lesson_shows_alone_and_offers_the_way_on_after_its_last_step()
    {
        Ui.GetScreen<HelperFTUR_Screen>()!.DisplayHelper(HelperFTUR_Screen.TypeHelper.KeyCard);
        Frame(5 * 64);
        var lesson = Assert.Single(Scenes.FindAll<HelperDisplayer>()).Node;
        var exit = lesson.InChildren<JuicyButton>()!.Node;
        Assert.Equal(("The keycard", 0), (lesson.Name, exit.LocalScale.X));
        Frame(2 * 64);
        Assert.Equal(1, exit.LocalScale.X);
    }
}
