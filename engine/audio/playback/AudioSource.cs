using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Draskel.Engine;

/// <summary>A sound of the catalogue. In designers' data it is written as its id.</summary>
[JsonConverter(typeof(AsId))]
public sealed class Clip(string id)
{
    public string Id => id;

    /// <summary>The sound's length in seconds. Generates the sound if it doesn't exist yet.</summary>
    public float Length => Sounds.LengthOf(id);

    private sealed class AsId : JsonConverter<Clip>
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
    private readonly List<PlayingSound> _voices = [];

    public Clip? Clip { get; set; }
    public float Volume { get; set; } = 1;
    public float Pitch { get; set; } = 1;

    /// <summary>0: the sound is heard everywhere. 1: it comes from the node's place in the world.</summary>
    public float SpatialBlend { get; set; }

    /// <summary>Has no effect, and neither have <c>MaxDistance</c> and <c>RollOff</c>: <c>Sounds</c> decides how far all sounds carry.</summary>
    public float MinDistance { get; set; } = 1;
    public float MaxDistance { get; set; } = 500;
    public Curve? RollOff { get; set; }

    /// <summary>Has no effect, because the mixer has no reverb.</summary>
    public float Room { get; set; }
    public bool Loop { get; set; }
    public bool PlayWhenCreated { get; set; }

    /// <summary>Which level of the mixer sets the volume of this source. "MusicVolume": the level of the music. Any other text: the level of sounds.</summary>
    public string Group { get; set; } = "";

    private Vector3? Place => SpatialBlend > .5f ? Node.Position : null;

    public void Play()
    {
        Stop();
        if (Clip != null) Begin(Clip, Loop);
    }

    public void Stop()
    {
        foreach (var voice in _voices) voice.HasEnded = true;
        _voices.Clear();
    }

    /// <summary>Plays a clip once. Other sounds of this source go on playing.</summary>
    public void PlayOnce(Clip clip) => Begin(clip, false);

    protected internal override void OnCreated()
    {
        if (PlayWhenCreated) Play();
    }

    protected internal override void OnLateFrame()
    {
        // Tries again to start the loop: its sound may not have been generated when the node was created.
        if (Loop && PlayWhenCreated && _voices.Count == 0) Play();
        if (_voices.Count == 0) return;
        foreach (var voice in _voices) Sounds.Move(voice, Place, Volume);
        _voices.RemoveAll(static voice => voice.HasEnded);
    }

    protected internal override void OnDisabled() => Stop();

    private void Begin(Clip clip, bool loops)
    {
        if (Sounds.Begin(clip.Id, Place, Volume, Pitch, loops, isMusic: Group == "MusicVolume") is { } voice) _voices.Add(voice);
    }
}
