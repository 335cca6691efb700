namespace Draskel.Client;

public sealed class TrailFader : Component
{
    public float _fadeOutDelay { get; init; }
    public float _fadeOutDuration { get; init; }

    protected override void OnStarted() => Node.Get<Trail>()?.Material?.Fade(0, _fadeOutDuration).Delay(_fadeOutDelay);
}
