namespace Draskel.Client.Subjects;

/// What lies over the world, moves the character, and looks at him.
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
