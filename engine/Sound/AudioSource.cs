using System.Numerics;

namespace Draskel.Engine;

/// A sound of the catalogue.
public sealed class Clip(string id)
{
    public string Id => id;

    /// In seconds. Makes the sound if need be.
    public float Length => Sounds.LengthOf(id);
}

public class AudioSource : Component
{
    readonly List<HeardSound> voices = [];

    public Clip? Clip { get; set; }
    public float Volume { get; set; } = 1;
    public float Pitch { get; set; } = 1;

    /// 0 is everywhere, 1 at its place in the world.
    public float SpatialBlend { get; set; }
    public float MinDistance { get; set; } = 1;
    public float MaxDistance { get; set; } = 500;

    /// Only stored: there is no reverb.
    public float Room { get; set; }
    public bool Loop { get; set; }
    public bool PlayWhenCreated { get; set; }

    /// The mixer's group.
    public string Group { get; set; } = "";
    public Curve? RollOff { get; set; }

    Vector3? Place => SpatialBlend > .5f ? Node.Position : null;

    public void Play()
    {
        Stop();
        if (Clip != null) Begin(Clip, Loop);
    }

    public void Stop()
    {
        foreach (var voice in voices) voice.HasEnded = true;
        voices.Clear();
    }

    /// Mixes over whatever plays.
    public void PlayOnce(Clip clip) => Begin(clip, false);

    protected internal override void OnCreated()
    {
        if (PlayWhenCreated) Play();
    }

    protected internal override void OnLateFrame()
    {
        // A loop whose sound wasn't made yet begins as soon as it is.
        if (Loop && PlayWhenCreated && voices.Count == 0) Play();
        if (voices.Count == 0) return;
        foreach (var voice in voices) Sounds.Move(voice, Place, Volume);
        voices.RemoveAll(static voice => voice.HasEnded);
    }

    protected internal override void OnDisabled() => Stop();

    void Begin(Clip clip, bool loops)
    {
        if (Sounds.Begin(clip.Id, Place, Volume, Pitch, loops) is { } voice) voices.Add(voice);
    }
}
