namespace Draskel.Client;

/// <summary>Starts the next raid. Its key works only after the headquarters have been visible for a moment: the player may still be pressing it to close the
/// pages after his last raid.</summary>
public sealed class PlayButton : JuicyButton
{
    private const float SecondsToSee = .8f;

    private float _seenFor;

    protected override bool TakesKeys => _seenFor >= SecondsToSee;

    protected override void OnFrame()
    {
        base.OnFrame();
        var isHidden = UIManager.Instance is { } screens
            && (screens.LoadingScreen.Active || screens.GetVisibleScreen() is { TakesStage: true });
        _seenFor = isHidden ? 0 : _seenFor + Clock.Delta;
    }
}
