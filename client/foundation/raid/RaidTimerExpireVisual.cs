/*
 * Plays a shake and a swell of light once when the raid timer has run out. OnFrame watches the
 * timer, and hasPlayedVisual holds it back until GameManager reports another state.
 */
namespace Draskel.Client;

/// The time is over: the ground shakes, and the light swells.
public sealed class RaidTimerExpireVisual : Component
{
    const float Expired = -1, Brightest = 20, SwellSeconds = 4;
    const int InterfaceLayer = 5;

    bool hasPlayedVisual;

    public required Impulse _impulseSource { get; init; }

    protected override void OnStarted() => GameManager.OnStateChange.Subscribe(this, Arm);
    protected override void OnDisabled() => GameManager.OnStateChange.Unsubscribe(Arm);

    protected override void OnFrame()
    {
        if (hasPlayedVisual || !Q.IsPlaying || !GlobalAccessor.TryGetRaidTimer(out var seconds) || seconds > Expired) return;
        Log.Info("Raid timer expired");
        // Set before the effects, because the timer stays expired in the frames that follow and
        // would start them again.
        hasPlayedVisual = true;
        _impulseSource.Generate(new(0, -1, 0));
        Array.Find(Scenes.FindAll<Light>(), static light => !Extender.Includes(light.Mask, InterfaceLayer))
            ?.Intensity(Brightest, SwellSeconds).Loops(2, LoopKind.BackAndForth).Ease(Ease.InOutSine);
    }

    void Arm(GameManager.State state) => hasPlayedVisual = false;
}
