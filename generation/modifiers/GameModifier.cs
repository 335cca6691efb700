namespace Draskel.Generation;

/// What makes one raid different from the next. Every client knows of it, and the leader's carries it out.
[AssetFolder("modifiers"), ByName]
public abstract class GameModifier : Asset
{
    /// What players read before the raid.
    public string DisplayName { get; init; } = "";
    public string Description { get; init; } = "";

    /// What the leader's client sends for it. Every machine checks that it is no more.
    public virtual ModifierLimits Limits => default;

    /// The raid begins.
    public virtual void OnStart(IModifiedRaid raid) { }

    /// Called in every drawn frame of the raid.
    public virtual void OnUpdate(IModifiedRaid raid, float deltaTime) { }
}

[AssetReference(typeof(GameModifier))] public partial struct AssetRefGameModifier;

/// The raid as modifiers see it.
public interface IModifiedRaid
{
    bool IsLeader { get; }
    ClientRandom Random { get; }
    EnemyTable EnemyTable { get; }

    /// Where a boss may stand. Without any it is the middle of the map.
    IReadOnlyList<FixedVector3> BossSpawnPoints { get; }

    /// The teams and places of all characters that can be seen.
    IEnumerable<(int Team, FixedVector3 Position)> Characters { get; }

    /// Seconds. It lies here because several raids may share a modifier.
    float SinceLastPack { get; set; }

    void Send(Command command);
}
