namespace Draskel.Client;

/// <summary>Shown when the raid's time is over: the ground shakes, and the light swells.</summary>
public sealed class RaidTimerExpireVisual : Component
{
    private const float Expired = -1, Brightest = 20, SwellSeconds = 4;
    private const int InterfaceLayer = 5;

    private bool _hasPlayedVisual;

    public required CameraShake ImpulseSource { get; init; }

    /// <summary>Builds the effect with a sun of its own, which is as bright as the landscape's until the time is over.</summary>
    public static Node Build()
    {
        var impulse = new CameraShake();
        var sun = new Light { Mask = ~(1 << InterfaceLayer) };
        return new("Fallout")
        {
            new RaidTimerExpireVisual { ImpulseSource = impulse }, impulse, sun, new DirectionalLightController { DirectionalLight = sun },
        };
    }

    protected override void OnStarted() => GameManager.OnStateChange.Subscribe(this, Arm);
    protected override void OnDisabled() => GameManager.OnStateChange.Unsubscribe(Arm);

    protected override void OnFrame()
    {
        if (_hasPlayedVisual || !Q.IsPlaying) return;
        if (!GlobalAccessor.TryGetRaidTimer(out var seconds) || seconds > Expired) return;
        Flare();
    }

    private void Flare()
    {
        Log.Info("Raid timer expired");
        _hasPlayedVisual = true;
        ImpulseSource.Generate(new(0, -1, 0));
        if (Array.Find(Scenes.FindAll<Light>(), static light => !Extender.Includes(light.Mask, InterfaceLayer)) is not { } sun) return;

        // A player who leaves while the light swells kills the tween. Without `OnKill`, the headquarters would stay blinding.
        var usual = sun.Intensity;
        sun.Intensity(Brightest, SwellSeconds).Loops(2, LoopKind.BackAndForth).Ease(Ease.InOutSine).OnKill(() => sun.Intensity = usual);
    }

    private void Arm(GameManager.State state) => _hasPlayedVisual = false;
}
