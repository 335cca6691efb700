namespace Draskel.Engine;

/// <summary>Makes its node jump in size for a moment. For example, a heavy weapon does so with each shot.</summary>
public class PunchFeedback : Component
{
    /// <summary>How far the node's scale jumps. Zero: not at all.</summary>
    public float Punch { get; set; }

    public void Play()
    {
        if (Punch != 0) Node.PunchScale(new(Punch), .25f);
    }
}
