namespace Draskel.Accounts;

public class Mission_KillEnemies : Mission<EnemyKilled>
{
    // Which enemy the player has to kill, and with which weapon. What designers leave out doesn't matter: any enemy or any weapon counts. If they name a type
    // of weapon, `weaponToUse` isn't looked at.
    public AssetRefEnemyConfig enemyToKill { get; init; }
    public WeaponType weaponTypeToUse { get; init; }
    public AssetRefWeaponConfig weaponToUse { get; init; }

    /// <summary>The number of enemies on the map, if its raids bring no new ones. Null: new enemies keep coming, as in most raids, so there is no
    /// limit.</summary>
    protected override int? MostOn(MapDefinition map, AssetDatabase assets)
    {
        var raids = assets.All.OfType<PlayData>().Where(raid => raid.mapPool.Any(played => played.Id == map.Id));
        if (!raids.All(static raid => raid.HasNoNewEnemies)) return null;
        return map.entities.Count(thing => assets.Find<EntityPrototype>(thing.prototype)?.Find<Enemy_Prototype>() != null);
    }

    /// <summary>A kill counts by the weapon that the player carries, even if something else has killed the enemy.</summary>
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

/// <summary>Several kills within a short time count as one step of progress.</summary>
public sealed class Mission_KillEnemiesTimer : Mission_KillEnemies
{
    private TimeSpan? _begun;
    private int _killCount;

    public int _counKillTarget { get; init; } = 1;

    /// <summary>How many seconds the player has to make <c>_counKillTarget</c> kills, from the first one on. A later kill starts a new count.</summary>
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

/// <summary>Each practice target counts only once. Targets get up again, so the player could otherwise shoot the same one again and again.</summary>
public sealed class Mission_KillPracticeTarget : Mission<TargetDestroyed>
{
    private HashSet<EntityHandle> _destroyed = [];

    protected override int? MostOn(MapDefinition map, AssetDatabase assets) => map.entities.Count(static thing => thing.prototype == "practice_target");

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
