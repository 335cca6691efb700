namespace Draskel.Client;

/// <summary>The effects of poison, fire and stuns on one body. They are taken from pools.</summary>
public sealed class StatusEffects(Node body, Node head)
{
    private ParticleEffect? _poisonedEffect, _burningEffect, _stunnedEffect;

    public bool IsStunned => _stunnedEffect != null;
    public bool Any => IsStunned || _poisonedEffect != null || _burningEffect != null;

    /// <summary>Shows an element that hurts over time. Only poison and fire have an effect.</summary>
    public void Begin(Element element)
    {
        if (ParticlePoolingManager.Instance is not { } pools) return;
        if (element == Element.Poison) _poisonedEffect ??= Played(pools.SpawnPoisonedEffect(body.Position, body.Rotation, body));
        if (element == Element.Fire) _burningEffect ??= Played(pools.SpawnBurningEffect(body.Position, body.Rotation, body));
    }

    public void End(Element element)
    {
        if (element == Element.Poison) Release(ref _poisonedEffect);
        if (element == Element.Fire) Release(ref _burningEffect);
    }

    /// <summary>Shows a stun. An earlier one ends first.</summary>
    public void Stun(Element element)
    {
        Recover();
        if (ParticlePoolingManager.Instance is not { } pools) return;
        _stunnedEffect = Played(element == Element.Electricity
            ? pools.SpawnElectrifiedEffect(body.Position, body.Rotation, body)
            : pools.SpawnStunnedEffect(head.Position, head.Rotation, head));
    }

    public void Recover() => Release(ref _stunnedEffect);

    public void Clear()
    {
        Recover();
        End(Element.Poison);
        End(Element.Fire);
    }

    private static ParticleEffect Played(ParticleEffect effect)
    {
        effect.Play();
        return effect;
    }

    private static void Release(ref ParticleEffect? effect)
    {
        effect?.Stop();
        effect = null;
    }
}
