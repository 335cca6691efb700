namespace Draskel.Client;

/// The way into the next raid. Whoever still hammers its key to get through the last one's end, or past a new level, sees the headquarters first.
public sealed class PlayButton : JuicyButton
{
    const float SecondsToSee = .8f;

    float seenFor;

    protected override bool TakesKeys => seenFor >= SecondsToSee;

    protected override void OnFrame()
    {
        base.OnFrame();
        var isHidden = UIManager.Instance is { } screens && (screens.LoadingScreen.Active || screens.GetVisibleScreen() is { TakesStage: true });
        seenFor = isHidden ? 0 : seenFor + Clock.Delta;
    }
}
