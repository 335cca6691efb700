using System.Numerics;
using Draskel.Engine.Audio;

namespace Draskel.Engine;

/// <summary>Plays the catalogue's sounds. Near sounds are louder, sounds on the left are heard on the left, and a crowd of sounds doesn't drown the important
/// ones. Without a sound card, no sound is played.</summary>
public static class Sounds
{
    /// <summary>How far sounds carry: up to <c>Near</c> they are at their loudest, and beyond <c>Far</c> they aren't heard.</summary>
    private const float Near = 5, Far = 30;

    /// <summary>The farther a sound is from the picture's middle, the more it is heard on that side. At the distance <c>Width</c> it would be heard on one side
    /// alone, but it moves at most by the share <c>MostSide</c>.</summary>
    private const float Width = 14, MostSide = .7f;

    private const int MostVoices = 32;

    /// <summary>How many seconds must pass before the same sound is played again: two at once would only be louder.</summary>
    private const double Echo = .03;

    /// <summary><c>Hush</c>: how loud the other sounds are during an announcement. <c>HushGone</c>: how fast they get loud again afterwards.</summary>
    private const float Hush = .63f, HushGone = 5;

    private sealed class Playing(PlayingSound voice, string id, Vector3? place, float volume)
    {
        public PlayingSound Voice => voice;
        public string Id => id;
        public Vector3? Place { get; set; } = place;
        public float Volume { get; set; } = volume;
        public double Since { get; } = Clock.SinceStart;
        public int Take { get; init; }
        public bool IsAnnouncement { get; } = Announcements.Contains(id);
    }

    private static readonly string[] Announcements =
    [
        "ui.extraction_open", "extraction.horn", "player.down", "player.revive", "player.death", "ui.level_up",
    ];

    /// <summary>Limits how many sounds of one kind are heard at once. <c>Part</c>: a text that the ids of this kind contain.</summary>
    private static readonly (string Part, int Most)[] Crowds = [(".shot", 8), ("impact.", 6), ("step.", 4), ("ui.", 4), ("bark.", 2)];

    private static readonly SoundBank Bank = new();
    private static readonly List<Playing> PlayingNow = [];
    private static readonly string?[] Song = new string?[3];
    private static LayeredLoop? _music;
    private static float _hush = 1;

    public static bool IsOn { get; private set; }

    /// <summary>Raised with the id of each sound that is asked for, and with that of a song's first layer, whether they can be heard or not. While a session
    /// catches up, short sounds don't raise it.</summary>
    public static Notice<string> Asked { get; } = new();

    /// <summary>Turns sound on, and generates sounds in the background: first those whose ids start with the first of <c>beginnings</c>, then those of the
    /// next.</summary>
    internal static void TurnOn(params string[] beginnings)
    {
        if (IsOn) return;
        IsOn = true;
        var maker = new Thread(() =>
        {
            foreach (var beginning in beginnings)
                foreach (var recipe in SoundCatalogue.All.Values)
                    if (recipe.Id.StartsWith(beginning, StringComparison.Ordinal))
                        for (var take = 0; take < recipe.Takes; take++) Bank.Get(recipe.Id, take);
        }) { IsBackground = true, Priority = ThreadPriority.BelowNormal, Name = "Sounds" };
        maker.Start();
    }

    /// <summary><c>at</c>: the place in the world from which it is heard. Null: it is heard everywhere.</summary>
    public static void Play(string id, Vector3? at = null, float volume = 1) => Begin(id, at, volume, 1, false);

    /// <summary>Plays up to three loops of equal length on top of each other. Only the first is heard until <c>Fade</c> brings in the others.</summary>
    public static void PlayMusic(params string[] layers)
    {
        for (var i = 0; i < Song.Length; i++) Song[i] = i < layers.Length ? layers[i] : null;
        _music = null;
        Mixer.Play(null);
        if (layers.Length > 0) Asked.Raise(layers[0]);
    }

    public static void Fade(int layer, float level) => _music?.Fade(layer, level);

    /// <summary>Starts a sound. Null: it isn't played, for example because it is too far away or hasn't been generated yet.</summary>
    internal static PlayingSound? Begin(string id, Vector3? at, float volume, float pitch, bool loops, bool isMusic = false)
    {
        if (!loops && Sessions.IsCatchingUp) return null;
        Asked.Raise(id);
        return IsOn && (loops || Loudness(id, at) * volume > 0) ? BeginHeard(id, at, volume, pitch, loops, isMusic) : null;
    }

    private static PlayingSound? BeginHeard(string id, Vector3? at, float volume, float pitch, bool loops, bool isMusic)
    {
        var last = PlayingNow.FindLast(other => other.Id == id);
        if (last != null && Clock.SinceStart - last.Since < Echo) return null;

        var takes = SoundCatalogue.Find(id).Takes;
        var take = ChooseTake(takes, last);
        if (Bank.Find(id, take) is not { } clip || !MakeRoom(id, Loudness(id, at) * volume)) return null;

        if (takes > 1) pitch *= 1 + (Random.Shared.NextSingle() - .5f) * .06f;
        var sound = new Playing(new(clip) { Pitch = pitch, Loops = loops, IsMusic = isMusic }, id, at, volume) { Take = take };
        Place(sound);
        PlayingNow.Add(sound);
        Mixer.Add(sound.Voice);
        return sound.Voice;
    }

    /// <summary>Chooses one of a sound's versions at random. <c>last</c>: the newest sound with the same id that is still playing, whose version isn't
    /// repeated.</summary>
    private static int ChooseTake(int takes, Playing? last)
    {
        if (takes == 1) return 0;
        return last == null ? Random.Shared.Next(takes) : (last.Take + 1 + Random.Shared.Next(takes - 1)) % takes;
    }

    internal static void Move(PlayingSound voice, Vector3? place, float volume)
    {
        foreach (var sound in PlayingNow)
        {
            if (sound.Voice != voice) continue;
            sound.Place = place;
            sound.Volume = volume;
        }
    }

    internal static float LengthOf(string id) => (float)Bank.Get(id).Seconds;

    internal static void Step()
    {
        if (!IsOn) return;
        PlayingNow.RemoveAll(static sound => sound.Voice.HasEnded);
        var isAnnounced = PlayingNow.Exists(static sound => sound.IsAnnouncement);
        _hush = isAnnounced ? Hush : Math.Min(1, _hush + (1 - Hush) * HushGone * Clock.Delta);
        foreach (var sound in PlayingNow) Place(sound);
        BeginMusic();
    }

    internal static void Reset()
    {
        IsOn = false;
        _hush = 1;
        _music = null;
        Array.Clear(Song);
        PlayingNow.Clear();
        Mixer.Reset();
    }

    private static void Place(Playing sound)
    {
        sound.Voice.Volume = sound.Volume * Loudness(sound.Id, sound.Place) * (sound.IsAnnouncement ? 1 : _hush);
        sound.Voice.Side = sound.Place is { } place ? Math.Clamp((place.X - CameraRig.Focus.X) / Width, -MostSide, MostSide) : 0;
    }

    private static float Loudness(string id, Vector3? at)
    {
        if (at is not { } place) return 1;
        var distance = Vector3.Distance(place with { Y = 0 }, CameraRig.Focus with { Y = 0 });
        var loudness = distance <= Near ? 1 : distance >= Far ? 0 : Near / distance;
        return Announcements.Contains(id) ? MathF.Sqrt(loudness) : loudness;
    }

    /// <summary>Stops the quietest sound if too many of one kind, or of all kinds, are playing. False: the new sound would be the quietest, so it isn't
    /// played.</summary>
    private static bool MakeRoom(string id, float volume)
    {
        foreach (var (part, most) in Crowds)
            if (id.Contains(part, StringComparison.Ordinal)
                && !MakeRoom(sound => sound.Id.Contains(part, StringComparison.Ordinal), most, volume)) return false;
        return MakeRoom(static sound => !sound.Voice.Loops, MostVoices, volume);
    }

    private static bool MakeRoom(Predicate<Playing> belongs, int most, float volume)
    {
        var count = 0;
        Playing? quietest = null;
        foreach (var sound in PlayingNow)
        {
            if (!belongs(sound) || sound.Voice.HasEnded) continue;
            count++;
            if (!sound.IsAnnouncement && (quietest == null || sound.Voice.Volume < quietest.Voice.Volume)) quietest = sound;
        }
        if (count < most) return true;
        if (quietest == null || quietest.Voice.Volume > volume) return false;
        quietest.Voice.HasEnded = true;
        return true;
    }

    /// <summary>Starts the song once all its layers have been generated, which takes about a second.</summary>
    private static void BeginMusic()
    {
        if (_music != null || Song[0] == null) return;
        var layers = Song.TakeWhile(id => id != null).Select(id => Bank.Find(id!)).ToArray();
        if (layers.Contains(null)) return;
        _music = new LayeredLoop(layers!);
        _music.Fade(0, 1);
        Mixer.Play(_music);
    }
}
