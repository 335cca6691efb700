namespace Draskel.Engine;

public enum WhenDone { Nothing, Deactivate, Destroy }

/// Play and Stop reach the effects below it too. Stop lets live particles finish.
public class ParticleEffect : Component
{
    public bool IsPlaying => false;
    public bool Loop { get; set; }
    public bool WorldSpace { get; set; }
    public bool HasSubEffects { get; set; }
    public float Duration { get; set; } = 1;
    public float StartLifetime { get; set; } = 1;

    /// When nothing is emitted and no particle lives, below it neither.
    public WhenDone WhenFinished { get; set; }

    public void Play() { }
    public void Stop() { }
    public void Clear() { }
}

/// Draws while it is enabled.
public class LightningCone : Component;

/// Plays steps from the content: a punch, an impulse, a sound.
public class FeedbackPlayer : Component
{
    public void Play() { }
}
