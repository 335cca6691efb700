/*
 * Queues lines with DisplayDialogue on the shared DialogueManager, lets time pass with Frame, then
 * checks which text is on screen or current. The commands in OnDialogueStart and OnDialogueEnd
 * serve as probes: each sets the story index to its own number, so the index tells which of them
 * ran, and in what order. Other tests open screens in between, to see whether a line is dropped or
 * kept waiting. The last test leaves the manager out and runs TypeWritingEffect on a text of its
 * own.
 */
using static Draskel.Accounts.Dialogue;

namespace Draskel.Client.Tests;

public sealed class DialogueTests : MenuTest
{
    private static DialogueManager Talk => DialogueManager.Instance!;

    /// <summary>The lines that can be read now. After the last line, its box is still sliding away for a moment, and doesn't count.</summary>
    private static string[] Shown =>
        [.. Scenes.FindAll<DialogueBox>().Where(static box => Talk.Current != null && box.DialogueMessage.Value != "").Select(static box => box.DialogueMessage.Value)];

    [Fact]
    public void Lines_follow_each_other_and_the_last_takes_the_box_along()
    {
        Talk.DisplayDialogue(new() { Text = "Follow me." }, skipPrevious: false);
        Talk.DisplayDialogue(new() { Text = "Duck!", Timer = 2 }, skipPrevious: false);
        Frame(60);
        Assert.Equal(["Follow me."], Shown);
        // The first line has no Timer and still has to end by itself in this time, while the
        // second must not have ended yet. A longer wait could therefore break the test as well as
        // a shorter one.
        Frame(64 * 8);
        Assert.Equal(["Duck!"], Shown);
        Frame(64 * 4);
        Assert.Null(Talk.Current);
        // Counts the boxes themselves, because Shown leaves out a box as soon as no line is
        // current, even while it slides away.
        Assert.Empty(Scenes.FindAll<DialogueBox>());
    }

    [Fact]
    public void What_hangs_on_a_line_happens_even_if_nobody_hears_it()
    {
        var chapters = new List<int>();
        GameManager.Instance!.OnStoryIndexSet.Subscribe(null, chapters.Add);
        Talk.DisplayDialogue(new() { Text = "One", OnDialogueEnd = ["Tutorial.SetIndexStory 1"] }, skipPrevious: false);
        Talk.DisplayDialogue(new()
        {
            Text = "Two", OnDialogueStart = ["Tutorial.SetIndexStory 2"], OnDialogueEnd = ["Tutorial.SetIndexStory 3"],
        }, skipPrevious: false);
        // Skipping cuts off "One" and drops "Two" before its turn, yet their commands still run in
        // order: 1 as "One" ends, then 2 and 3 for the start and end of "Two".
        Talk.DisplayDialogue(new() { Text = "Three", Position = PositionDialogue.TopRight }, skipPrevious: true);
        Frame(60);
        // The numbers are joined into a string because a list inside a tuple would be compared by
        // reference.
        Assert.Equal(("1 2 3", "Three"), (string.Join(' ', chapters), Talk.Current?.Text));

        Open<SettingsScreen>();
        Assert.Null(Talk.Current);
    }

    [Fact]
    public void What_was_said_before_doesnt_slide_away_over_a_screen_that_fills_the_window()
    {
        Talk.DisplayDialogue(new() { Text = "We're down. Board now!" }, skipPrevious: false);
        Frame(60);
        Open<ShopUI>();
        // No frame passes after the screen opens, so the box has to be gone at once.
        Assert.Empty(Scenes.FindAll<DialogueBox>());
    }

    [Fact]
    public void Who_speaks_during_a_pause_is_heard_after_it()
    {
        var pause = Open<SettingsScreen>();
        // Unlike a line that is current when the settings open, one that arrives while they are
        // open is kept until they hide.
        Talk.DisplayDialogue(new() { Text = "Fight!" }, skipPrevious: true);
        Frame(60);
        Assert.Empty(Scenes.FindAll<DialogueBox>());
        pause.Hide();
        Frame(60);
        Assert.Equal(["Fight!"], Shown);
    }

    [Fact]
    public void Nobody_talks_over_the_match_that_was_found()
    {
        MissionManager.OnDialogue.Raise(new() { Text = "Pick a map." });
        // Proves that the event reaches the manager; without this, the null at the end could
        // merely mean that nobody listens.
        Assert.Equal("Pick a map.", Talk.Current?.Text);
        Open<MatchIntroScreen>();
        MissionManager.OnDialogue.Raise(new() { Text = "Pick a map." });
        Assert.Null(Talk.Current);
    }

    [Fact]
    public void A_talk_that_has_to_wait_loses_no_page()
    {
        Talk.DisplayDialogue(new() { Text = "Listen.", Timer = 1 }, skipPrevious: false);
        Talk.DisplayDialogue(new() { FullScreen = true, Texts = ["One", "Two"], Timer = 1, OnDialogueEnd = ["Tutorial.SetIndexStory 2"] }, skipPrevious: false);
        List<string?> said = [];
        for (var i = 0; i < 64 * 6; i++)
        {
            Frame();
            // Looks after each frame and notes a text only when it changes, so a lost page would
            // be missing from the list. Nothing is clicked: the pages turn by their Timer.
            if (Talk.Current?.Text is { } words && said.LastOrDefault() != words) said.Add(words);
        }
        Assert.Equal(["Listen.", "One", "Two"], said);
        Assert.Equal(2, GameManager.Instance!.StoryIndex);
    }

    /// <summary>The dialogue fills the screen, one page at a time. The buttons appear only after a moment, so that a hasty press doesn't skip a page.</summary>
    [Fact]
    public void A_talk_fills_the_screen_until_its_last_page_is_left()
    {
        Talk.DisplayDialogue(new() { FullScreen = true, Texts = ["One", "Two"], OnDialogueEnd = ["Tutorial.SetIndexStory 2"] }, skipPrevious: false);
        Frame(10);
        Assert.DoesNotContain(Buttons, static caption => caption is "Next" or "Continue");
        Frame(64);
        Click("Next");
        Frame(64);
        // Leaving the first page must not run OnDialogueEnd, which belongs to the whole talk and
        // waits for "Continue" on the last page.
        Assert.Equal(0, GameManager.Instance!.StoryIndex);
        Click("Continue");
        Assert.Equal(2, GameManager.Instance.StoryIndex);
        Assert.DoesNotContain(Buttons, static caption => caption is "Next" or "Continue");
    }

    [Fact]
    public void After_a_talk_that_fills_the_screen_the_next_line_is_heard()
    {
        var chapters = new List<int>();
        GameManager.Instance!.OnStoryIndexSet.Subscribe(null, chapters.Add);
        Talk.DisplayDialogue(new() { FullScreen = true, Texts = ["One"], OnDialogueEnd = ["Tutorial.SetIndexStory 2"] }, skipPrevious: false);
        Talk.DisplayDialogue(new() { Text = "Now go." }, skipPrevious: false);
        Frame(70);
        Click("Continue");
        Frame(60);
        Assert.Equal(["Now go."], Shown);
        Talk.ForceHideDialogue();
        Assert.Equal([2], chapters);
    }

    private static IEnumerable<string> Buttons => Scenes.FindAll<Button>().Select(static button => button.Caption);

    [Fact]
    public void Words_type_themselves_without_their_tags()
    {
        var text = new Text { Value = "<b>abc</b>" };
        var typing = new TypeWritingEffect { DelayBetweenLetters = .1f };
        Scenes.Add(new UiRect("Words") { text, typing });
        var shown = new List<int>();
        for (var i = 0; i < 40; i++)
        {
            Frame();
            // Notes only changes, so the expected list means one letter at a time from 0 to 3,
            // with the seven characters of the tags not counted.
            if (shown.Count == 0 || shown[^1] != text.MaxVisible) shown.Add(text.MaxVisible);
        }
        Assert.Equal([0, 1, 2, 3], shown);

        text.Value = "longer words";
        Frame(10);
        // Switching the effect off halfway must reveal the whole text. A limit above the character
        // count hides nothing either, hence the comparison with >=.
        typing.Enabled = false;
        Frame();
        Assert.True(text.MaxVisible >= text.CharacterCount);
    }
}
