namespace Draskel.Accounts;

public class Mission_KillEnemies : Mission<EnemyKilled>
{
    /// None of these: any will do.
    public AssetRefEnemyConfig enemyToKill { get; init; }
    public WeaponType weaponTypeToUse { get; init; }
    public AssetRefWeaponConfig weaponToUse { get; init; }

    /// Raids mostly bring new ones all the time.
    protected override int? MostOn(MapDrawing map, AssetDatabase assets) =>
        assets.All.OfType<PlayData>().Where(raid => raid.mapPool.Any(played => played.Id == map.Id)).All(static raid => raid.HasNoNewEnemies)
            ? map.entities.Count(thing => assets.Find<EntityPrototype>(thing.prototype)?.Find<Enemy_Prototype>() != null)
            : null;

    /// The weapon is the one that the player has with him, whatever has killed.
    protected override int Worth(EnemyKilled kill)
    {
        if (!enemyToKill.IsNone && kill.Enemy != enemyToKill.Id) return 0;
        var weapon = Player.Weapon();
        var counts = weaponTypeToUse != WeaponType.Other ? weapon?.WeaponType == weaponTypeToUse : weaponToUse.IsNone || weapon?.Id == weaponToUse.Id;
        return counts ? 1 : 0;
    }
}

/// Several kills within a short time are one step.
public sealed class Mission_KillEnemiesTimer : Mission_KillEnemies
{
    private TimeSpan? _begun;
    private int _killCount;

    public int _counKillTarget { get; init; } = 1;

    /// Seconds, from the first kill on. A later one begins anew.
    public int _delayForKill { get; init; } = 3;

    protected override int Worth(EnemyKilled kill)
    {
        if (base.Worth(kill) == 0) return 0;
        var now = Player.Timers.Running;
        if (_begun == null || now - _begun > TimeSpan.FromSeconds(_delayForKill)) (_begun, _killCount) = (now, 0);
        if (++_killCount < _counKillTarget) return 0;
        (_begun, _killCount) = (null, 0);
        return 1;
    }
}

public sealed class Mission_KillEnemiesWithWeapon : Mission<EnemyKilled>
{
    public AssetRefEnemyConfig enemyToKill { get; init; }

    protected override int Worth(EnemyKilled kill) => enemyToKill.IsNone || kill.Enemy == enemyToKill.Id ? 1 : 0;
}

/// Targets get up again. Each counts once, or who stays at the first one would never look at the second.
public sealed class Mission_KillPracticeTarget : Mission<TargetDestroyed>
{
    private HashSet<EntityHandle> _destroyed = [];

    protected override int? MostOn(MapDrawing map, AssetDatabase assets) => map.entities.Count(static thing => thing.prototype == "practice_target");

    protected override void RegisterProgress()
    {
        _destroyed = [];
        base.RegisterProgress();
    }

    protected override int Worth(TargetDestroyed deed) => _destroyed.Add(deed.Target) ? 1 : 0;
}

public sealed class Mission_KillWithBarrel : Mission<KilledByBarrel>;

public sealed class Mission_DefeatPlayer : Mission<PlayerDefeated>
{
    protected override string UsualDescription => $"Kill {TargetProgress} players";
}
