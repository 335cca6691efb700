namespace Draskel.Client.Subjects;

/// <summary>The managers of all that is drawn over the world, of the controls, and of the camera.</summary>
public static class Hud
{
    public static Node[] Managers() =>
    [
        new("Projectiles") { new ProjectileEvents() },
        new("Particles") { new ParticlePoolingManager() },
        CameraManager.Build(),
        PlayerControlsManager.Build(),
        new("Hints") { new InspectableManager() },
        new("Numbers") { new DamageNumbersDisplayer() },
        HUDManager.Build(),
    ];
}
