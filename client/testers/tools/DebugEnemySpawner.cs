/*
 * Turns key presses into spawn commands. OnCreated pairs each key with the prototype set for it,
 * OnFrame looks for the first pair whose key went down, and SpawnEnemies picks random places
 * around the node and sends them in one command. The frame isn't changed here: the enemies depend
 * on the session carrying out that command.
 */
namespace Draskel.Client;

/// <summary>Spawns enemies around its node when a key is pressed, to try out a map.</summary>
public sealed class DebugEnemySpawner : Component
{
    private (Key Key, AssetGuid Enemy)[] _keys = [];

    public int NumberOfEnemiesToSpawn { get; init; } = 1;
    public Vector3 SpawnOffset { get; init; }
    public float SpawnRadius { get; init; }

    public AssetGuid Zombie { get; init; } = AssetGuid.Of("enemy_zombie");
    public AssetGuid Fodder { get; init; } = AssetGuid.Of("enemy_fodder");
    public AssetGuid Pistol { get; init; } = AssetGuid.Of("enemy_pistol");
    public AssetGuid BurstRifle { get; init; } = AssetGuid.Of("enemy_burst");
    public AssetGuid Shotgun { get; init; } = AssetGuid.Of("enemy_shotgun");
    public AssetGuid Sniper { get; init; } = AssetGuid.Of("enemy_sniper");
    public AssetGuid Grenade { get; init; } = AssetGuid.Of("enemy_grenade");
    public AssetGuid Brute { get; init; } = AssetGuid.Of("enemy_brute");
    public AssetGuid PlayerBot { get; init; } = AssetGuid.Of("bot_medium");
    public AssetGuid MissileEnemy { get; init; } = AssetGuid.Of("enemy_missile");
    public AssetGuid ArmedDroneEnemy { get; init; } = AssetGuid.Of("enemy_drone");
    public AssetGuid DroneSwarmEnemy { get; init; } = AssetGuid.Of("enemy_swarm");
    public AssetGuid JuggernautEnemy { get; init; } = AssetGuid.Of("boss_juggernaut");
    public AssetGuid BigFodderEnemy { get; init; } = AssetGuid.Of("enemy_big");

    public void SpawnEnemies(AssetGuid prototype)
    {
        // Each random offset is multiplied by SpawnRadius, so with a radius of 0 the enemies share
        // one point. A negative number of enemies makes Range throw.
        var places = Enumerable.Range(0, NumberOfEnemiesToSpawn)
            .Select(_ => Node.Position + SpawnOffset + Engine.ClientRandom.InCircle().XOY() * SpawnRadius)
            .Select(place => new AssetRefEntityPairAtPosition(prototype, place.ToFixed()));
        // The query above is lazy: the random places are drawn only when ToSpawnData goes through
        // it.
        MultiplayerManager.Send(new SpawnEnemiesAtRuntimeCommand { EnemySpawnData = places.ToSpawnData() });
    }

    /// <summary>
    /// A field initializer couldn't read these properties, and their init values are set only after
    /// it has run. The order of the pairs decides which key wins in OnFrame.
    /// </summary>
    protected override void OnCreated() => _keys =
    [
        (Key.Y, Zombie), (Key.U, Fodder), (Key.I, Pistol), (Key.O, BurstRifle), (Key.P, Shotgun),
        (Key.H, Sniper), (Key.J, Grenade), (Key.K, Brute), (Key.L, PlayerBot), (Key.M, MissileEnemy),
        (Key.C, ArmedDroneEnemy), (Key.V, DroneSwarmEnemy), (Key.B, JuggernautEnemy), (Key.N, BigFodderEnemy),
    ];

    /// <summary>Spawns enemies if one of the keys was pressed. If several were, only the first one counts.</summary>
    protected override void OnFrame()
    {
        foreach (var (key, enemy) in _keys)
        {
            if (!Keys.Down(key)) continue;
            SpawnEnemies(enemy);
            return;
        }
    }
}
