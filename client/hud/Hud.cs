namespace Draskel.Client.Subjects;

/// <summary>The managers of the HUD, the controls and the camera, and of projectiles, particles, hints and numbers in the world.</summary>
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
