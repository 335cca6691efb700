using System.Numerics;

namespace Draskel.Engine;

/// Answers with a few things at once: a punch of its node, a shake of the picture, a sound.
public class FeedbackPlayer : Component
{
    /// How far the node's scale jumps. Zero: not at all.
    public float Punch { get; set; }
    public Impulse? Impulse { get; set; }
    public Vector3? Velocity { get; set; }
    public AudioSource? Sound { get; set; }

    public void Play()
    {
        if (Punch != 0) Node.PunchScale(new(Punch), .25f);
        Impulse.OrNone()?.Generate(Velocity);
        Sound.OrNone()?.Play();
    }
}
