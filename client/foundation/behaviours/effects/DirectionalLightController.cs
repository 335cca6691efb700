namespace Draskel.Client;

/// <summary>Turns the sun's shadows off while the player has chosen the performance mode.</summary>
public sealed class DirectionalLightController : Component
{
    bool _initialShadowsType;

    public required Light _directionalLight { get; init; }

    protected override void OnCreated() => _initialShadowsType = _directionalLight.Shadows;

    protected override void OnEnabled()
    {
        OnShadowModeChanged();
        PerformanceManager.OnPerformanceModeChanged.Subscribe(this, OnShadowModeChanged);
    }

    protected override void OnDisabled() => PerformanceManager.OnPerformanceModeChanged.Unsubscribe(OnShadowModeChanged);

    void OnShadowModeChanged() =>
        _directionalLight.Shadows = _initialShadowsType && PerformanceManager.Instance is not { IsChosen: true };
}
