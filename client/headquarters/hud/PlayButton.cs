namespace Draskel.Client;

/// The way into the next raid. Whoever still hammers its key to get through the last one's end sees the headquarters first.
public sealed class PlayButton : JuicyButton
{
    const float SecondsToSee = .8f;

    float seenFor;

    protected override bool IsNext => seenFor >= SecondsToSee;

    protected override void OnFrame()
    {
        base.OnFrame();
        seenFor = UIManager.Instance is { LoadingScreen.Active: true } ? 0 : seenFor + Clock.Delta;
    }
}
