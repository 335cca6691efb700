namespace Draskel.Client;

// Effects and sounds that outlive the node that starts them.
public static partial class Extender
{
    public static void SetOnceAndDestroy(this ParticleEffect ps)
    {
        ps.Loop = false;
        ps.WhenFinished = WhenDone.Destroy;
    }

    /// <summary>The effect stays where it is and ends by itself, whatever becomes of its owner.</summary>
    public static void PlayWorldAndClean(this ParticleEffect ps)
    {
        ps.Node.SetParent(null);
        ps.Node.Active = true;
        foreach (var part in ps.Node.AllInChildren<ParticleEffect>()) part.Loop = false;
        ps.SetOnceAndDestroy();
        ps.Play();
    }

    /// <summary>Emits nothing more. Particles that are already flying finish their flight.</summary>
    public static void StopWorldAndClean(this ParticleEffect ps)
    {
        ps.Node.SetParent(null);
        ps.SetOnceAndDestroy();
        ps.Stop();

        // An effect that never played would never finish, and stay for ever.
        if (!ps.IsAlive) ps.Node.Destroy();
    }

    /// <summary>A copy of the source plays the sound to its end, a loop once.</summary>
    public static void PlayWorldAndClean(this AudioSource source)
    {
        if (source.Clip == null) return;
        var copy = new AudioSource
        {
            Clip = source.Clip, Volume = source.Volume, Pitch = source.Pitch, SpatialBlend = source.SpatialBlend, Group = source.Group,
            MinDistance = source.MinDistance, MaxDistance = source.MaxDistance, Room = source.Room, RollOff = source.RollOff,
            Loop = source.Loop,
        };
        Scenes.Add(new Node("TempAudio") { LocalPosition = source.Node.Position, Components = { copy } });
        copy.Play();
        copy.Invoke(copy.Node.Destroy, source.Clip.Length);
    }
}
