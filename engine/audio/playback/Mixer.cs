using Draskel.Engine.Audio;
using Draskel.Engine.Audio.Mastering;

namespace Draskel.Engine;

/// <summary>Mixes the music and all sounds that are playing. The sound card's own thread asks for the next samples.
/// <para>"SoundsVolume" and "MusicVolume" are levels in decibels; -80 and minus infinity are silence.</para></summary>
public static class Mixer
{
    /// <summary>Lowers the volume of the music and of all sounds, so that a whole fight just doesn't clip.</summary>
    private const float Headroom = .7f;

    private const float Silence = -80;

    /// <summary>By how much the volume changes from one sample to the next while the game falls silent or sounds again, which takes a tenth of a
    /// second.</summary>
    private const float Fade = 10f / SoundClip.SampleRate;

    /// <summary>The same for a song that ends, which takes half a second.</summary>
    private const float SongFade = 2f / SoundClip.SampleRate;

    private static readonly Lock Gate = new();
    private static readonly Dictionary<string, float> Levels = new() { ["SoundsVolume"] = 0, ["MusicVolume"] = 0 };
    private static readonly List<PlayingSound> Voices = [];
    private static float[] _sum = [];
    private static short[] _song = [];
    private static LayeredLoop? _music, _lastMusic;
    private static volatile float _sounds = Headroom, _songs = Headroom;
    private static float _heard = 1, _lastHeard;

    /// <summary>Whether the game stands still. All sounds and the music wait then, and go on afterwards where they were.</summary>
    internal static volatile bool IsStill;

    public static void SetLevel(string name, float decibels)
    {
        Levels[name] = decibels;
        _sounds = Headroom * Factor(Levels["SoundsVolume"]);
        _songs = Headroom * Factor(Levels["MusicVolume"]);
    }

    public static bool TryGetLevel(string name, out float decibels) => Levels.TryGetValue(name, out decibels);

    internal static float Factor(float decibels) => decibels <= Silence ? 0 : MathF.Pow(10, decibels / 20);

    internal static void Add(PlayingSound voice)
    {
        lock (Gate) Voices.Add(voice);
    }

    /// <summary>Plays this song in place of the last one, which fades out. Null: no music.</summary>
    internal static void Play(LayeredLoop? loop)
    {
        lock (Gate)
        {
            if (_music != null) (_lastMusic, _lastHeard) = (_music, 1);
            _music = loop;
        }
    }

    /// <summary>Fills <c>buffer</c> with the next samples, left and right in turn.</summary>
    internal static void Fill(Span<short> buffer)
    {
        if (IsStill && _heard <= 0)
        {
            buffer.Clear();
            return;
        }
        if (_sum.Length < buffer.Length)
        {
            _sum = new float[buffer.Length];
            _song = new short[buffer.Length];
        }
        var mixed = _sum.AsSpan(0, buffer.Length);
        mixed.Clear();
        lock (Gate)
        {
            AddMusic(mixed);
            foreach (var voice in Voices) voice.AddTo(mixed, voice.IsMusic ? _songs : _sounds);
            Voices.RemoveAll(static voice => voice.IsSilent);
        }
        for (var i = 0; i < buffer.Length; i++)
        {
            if (i % 2 == 0) _heard = Math.Clamp(_heard + (IsStill ? -Fade : Fade), 0, 1);
            buffer[i] = (short)Math.Clamp(mixed[i] * _heard, short.MinValue, short.MaxValue);
        }
    }

    private static void AddMusic(Span<float> mixed)
    {
        var song = _song.AsSpan(0, mixed.Length);
        if (_music != null)
        {
            _music.Fill(song);
            for (var i = 0; i < mixed.Length; i++) mixed[i] += song[i] * _songs;
        }
        if (_lastMusic == null) return;
        _lastMusic.Fill(song);
        for (var i = 0; i < mixed.Length; i++)
        {
            if (i % 2 == 0) _lastHeard = Math.Max(0, _lastHeard - SongFade);
            mixed[i] += song[i] * _songs * _lastHeard;
        }
        if (_lastHeard <= 0) _lastMusic = null;
    }

    internal static void Reset()
    {
        lock (Gate)
        {
            Voices.Clear();
            _music = _lastMusic = null;
        }
        SetLevel("SoundsVolume", 0);
        SetLevel("MusicVolume", 0);
    }
}
