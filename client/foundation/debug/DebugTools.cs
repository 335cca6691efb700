using QZAttribution.Attribution;

namespace Draskel.Client;

/// Lets enemies come at the press of a key, for trials of a map. It stands where they shall appear.
public sealed class DebugEnemySpawner : Component
{
    static readonly (Key Key, string Enemy)[] enemies =
    [
        (Key.Y, "enemy_zombie"), (Key.U, "enemy_fodder"), (Key.I, "enemy_pistol"), (Key.O, "enemy_burst"), (Key.P, "enemy_shotgun"),
        (Key.H, "enemy_sniper"), (Key.J, "enemy_grenade"), (Key.K, "enemy_brute"), (Key.L, "bot_medium"), (Key.M, "enemy_missile"),
        (Key.C, "enemy_drone"), (Key.V, "enemy_swarm"), (Key.B, "boss_juggernaut"), (Key.N, "enemy_big"),
    ];

    public int _numberOfEnemiesToSpawn { get; init; } = 1;
    public Vector3 _spawnOffset { get; init; }
    public float _spawnRadius { get; init; }

    public void SpawnEnemies(AssetGuid prototype)
    {
        var random = RaidManager.Instance!.Random;
        var places = Enumerable.Range(0, _numberOfEnemiesToSpawn)
            .Select(_ => new AssetRefEntityPairAtPosition(prototype, (Node.Position + _spawnOffset + random.InCircle().XOY() * _spawnRadius).ToFixed()));
        MultiplayerManager.Send(new SpawnEnemiesAtRuntimeCommand { EnemySpawnData = places.ToSpawnData() });
    }

    /// One key a frame.
    protected override void OnFrame()
    {
        foreach (var (key, enemy) in enemies)
        {
            if (!Keys.Down(key)) continue;
            SpawnEnemies(AssetGuid.Of(enemy));
            return;
        }
    }
}

/// Throws numbers at the press of the space key.
public sealed class DamageNumberTester : Component
{
    public required FloatingText DamageNumberToTest { get; init; }
    public Vector3 offset { get; init; } = new(0, 2, 0);
    public int value { get; init; } = 10;
    public bool isSecondary { get; init; }
    public int quantityOfDamageNumbers { get; init; } = 1;

    protected override void OnFrame()
    {
        if (!Keys.Down(Key.Space)) return;
        DamageNumberToTest.Scale = isSecondary ? .75f : 1;
        for (var i = 0; i < quantityOfDamageNumbers; i++) DamageNumberToTest.Spawn(Node.Position + offset, value);
    }
}

/// Opens a scene for trials instead of the game, or the game itself.
public sealed class DebugRunner : Component
{
    public required string DebugScene { get; init; }
    public string MenuScene { get; init; } = GameScenes.Main;
    public bool LoadDebugScene { get; init; } = true;

    protected override void OnStarted() => Scenes.LoadAsync(LoadDebugScene ? DebugScene : MenuScene, add: true);
}

/// Links can be followed as soon as somebody listens for them.
public sealed class DeepLinkDebug : Component
{
    protected override void OnCreated()
    {
        Scenes.KeepAlive(Node);
        Run(Attach());
    }

    static IEnumerator<Wait> Attach()
    {
        yield return Wait.Until(static () => AttributionEventsListener.Instance != null);
        Log.Info("The attribution listener is there.");
        AttributionEventsListener.Instance!.Node.Add(new DeepLinkAttribution());
    }
}
