namespace Draskel.Client;

/// <summary>A ring of lightning that runs out over the ground, once, and is gone.</summary>
public sealed class LightningShockwaveEffectController : Component
{
    public required ParticleEffect _shockWaveEffect { get; init; }

    /// <summary>How long the ring takes to grow to its full size, in seconds.</summary>
    public float _propagationDuration { get; init; } = .5f;
    public float _maxPropagationRange { get; init; } = 3;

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
                    _shockWaveEffect = effect, _propagationDuration = seconds, _maxPropagationRange = range,
                },
            },
        };
    }

    public void Trigger()
    {
        if (!_shockWaveEffect.IsPlaying)
            _shockWaveEffect.Duration = _shockWaveEffect.StartLifetime = .5f * _propagationDuration;
        _shockWaveEffect.Play();
        Node.Scale(_maxPropagationRange, _propagationDuration).Ease(Ease.OutCubic).OnComplete(Node.Destroy);
    }

    protected override void OnStarted() => Trigger();
}
