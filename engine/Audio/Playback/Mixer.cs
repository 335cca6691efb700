using Draskel.Engine.Audio;

namespace Draskel.Engine;

/// <summary>Mixes the music and all sounds that are playing. The sound card's own thread asks for the next samples.
/// <para>"SoundsVolume" and "MusicVolume" are levels in decibels; -80 and minus infinity are silence.</para></summary>
public static class Mixer
{
    /// <summary>Lowers the volume of the music and of all sounds, so that a whole fight just doesn't clip.</summary>
    const float Headroom = .7f;

    const float Silence = -80;

    static readonly Lock gate = new();
    static readonly Dictionary<string, float> levels = new() { ["SoundsVolume"] = 0, ["MusicVolume"] = 0 };
    static readonly List<PlayingSound> voices = [];
    static float[] sum = [];
    static short[] song = [];
    static volatile LayeredLoop? music;
    static volatile float sounds = Headroom, songs = Headroom;

    public static void SetLevel(string name, float decibels)
    {
        levels[name] = decibels;
        sounds = Headroom * Factor(levels["SoundsVolume"]);
        songs = Headroom * Factor(levels["MusicVolume"]);
    }

    public static bool TryGetLevel(string name, out float decibels) => levels.TryGetValue(name, out decibels);

    internal static float Factor(float decibels) => decibels <= Silence ? 0 : MathF.Pow(10, decibels / 20);

    internal static void Add(PlayingSound voice)
    {
        lock (gate) voices.Add(voice);
    }

    /// <summary>Plays this song in place of the last one. Null: no music.</summary>
    internal static void Play(LayeredLoop? loop) => music = loop;

    /// <summary>Fills <c>buffer</c> with the next samples, left and right in turn.</summary>
    internal static void Fill(Span<short> buffer)
    {
        if (sum.Length < buffer.Length)
        {
            sum = new float[buffer.Length];
            song = new short[buffer.Length];
        }
        var mixed = sum.AsSpan(0, buffer.Length);
        mixed.Clear();
        if (music is { } loop)
        {
            loop.Fill(song.AsSpan(0, buffer.Length));
            for (var i = 0; i < mixed.Length; i++) mixed[i] = song[i] * songs;
        }
        lock (gate)
        {
            foreach (var voice in voices) voice.AddTo(mixed, voice.IsMusic ? songs : sounds);
            voices.RemoveAll(static voice => voice.HasEnded);
        }
        for (var i = 0; i < buffer.Length; i++) buffer[i] = (short)Math.Clamp(mixed[i], short.MinValue, short.MaxValue);
    }

    internal static void Reset()
    {
        lock (gate) voices.Clear();
        music = null;
        SetLevel("SoundsVolume", 0);
        SetLevel("MusicVolume", 0);
    }
}
