using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Draskel.Engine;

/// <summary>A sound of the catalogue. In designers' data it is written as its id.</summary>
[JsonConverter(typeof(AsId))]
public sealed class Clip(string id)
{
    public string Id => id;

    /// <summary>In seconds. Makes the sound if need be.</summary>
    public float Length => Sounds.LengthOf(id);

    sealed class AsId : JsonConverter<Clip>
    {
        public override Clip Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            reader.GetString() is { } id && Audio.SoundCatalogue.All.ContainsKey(id)
                ? new(id)
                : throw new JsonException($"There is no sound \"{reader.GetString()}\".");

        public override void Write(Utf8JsonWriter writer, Clip clip, JsonSerializerOptions options) => writer.WriteStringValue(clip.Id);
    }
}

public class AudioSource : Component
{
    readonly List<HeardSound> voices = [];

    public Clip? Clip { get; set; }
    public float Volume { get; set; } = 1;
    public float Pitch { get; set; } = 1;

    /// <summary>0 is everywhere, 1 at its place in the world.</summary>
    public float SpatialBlend { get; set; }

    /// <summary>These three are only stored: <c>Sounds</c> says how far all sounds carry.</summary>
    public float MinDistance { get; set; } = 1;
    public float MaxDistance { get; set; } = 500;
    public Curve? RollOff { get; set; }

    /// <summary>Only stored: there is no reverb.</summary>
    public float Room { get; set; }
    public bool Loop { get; set; }
    public bool PlayWhenCreated { get; set; }

    /// <summary>The mixer's group: "MusicVolume" follows the music's level, all others that of sounds.</summary>
    public string Group { get; set; } = "";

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

    /// <summary>Mixes over whatever plays.</summary>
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
        if (Sounds.Begin(clip.Id, Place, Volume, Pitch, loops, isMusic: Group == "MusicVolume") is { } voice) voices.Add(voice);
    }
}
