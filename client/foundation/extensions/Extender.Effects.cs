namespace Draskel.Client;

// Effects and sounds that outlive the node that starts them.
public static partial class Extender
{
    public static void SetOnceAndDestroy(this ParticleEffect ps)
    {
        ps.Loop = false;
        ps.WhenFinished = WhenDone.Destroy;
    }

    /// <summary>Plays the effect once where it is, even if its owner is destroyed. When it has finished, it destroys itself.</summary>
    public static void PlayWorldAndClean(this ParticleEffect ps)
    {
        ps.Node.SetParent(null);
        ps.Node.Active = true;
        foreach (var part in ps.Node.AllInChildren<ParticleEffect>()) part.Loop = false;
        ps.SetOnceAndDestroy();
        ps.Play();
    }

    /// <summary>Stops the effect. Particles that are already flying finish their flight, even if the owner is destroyed.</summary>
    public static void StopWorldAndClean(this ParticleEffect ps)
    {
        ps.Node.SetParent(null);
        ps.SetOnceAndDestroy();
        ps.Stop();

        // An effect that never played would never finish, and stay for ever.
        if (!ps.IsAlive) ps.Node.Destroy();
    }

    /// <summary>Lets a copy of the source play the sound to its end, even if the source is destroyed. A sound that loops is played once.</summary>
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
