using static Draskel.Accounts.Dialogue;

namespace Draskel.Client.Tests;

public sealed class DialogueTests : MenuTest
{
    static DialogueManager Talk => DialogueManager.Instance!;

    /// <summary>The lines that can be read now. After the last line, its box is still sliding away for a moment, and doesn't count.</summary>
    static string[] Shown =>
        [.. Scenes.FindAll<DialogueBox>().Where(static box => Talk.Current != null && box.DialogueMessage.Value != "").Select(static box => box.DialogueMessage.Value)];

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
    public void What_was_said_before_doesnt_slide_away_over_a_screen_that_fills_the_window()
    {
        Talk.DisplayDialogue(new() { text = "We're down. Board now!" }, SkipPrevious: false);
        Frame(60);
        Open<ShopUI>();
        Assert.Empty(Scenes.FindAll<DialogueBox>());
    }

    [Fact]
    public void Who_speaks_during_a_pause_is_heard_after_it()
    {
        var pause = Open<SettingsScreen>();
        Talk.DisplayDialogue(new() { text = "Fight!" }, SkipPrevious: true);
        Frame(60);
        Assert.Empty(Scenes.FindAll<DialogueBox>());
        pause.Hide();
        Frame(60);
        Assert.Equal(["Fight!"], Shown);
    }

    [Fact]
    public void Nobody_talks_over_the_match_that_was_found()
    {
        MissionManager.OnDialogue.Raise(new() { text = "Pick a map." });
        Assert.Equal("Pick a map.", Talk.Current?.text);
        Open<MatchIntroScreen>();
        MissionManager.OnDialogue.Raise(new() { text = "Pick a map." });
        Assert.Null(Talk.Current);
    }

    [Fact]
    public void A_talk_that_has_to_wait_loses_no_page()
    {
        Talk.DisplayDialogue(new() { text = "Listen.", Timer = 1 }, SkipPrevious: false);
        Talk.DisplayDialogue(new() { fullScreen = true, texts = ["One", "Two"], Timer = 1, OnDialogueEnd = ["Tutorial.SetIndexStory 2"] }, SkipPrevious: false);
        List<string?> said = [];
        for (var i = 0; i < 64 * 6; i++)
        {
            Frame();
            if (Talk.Current?.text is { } words && said.LastOrDefault() != words) said.Add(words);
        }
        Assert.Equal(["Listen.", "One", "Two"], said);
        Assert.Equal(2, GameManager.Instance!.StoryIndex);
    }

    /// <summary>The dialogue fills the screen, one page at a time. The buttons appear only after a moment, so that a hasty press doesn't skip a page.</summary>
    [Fact]
    public void A_talk_fills_the_screen_until_its_last_page_is_left()
    {
        Talk.DisplayDialogue(new() { fullScreen = true, texts = ["One", "Two"], OnDialogueEnd = ["Tutorial.SetIndexStory 2"] }, SkipPrevious: false);
        Frame(10);
        Assert.DoesNotContain(Buttons, static caption => caption is "Next" or "Continue");
        Frame(64);
        Click("Next");
        Frame(64);
        Assert.Equal(0, GameManager.Instance!.StoryIndex);
        Click("Continue");
        Assert.Equal(2, GameManager.Instance.StoryIndex);
        Assert.DoesNotContain(Buttons, static caption => caption is "Next" or "Continue");
    }

    static IEnumerable<string> Buttons => Scenes.FindAll<Button>().Select(static button => button.Caption);

    [Fact]
    public void Words_type_themselves_without_their_tags()
    {
        var text = new Text { Value = "<b>abc</b>" };
        var typing = new TypeWritingEffect { delayBetweenLetters = .1f };
        Scenes.Add(new UiRect("Words") { text, typing });
        var shown = new List<int>();
        for (var i = 0; i < 40; i++)
        {
            Frame();
            if (shown.Count == 0 || shown[^1] != text.MaxVisible) shown.Add(text.MaxVisible);
        }
        Assert.Equal([0, 1, 2, 3], shown);

        text.Value = "longer words";
        Frame(10);
        typing.Enabled = false;
        Frame();
        Assert.True(text.MaxVisible >= text.CharacterCount);
    }
}
