namespace Draskel.Client;

/// <summary>A ring of lightning that runs out over the ground, once, and is gone.</summary>
public sealed class LightningShockwaveEffectController : Component
{
    public required ParticleEffect ShockWaveEffect { get; init; }

    /// <summary>How long the ring takes to grow to its full size, in seconds.</summary>
    public float PropagationDuration { get; init; } = .5f;
    public float MaxPropagationRange { get; init; } = 3;

    public static Node Build(float range, float seconds = .5f)
    {
        var effect = new ParticleEffect { Look = EffectLooks.Shockwave };
        return new("Shockwave")
        {
            LocalScale = new(.1f),
            Components =
            {
                effect, new LightningShockwaveEffectController
                {
                    ShockWaveEffect = effect, PropagationDuration = seconds, MaxPropagationRange = range,
                },
            },
        };
    }

    public void Trigger()
    {
        if (!ShockWaveEffect.IsPlaying)
            ShockWaveEffect.Duration = ShockWaveEffect.StartLifetime = .5f * PropagationDuration;
        ShockWaveEffect.Play();
        Node.Scale(MaxPropagationRange, PropagationDuration).Ease(Ease.OutCubic).OnComplete(Node.Destroy);
    }

    protected override void OnStarted() => Trigger();
}
