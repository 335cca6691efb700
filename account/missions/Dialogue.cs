namespace Draskel.Accounts;

/// Something that a character says.
public struct Dialogue : IChecked
{
    public enum PositionDialogue { TopLeft = 0, TopRight = 1, NONE = 2 }

    public enum SpeakerName { Mentor = 0, Player = 1, NONE = 2, JESS = 3 }

    public bool fullScreen;
    public PositionDialogue Position;
    public SpeakerName Speaker;
    public string text;

    /// The pages of a dialogue that fills the screen.
    public string[] texts;

    /// Calls, such as "Tutorial.SetIndexStory FirstRaid".
    public string[] OnDialogueStart, OnDialogueEnd;

    /// The dialogue doesn't end by itself.
    public bool NoTimer;

    /// Seconds. 0: the usual time.
    public Fixed Timer;

    public readonly void Check(CheckReport report)
    {
        if (fullScreen ? texts is not { Length: > 0 } : string.IsNullOrEmpty(text))
            report.Problem(fullScreen ? nameof(texts) : nameof(text), "is missing: nothing would be said.");
        StoryCall.Check(report, nameof(OnDialogueStart), OnDialogueStart ?? []);
        StoryCall.Check(report, nameof(OnDialogueEnd), OnDialogueEnd ?? []);
    }
}
