namespace Draskel.Client;

/// <summary>Reuses short effects that are needed all the time. The caller plays an effect; once it has finished, it can be used again. Effects that show a
/// state, such as poison, go on until they are stopped.</summary>
public sealed class ParticlePoolingManager : Manager<ParticlePoolingManager>
{
    readonly EffectPool enemyPuffPool = new(EffectLooks.Puff), enemyStunnedPool = new(EffectLooks.Stunned, loops: true);
    readonly EffectPool enemyElectrifiedPool = new(EffectLooks.Electrified, loops: true);
    readonly EffectPool enemyPoisonedPool = new(EffectLooks.Poisoned, loops: true);
    readonly EffectPool enemyBurningPool = new(EffectLooks.Burning, loops: true);
    readonly EffectPool barrelExplosionPool = new(EffectLooks.Explosion), barrelAnticipationPool = new(EffectLooks.Fuse);
    readonly EffectPool vulnerabilityProcPool = new(EffectLooks.VulnerabilityProc);

    public ParticleEffect SpawnPuffEffect(Vector3 position, Quaternion rotation, Node? parent = null) =>
        enemyPuffPool.Spawn(position, rotation, parent);

    public ParticleEffect SpawnStunnedEffect(Vector3 position, Quaternion rotation, Node? parent = null) =>
        enemyStunnedPool.Spawn(position, rotation, parent);

    public ParticleEffect SpawnElectrifiedEffect(Vector3 position, Quaternion rotation, Node? parent = null) =>
        enemyElectrifiedPool.Spawn(position, rotation, parent);

    public ParticleEffect SpawnPoisonedEffect(Vector3 position, Quaternion rotation, Node? parent = null) =>
        enemyPoisonedPool.Spawn(position, rotation, parent);

    public ParticleEffect SpawnBurningEffect(Vector3 position, Quaternion rotation, Node? parent = null) =>
        enemyBurningPool.Spawn(position, rotation, parent);

    public ParticleEffect SpawnBarrelExplosionEffect(Vector3 position, Quaternion rotation, Node? parent = null) =>
        barrelExplosionPool.Spawn(position, rotation, parent);

    public ParticleEffect SpawnBarrelAnticipationEffect(Vector3 position, Quaternion rotation, Node? parent = null) =>
        barrelAnticipationPool.Spawn(position, rotation, parent);

    public ParticleEffect SpawnVulnerabilityProcEffect(Vector3 position, Quaternion rotation, Node? parent = null) =>
        vulnerabilityProcPool.Spawn(position, rotation, parent);
}
