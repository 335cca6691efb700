namespace Draskel.Client;

public sealed class TrailFader : Component
{
    public float FadeOutDelay { get; init; }
    public float FadeOutDuration { get; init; }

    protected override void OnStarted() => Node.Get<Trail>()?.Material?.Fade(0, FadeOutDuration).Delay(FadeOutDelay);
}
