namespace Draskel.Client;

/// <summary>Reuses effects of one look. An effect is free once it has finished, a looping one once it has been stopped.</summary>
public sealed class EffectPool(EffectLook look, bool loops = false)
{
    private readonly Pool _pool = new();
    private readonly Func<Node> _template = () =>
        new("Effect") { new ParticleEffect { Look = look, Loop = loops, WhenFinished = WhenDone.Deactivate } };

    /// <summary>The effect isn't playing yet: call its <c>Play</c>.</summary>
    public ParticleEffect Spawn(Vector3 position, Quaternion rotation, Node? parent = null)
    {
        var node = _pool.Spawn(_template, position, rotation, parent);

        // The effect may still have the scale that its last user gave it.
        node.LocalScale = Vector3.One;
        return node.Get<ParticleEffect>()!;
    }
}
