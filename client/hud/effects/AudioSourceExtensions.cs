using Chance = Draskel.Engine.ClientRandom;

namespace Draskel.Client;

/// Plays sounds that come often so that they vary. An empty list of clips is silent.
public static class AudioSourceExtensions
{
    static readonly Vector2 usualPitch = new(.95f, 1.05f);

    /// Plays the clip once, over whatever the source plays. `pitchRange`: from x to y.
    public static void PlayWithRandomPitch(this AudioSource source, Clip clip, Vector2 pitchRange = default)
    {
        var range = pitchRange == Vector2.Zero ? usualPitch : pitchRange;
        source.Pitch = Chance.Next(range.X, range.Y);
        source.PlayOnce(clip);
    }

    /// Plays one of the clips.
    public static void PlayWithRandomPitch(this AudioSource source, Clip[] clips, Vector2 pitchRange = default)
    {
        if (clips.Length > 0) source.PlayWithRandomPitch(OneOf(clips), pitchRange);
    }

    /// Stops what the source plays, and plays one of the clips in its place.
    public static void PlayOneOf(this AudioSource source, Clip[] clips)
    {
        if (clips.Length == 0) return;
        source.Clip = OneOf(clips);
        source.Pitch = 1;
        source.Play();
    }

    /// Plays one of the clips without a source, so that it is heard to its end even if its maker is removed.
    public static void PlayAt(this Clip[] clips, Vector3 position)
    {
        if (clips.Length > 0) Sounds.Play(OneOf(clips).Id, position);
    }

    static Clip OneOf(Clip[] clips) => clips[Chance.Next(0, clips.Length)];
}
