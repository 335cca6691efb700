namespace Draskel.Accounts;

/// Something that is said.
public struct Dialogue
{
    public enum PositionDialogue { TopLeft = 0, TopRight = 1, NONE = 2 }

    public enum SpeakerName { Mentor = 0, Player = 1, NONE = 2, JESS = 3 }

    public bool fullScreen;
    public PositionDialogue Position;
    public SpeakerName Speaker;
    public string text;

    /// The pages of one that fills the screen.
    public string[] texts;

    /// Calls, such as "Tutorial.SetIndexStory 2".
    public string[] OnDialogueStart, OnDialogueEnd;

    /// It stays until somebody ends it.
    public bool NoTimer;

    /// Seconds. 0: the usual time.
    public Fixed Timer;
}
