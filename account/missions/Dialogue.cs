namespace Draskel.Accounts;

/// <summary>Something that a character says.</summary>
public struct Dialogue : IChecked
{
    public enum PositionDialogue { TopLeft = 0, TopRight = 1, None = 2 }

    public enum SpeakerName { Mentor = 0, Player = 1, None = 2, Jess = 3 }

    public bool FullScreen;
    public PositionDialogue Position;
    public SpeakerName Speaker;
    public string Text;

    /// <summary>The pages of a dialogue that fills the screen.</summary>
    public string[] Texts;

    /// <summary>Calls to the game when the dialogue starts and ends, such as "Tutorial.SetIndexStory FirstRaid".</summary>
    public string[] OnDialogueStart, OnDialogueEnd;

    /// <summary>The dialogue doesn't end by itself.</summary>
    public bool NoTimer;

    /// <summary>Seconds. 0: the usual time.</summary>
    public Fixed Timer;

    public readonly void Check(CheckReport report)
    {
        if (FullScreen ? Texts is not { Length: > 0 } : string.IsNullOrEmpty(Text))
            report.Problem(FullScreen ? nameof(Texts) : nameof(Text), "is missing: nothing would be said.");
        StoryCall.Check(report, nameof(OnDialogueStart), OnDialogueStart ?? []);
        StoryCall.Check(report, nameof(OnDialogueEnd), OnDialogueEnd ?? []);
    }
}
