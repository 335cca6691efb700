namespace Draskel.Engine;

/// A recorded or synthesised sound. Length is in seconds.
public class Clip(string name, float length)
{
    public string Name => name;
    public float Length => length;
}

public class AudioSource : Component
{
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

    public void Play() { }
    public void Stop() { }

    /// Mixes over whatever plays.
    public void PlayOnce(Clip clip) { }
}

/// "SoundsVolume" and "MusicVolume", in decibels; -80 and minus infinity are silence.
public static class Mixer
{
    static readonly Dictionary<string, float> levels = new() { ["SoundsVolume"] = 0, ["MusicVolume"] = 0 };

    public static void SetLevel(string name, float decibels) => levels[name] = decibels;
    public static bool TryGetLevel(string name, out float decibels) => levels.TryGetValue(name, out decibels);
}
