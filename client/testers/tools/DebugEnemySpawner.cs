namespace Draskel.Client;

/// <summary>Spawns enemies around its node when a key is pressed, to try out a map.</summary>
public sealed class DebugEnemySpawner : Component
{
    (Key Key, AssetGuid Enemy)[] keys = [];

    public int _numberOfEnemiesToSpawn { get; init; } = 1;
    public Vector3 _spawnOffset { get; init; }
    public float _spawnRadius { get; init; }

    public AssetGuid _zombie { get; init; } = AssetGuid.Of("enemy_zombie");
    public AssetGuid _fodder { get; init; } = AssetGuid.Of("enemy_fodder");
    public AssetGuid _pistol { get; init; } = AssetGuid.Of("enemy_pistol");
    public AssetGuid _burstRifle { get; init; } = AssetGuid.Of("enemy_burst");
    public AssetGuid _shotgun { get; init; } = AssetGuid.Of("enemy_shotgun");
    public AssetGuid _sniper { get; init; } = AssetGuid.Of("enemy_sniper");
    public AssetGuid _grenade { get; init; } = AssetGuid.Of("enemy_grenade");
    public AssetGuid _brute { get; init; } = AssetGuid.Of("enemy_brute");
    public AssetGuid _playerBot { get; init; } = AssetGuid.Of("bot_medium");
    public AssetGuid _missileEnemy { get; init; } = AssetGuid.Of("enemy_missile");
    public AssetGuid _armedDroneEnemy { get; init; } = AssetGuid.Of("enemy_drone");
    public AssetGuid _droneSwarmEnemy { get; init; } = AssetGuid.Of("enemy_swarm");
    public AssetGuid _juggernautEnemy { get; init; } = AssetGuid.Of("boss_juggernaut");
    public AssetGuid _bigFodderEnemy { get; init; } = AssetGuid.Of("enemy_big");

    public void SpawnEnemies(AssetGuid prototype)
    {
        var places = Enumerable.Range(0, _numberOfEnemiesToSpawn)
            .Select(_ => Node.Position + _spawnOffset + Engine.ClientRandom.InCircle().XOY() * _spawnRadius)
            .Select(place => new AssetRefEntityPairAtPosition(prototype, place.ToFixed()));
        MultiplayerManager.Send(new SpawnEnemiesAtRuntimeCommand { EnemySpawnData = places.ToSpawnData() });
    }

    protected override void OnCreated() => keys =
    [
        (Key.Y, _zombie), (Key.U, _fodder), (Key.I, _pistol), (Key.O, _burstRifle), (Key.P, _shotgun),
        (Key.H, _sniper), (Key.J, _grenade), (Key.K, _brute), (Key.L, _playerBot), (Key.M, _missileEnemy),
        (Key.C, _armedDroneEnemy), (Key.V, _droneSwarmEnemy), (Key.B, _juggernautEnemy), (Key.N, _bigFodderEnemy),
    ];

    /// <summary>Spawns enemies if one of the keys was pressed. If several were, only the first one counts.</summary>
    protected override void OnFrame()
    {
        foreach (var (key, enemy) in keys)
        {
            if (!Keys.Down(key)) continue;
            SpawnEnemies(enemy);
            return;
        }
    }
}
