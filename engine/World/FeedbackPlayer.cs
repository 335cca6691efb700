namespace Draskel.Engine;

/// Answers with a punch of its node.
public class FeedbackPlayer : Component
{
    /// How far the node's scale jumps. Zero: not at all.
    public float Punch { get; set; }

    public void Play()
    {
        if (Punch != 0) Node.PunchScale(new(Punch), .25f);
    }
}
