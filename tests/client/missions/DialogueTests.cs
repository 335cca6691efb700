using static Draskel.Accounts.Dialogue;

namespace Draskel.Client.Tests;

public sealed class DialogueTests : MenuTest
{
    static DialogueManager Talk => DialogueManager.Instance!;

    /// What can be read now. Boxes that slide away count no more.
    static string[] Shown => [.. Scenes.FindAll<DialogueBox>().Where(static box => Talk.Current != null && box.DialogueMessage.Value != "").Select(static box => box.DialogueMessage.Value)];

    [Fact]
    public void Lines_follow_each_other_and_the_last_takes_the_box_along()
    {
        Talk.DisplayDialogue(new() { text = "Follow me." }, SkipPrevious: false);
        Talk.DisplayDialogue(new() { text = "Duck!", Timer = 2 }, SkipPrevious: false);
        Frame(60);
        Assert.Equal(["Follow me."], Shown);
        Frame(64 * 8);
        Assert.Equal(["Duck!"], Shown);
        Frame(64 * 4);
        Assert.Null(Talk.Current);
        Assert.Empty(Scenes.FindAll<DialogueBox>());
    }

    [Fact]
    public void What_hangs_on_a_line_happens_even_if_nobody_hears_it()
    {
        var chapters = new List<int>();
        GameManager.Instance!.OnStoryIndexSet.Subscribe(null, chapters.Add);
        Talk.DisplayDialogue(new() { text = "One", OnDialogueEnd = ["Tutorial.SetIndexStory 1"] }, SkipPrevious: false);
        Talk.DisplayDialogue(new()
        {
            text = "Two", OnDialogueStart = ["Tutorial.SetIndexStory 2"], OnDialogueEnd = ["Tutorial.SetIndexStory 3"],
        }, SkipPrevious: false);
        Talk.DisplayDialogue(new() { text = "Three", Position = PositionDialogue.TopRight }, SkipPrevious: true);
        Frame(60);
        Assert.Equal(("1 2 3", "Three"), (string.Join(' ', chapters), Talk.Current?.text));

        Open<SettingsScreen>();
        Assert.Null(Talk.Current);
    }

    [Fact]
    public void Words_type_themselves_without_their_tags()
    {
        var text = new Text { Value = "<b>abc</b>" };
        Scenes.Add(new UiRect("Words") { text, new TypeWritingEffect { delayBetweenLetters = .1f } });
        var shown = new List<int>();
        for (var i = 0; i < 40; i++)
        {
            Frame();
            if (shown.Count == 0 || shown[^1] != text.MaxVisible) shown.Add(text.MaxVisible);
        }
        Assert.Equal([0, 1, 2, 3], shown);
    }
}
