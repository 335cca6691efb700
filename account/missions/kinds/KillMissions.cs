namespace Draskel.Accounts;

public class Mission_KillEnemies : Mission<EnemyKilled>
{
    // Only kills of this enemy, and with this weapon, count. Left out: any.
    public AssetRefEnemyConfig enemyToKill { get; init; }
    public WeaponType weaponTypeToUse { get; init; }
    public AssetRefWeaponConfig weaponToUse { get; init; }

    /// <summary>There is a limit only on maps whose raids bring no new enemies. Most raids bring some all the time.</summary>
    protected override int? MostOn(MapDrawing map, AssetDatabase assets)
    {
        var raids = assets.All.OfType<PlayData>().Where(raid => raid.mapPool.Any(played => played.Id == map.Id));
        if (!raids.All(static raid => raid.HasNoNewEnemies)) return null;
        return map.entities.Count(thing => assets.Find<EntityPrototype>(thing.prototype)?.Find<Enemy_Prototype>() != null);
    }

    /// <summary>The player's own weapon is checked, whatever has killed the enemy.</summary>
    protected override int Worth(EnemyKilled kill)
    {
        if (!enemyToKill.IsNone && kill.Enemy != enemyToKill.Id) return 0;
        var weapon = Player.Weapon();
        var counts = weaponTypeToUse != WeaponType.Other
            ? weapon?.WeaponType == weaponTypeToUse
            : weaponToUse.IsNone || weapon?.Id == weaponToUse.Id;
        return counts ? 1 : 0;
    }
}

/// <summary>Several kills within a short time are one step.</summary>
public sealed class Mission_KillEnemiesTimer : Mission_KillEnemies
{
    private TimeSpan? _begun;
    private int _killCount;

    public int _counKillTarget { get; init; } = 1;

    /// <summary>Seconds after the first kill. A kill after that time is the first one of a new count.</summary>
    public int _delayForKill { get; init; } = 3;

    protected override int Worth(EnemyKilled kill)
    {
        if (base.Worth(kill) == 0) return 0;
        var now = Player.Timers.Elapsed;
        if (_begun == null || now - _begun > TimeSpan.FromSeconds(_delayForKill))
        {
            _begun = now;
            _killCount = 0;
        }

        _killCount++;
        if (_killCount < _counKillTarget) return 0;
        _begun = null;
        _killCount = 0;
        return 1;
    }
}

public sealed class Mission_KillEnemiesWithWeapon : Mission<EnemyKilled>
{
    public AssetRefEnemyConfig enemyToKill { get; init; }

    protected override int Worth(EnemyKilled kill) => enemyToKill.IsNone || kill.Enemy == enemyToKill.Id ? 1 : 0;
}

/// <summary>Each target counts once. They get up again, so otherwise the player could stay at the first one and never look at the second.</summary>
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
