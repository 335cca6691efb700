using Chance = Draskel.Engine.ClientRandom;

namespace Draskel.Client;

/// <summary>Plays sounds that are heard often, each time a little different. An empty list of clips is silent.</summary>
public static class AudioSourceExtensions
{
    private static readonly Vector2 UsualPitch = new(.95f, 1.05f);

    /// <summary>Plays the clip once, over whatever the source plays. <c>pitchRange</c>: from x to y.</summary>
    public static void PlayWithRandomPitch(this AudioSource source, Clip clip, Vector2 pitchRange = default)
    {
        var range = pitchRange == Vector2.Zero ? UsualPitch : pitchRange;
        source.Pitch = Chance.Next(range.X, range.Y);
        source.PlayOnce(clip);
    }

    /// <summary>Plays one of the clips.</summary>
    public static void PlayWithRandomPitch(this AudioSource source, Clip[] clips, Vector2 pitchRange = default)
    {
        if (clips.Length > 0) source.PlayWithRandomPitch(OneOf(clips), pitchRange);
    }

    /// <summary>Stops what the source plays, and plays one of the clips in its place.</summary>
    public static void PlayOneOf(this AudioSource source, Clip[] clips)
    {
        if (clips.Length == 0) return;
        source.Clip = OneOf(clips);
        source.Pitch = 1;
        source.Play();
    }

    /// <summary>Plays one of the clips without a source, so that it is heard to its end even if its maker is removed.</summary>
    public static void PlayAt(this Clip[] clips, Vector3 position)
    {
        if (clips.Length > 0) Sounds.Play(OneOf(clips).Id, position);
    }

    private static Clip OneOf(Clip[] clips) => clips[Chance.Next(0, clips.Length)];
}
