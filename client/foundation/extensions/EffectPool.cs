namespace Draskel.Client;

/// Effects of one look, used again. Each is free when it has finished; those that loop are so when they have been stopped.
public sealed class EffectPool(EffectLook look, bool loops = false)
{
    readonly Pool pool = new();
    readonly Func<Node> template = () =>
        new("Effect") { new ParticleEffect { Look = look, Loop = loops, WhenFinished = WhenDone.Deactivate } };

    /// It waits to be played.
    public ParticleEffect Spawn(Vector3 position, Quaternion rotation, Node? parent = null)
    {
        var node = pool.Spawn(template, position, rotation, parent);

        // It may have been as large as a giant, or have shrunk with its last owner.
        node.LocalScale = Vector3.One;
        return node.Get<ParticleEffect>()!;
    }
}
