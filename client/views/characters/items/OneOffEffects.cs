namespace Draskel.Client;

public static class OneOffEffects
{
    /// A new effect in the world, which removes itself when it has played.
    public static ParticleEffect PlayAt(this EffectLook look, Vector3 position, Quaternion? rotation = null, float size = 1)
    {
        var effect = new ParticleEffect { Look = look, PlayWhenEnabled = true, WhenFinished = WhenDone.Destroy };
        Scenes.Add(new Node("Effect")
        {
            LocalPosition = position, LocalRotation = rotation ?? Quaternion.Identity, LocalScale = new(size), Components = { effect },
        });
        return effect;
    }

    /// An effect that waits on a node of its own below this one, so that playing it plays no other.
    public static ParticleEffect AddEffect(this Node parent, EffectLook look, Vector3 offset = default, bool loops = false)
    {
        var effect = new ParticleEffect { Look = look, Loop = loops, WorldSpace = true };
        parent.Add(new Node("Effect") { LocalPosition = offset, Components = { effect } });
        return effect;
    }
}
