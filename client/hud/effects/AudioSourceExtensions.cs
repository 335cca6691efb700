using Chance = Draskel.Engine.ClientRandom;

namespace Draskel.Client;

/// Sounds that come often never sound quite the same. An empty list of clips is silent.
public static class AudioSourceExtensions
{
    static readonly Vector2 usualPitch = new(.95f, 1.05f);

    /// Once, over whatever the source plays. The range runs from x to y.
    public static void PlayWithRandomPitch(this AudioSource source, Clip clip, Vector2 pitchRange = default)
    {
        var range = pitchRange == Vector2.Zero ? usualPitch : pitchRange;
        source.Pitch = Chance.Next(range.X, range.Y);
        source.PlayOnce(clip);
    }

    /// One of the clips.
    public static void PlayWithRandomPitch(this AudioSource source, Clip[] clips, Vector2 pitchRange = default)
    {
        if (clips.Length > 0) source.PlayWithRandomPitch(OneOf(clips), pitchRange);
    }

    /// Ends what the source plays, and lets it go on with one of the clips.
    public static void PlayOneOf(this AudioSource source, Clip[] clips)
    {
        if (clips.Length == 0) return;
        (source.Clip, source.Pitch) = (OneOf(clips), 1);
        source.Play();
    }

    /// Without a source: it is heard to its end, whatever becomes of the one who made it.
    public static void PlayAt(this Clip[] clips, Vector3 position)
    {
        if (clips.Length > 0) Sounds.Play(OneOf(clips).Id, position);
    }

    static Clip OneOf(Clip[] clips) => clips[Chance.Next(0, clips.Length)];
}
