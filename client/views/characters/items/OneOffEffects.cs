using System.Runtime.CompilerServices;

namespace Draskel.Client;

public static class OneOffEffects
{
    private static readonly ConditionalWeakTable<EffectLook, EffectPool> Pools = [];

    /// <summary>Plays an effect once in the world. It comes from a pool and returns there: don't keep it.</summary>
    public static ParticleEffect PlayAt(this EffectLook look, Vector3 position, Quaternion? rotation = null, float size = 1)
    {
        var effect = Pools.GetValue(look, static look => new(look)).Spawn(position, rotation ?? Quaternion.Identity);
        effect.Node.LocalScale = new(size);
        effect.Play();
        return effect;
    }

    /// <summary>Adds an effect that the caller can play later. It has a node of its own, so that no other effect is played with it.</summary>
    public static ParticleEffect AddEffect(this Node parent, EffectLook look, Vector3 offset = default, bool loops = false)
    {
        var effect = new ParticleEffect { Look = look, Loop = loops, WorldSpace = true };
        parent.Add(new Node("Effect") { LocalPosition = offset, Components = { effect } });
        return effect;
    }
}
