namespace Draskel.Client.Tests;

public sealed class DialogTests : MenuTest
{
    private readonly List<string> _answers = [];

    private static DialogScreen Dialog => Ui.GetScreen<DialogScreen>()!;

    private void Ask(string name, bool hasButtons = true)
    {
        Show(name, hasButtons);
        Frame(30);
    }

    private void Show(string name, bool hasButtons = true) => DialogScreen.Show(DialogScreen.DialogType.Info, name, $"{name}?",
        hasButtons ? () => _answers.Add($"{name} yes") : null, hasButtons ? () => _answers.Add($"{name} no") : null);

    /// <summary>A second press on the same button must not answer a question that the player hasn't read.</summary>
    [Theory]
    [InlineData("OK!", "yes")]
    [InlineData("CANCEL", "no")]
    public void Each_question_waits_until_the_one_before_is_answered(string button, string answer)
    {
        Ask("first");
        Ask("second");
        Click(button);
        Click(button);
        Assert.Equal([$"first {answer}"], _answers);
        Frame(30);
        Click(button);
        Assert.Equal([$"first {answer}", $"second {answer}"], _answers);
        Assert.False(Dialog.IsOpen);
    }

    /// <summary>A question may appear by itself just as the player presses something else. That press must not answer it: "Your raid goes on" would cost him all
    /// that he carries. If he has opened the dialog himself, he may know it, and no press is lost.</summary>
    [Theory]
    [InlineData(true, false)]
    [InlineData(true, true)]
    [InlineData(false, false)]
    [InlineData(false, true)]
    public void Only_a_question_that_comes_by_itself_ignores_presses_at_first(bool comesByItself, bool hasKeys)
    {
        Ui.Node.Add(new UiRect("Own", At.Middle(0, 400, 200, 60)) { new JuicyButton { Caption = "Ask", Clicked = { () => Show("question") } } });
        Frame();
        if (comesByItself) Show("question");
        else Click("Ask");
        Frame();
        Answer();
        Assert.Equal((comesByItself, comesByItself ? 0 : 1), (Dialog.IsOpen, _answers.Count));
        if (!comesByItself) return;
        Frame(10);
        Answer();
        Assert.Equal(["question yes"], _answers);

        void Answer()
        {
            if (hasKeys) Strike(Key.F);
            else Click("OK!");
        }
    }

    [Theory]
    [InlineData("second", "first third")]
    [InlineData("first", "second third")]
    public void What_is_not_true_any_more_is_asked_no_more(string past, string asked)
    {
        foreach (var name in (string[])["first", "second", "third"]) Ask(name);
        DialogScreen.TakeBack($"{past}?");
        for (var i = 0; i < 3 && Dialog.IsOpen; i++)
        {
            Frame(30);
            Click("OK!");
        }
        Assert.Equal(asked, string.Join(' ', _answers).Replace(" yes", ""));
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

    /// <summary>A dialog can be answered while the loading screen covers everything else and all other presses are blocked, as after a lost
    /// connection.</summary>
    [Fact]
    public void It_can_be_answered_while_everything_else_is_covered_and_blocked()
    {
        Ui.ShowLoading();
        Ui.BlockRaycast(true);
        Ui.BlockRaycastTutorial(true);
        Ask("again");
        Click("OK!");
        Assert.Equal(["again yes"], _answers);
    }

    [Fact]
    public void One_that_its_own_button_opens_comes_after_it()
    {
        DialogScreen.Show(DialogScreen.DialogType.Info, "First", "", () => DialogScreen.Show(default, "", "Second", null, null), null);
        Frame(30);
        Click("OK!");
        Assert.True(DialogScreen.Says("Second"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_lesson_shows_its_last_step_and_the_way_on_as_soon_as_the_player_wants(bool hasKeys)
    {
        var screen = Ui.GetScreen<HelperScreen>()!;
        screen.DisplayHelper(HelperScreen.TypeHelper.Extract);
        Frame(20);
        var lesson = Assert.Single(Scenes.FindAll<HelperDisplayer>()).Node;
        if (hasKeys) Strike(Key.Enter);
        else Click(lesson);
        Frame(40);
        Assert.Equal((true, 1), (screen.IsOpen, lesson.InChildren<JuicyButton>()!.Node.LocalScale.X));
    }

    [Fact]
    public void A_lesson_that_was_closed_offers_the_way_on_at_once_the_next_time()
    {
        var screen = Ui.GetScreen<HelperScreen>()!;
        screen.DisplayHelper(HelperScreen.TypeHelper.Extract);
        Frame(20);
        screen.Hide();
        Frame(20);
        screen.DisplayHelper(HelperScreen.TypeHelper.Extract);
        Frame(40);
        Assert.Equal(1, Assert.Single(Scenes.FindAll<HelperDisplayer>()).Node.InChildren<JuicyButton>()!.Node.LocalScale.X);
    }

    [Fact]
    public void A_lesson_shows_alone_and_offers_the_way_on_after_its_last_step()
    {
        Ui.GetScreen<HelperScreen>()!.DisplayHelper(HelperScreen.TypeHelper.KeyCard);
        Frame(5 * 64);
        var lesson = Assert.Single(Scenes.FindAll<HelperDisplayer>()).Node;
        var exit = lesson.InChildren<JuicyButton>()!.Node;
        Assert.Equal(("The keycard", 0), (lesson.Name, exit.LocalScale.X));
        Frame(2 * 64);
        Assert.Equal(1, exit.LocalScale.X);
    }
}
