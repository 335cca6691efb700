/*
 * Remembers on creation whether the light casts shadows, and decides on them again when enabled
 * and at each change of the performance mode, which it follows only while enabled.
 */
namespace Draskel.Client;

/// <summary>Turns the sun's shadows off while the player has chosen the performance mode.</summary>
public sealed class DirectionalLightController : Component
{
    private bool _initialShadowsType;

    public required Light DirectionalLight { get; init; }

    protected override void OnCreated() => _initialShadowsType = DirectionalLight.Shadows;

    protected override void OnEnabled()
    {
        OnShadowModeChanged();
        PerformanceManager.OnPerformanceModeChanged.Subscribe(this, OnShadowModeChanged);
    }

    protected override void OnDisabled() => PerformanceManager.OnPerformanceModeChanged.Unsubscribe(OnShadowModeChanged);

    /// <summary>
    /// A light that began without shadows never gains them here. Without a PerformanceManager the
    /// mode counts as not chosen.
    /// </summary>
    private void OnShadowModeChanged() =>
        DirectionalLight.Shadows = _initialShadowsType && PerformanceManager.Instance is not { IsChosen: true };
}
