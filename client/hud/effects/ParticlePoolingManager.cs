/*
 * Keeps a separate pool for each kind of effect, created together with the manager. Each spawn
 * method hands its position, rotation and optional parent to its own pool and returns the effect
 * it gets. The pools differ only in their look and in whether they loop, so a new kind needs one
 * more field and one more method.
 */
namespace Draskel.Client;

/// <summary>Reuses short effects that are needed all the time. The caller plays an effect; once it has finished, it can be used again. Effects that show a
/// state, such as poison, go on until they are stopped.</summary>
public sealed class ParticlePoolingManager : Manager<ParticlePoolingManager>
{
    /// <summary>
    /// The pools with loops set are those for states: stunned, electrified, poisoned and burning.
    /// The others play once and end by themselves.
    /// </summary>
    private readonly EffectPool _enemyPuffPool = new(EffectLooks.Puff), _enemyStunnedPool = new(EffectLooks.Stunned, loops: true);
    private readonly EffectPool _enemyElectrifiedPool = new(EffectLooks.Electrified, loops: true);
    private readonly EffectPool _enemyPoisonedPool = new(EffectLooks.Poisoned, loops: true);
    private readonly EffectPool _enemyBurningPool = new(EffectLooks.Burning, loops: true);
    private readonly EffectPool _barrelExplosionPool = new(EffectLooks.Explosion), _barrelAnticipationPool = new(EffectLooks.Fuse);
    private readonly EffectPool _vulnerabilityProcPool = new(EffectLooks.VulnerabilityProc);

    public ParticleEffect SpawnPuffEffect(Vector3 position, Quaternion rotation, Node? parent = null) =>
        _enemyPuffPool.Spawn(position, rotation, parent);

    /// <summary>
    /// Loops, and this manager has no method to stop it, so the caller has to keep the returned
    /// effect. The same goes for the next three methods.
    /// </summary>
    public ParticleEffect SpawnStunnedEffect(Vector3 position, Quaternion rotation, Node? parent = null) =>
        _enemyStunnedPool.Spawn(position, rotation, parent);

    public ParticleEffect SpawnElectrifiedEffect(Vector3 position, Quaternion rotation, Node? parent = null) =>
        _enemyElectrifiedPool.Spawn(position, rotation, parent);

    public ParticleEffect SpawnPoisonedEffect(Vector3 position, Quaternion rotation, Node? parent = null) =>
        _enemyPoisonedPool.Spawn(position, rotation, parent);

    public ParticleEffect SpawnBurningEffect(Vector3 position, Quaternion rotation, Node? parent = null) =>
        _enemyBurningPool.Spawn(position, rotation, parent);

    public ParticleEffect SpawnBarrelExplosionEffect(Vector3 position, Quaternion rotation, Node? parent = null) =>
        _barrelExplosionPool.Spawn(position, rotation, parent);

    /// <summary>
    /// Plays once like the explosion, but from a pool of its own, so neither takes effects from the
    /// other.
    /// </summary>
    public ParticleEffect SpawnBarrelAnticipationEffect(Vector3 position, Quaternion rotation, Node? parent = null) =>
        _barrelAnticipationPool.Spawn(position, rotation, parent);

    public ParticleEffect SpawnVulnerabilityProcEffect(Vector3 position, Quaternion rotation, Node? parent = null) =>
        _vulnerabilityProcPool.Spawn(position, rotation, parent);
}
