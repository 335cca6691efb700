namespace Draskel.Accounts;

public class MissionKillEnemies : Mission<EnemyKilled>
{
    // Which enemy the player has to kill, and with which weapon. What designers leave out doesn't matter: any enemy or any weapon counts. If they name a type
    // of weapon, `WeaponToUse` isn't looked at.
    public AssetRefEnemyConfig EnemyToKill { get; init; }
    public WeaponType WeaponTypeToUse { get; init; }
    public AssetRefWeaponConfig WeaponToUse { get; init; }

    /// <summary>The number of enemies on the map, if its raids bring no new ones. Null: new enemies keep coming, as in most raids, so there is no
    /// limit.</summary>
    protected override int? MostOn(MapDefinition map, AssetDatabase assets)
    {
        var raids = assets.All.OfType<PlayData>().Where(raid => raid.MapPool.Any(played => played.Id == map.Id));
        if (!raids.All(static raid => raid.HasNoNewEnemies)) return null;
        return map.Entities.Count(thing => assets.Find<EntityPrototype>(thing.Prototype)?.Find<EnemyPrototype>() != null);
    }

    /// <summary>A kill counts by the weapon that the player carries, even if something else has killed the enemy.</summary>
    protected override int Worth(EnemyKilled kill)
    {
        if (!EnemyToKill.IsNone && kill.Enemy != EnemyToKill.Id) return 0;
        var weapon = Player.Weapon();
        var counts = WeaponTypeToUse != WeaponType.Other
            ? weapon?.WeaponType == WeaponTypeToUse
            : WeaponToUse.IsNone || weapon?.Id == WeaponToUse.Id;
        return counts ? 1 : 0;
    }
}

/// <summary>Several kills within a short time count as one step of progress.</summary>
public sealed class MissionKillEnemiesTimer : MissionKillEnemies
{
    private TimeSpan? _begun;
    private int _killCount;

    public int CountKillTarget { get; init; } = 1;

    /// <summary>How many seconds the player has to make <c>CountKillTarget</c> kills, from the first one on. A later kill starts a new count.</summary>
    public int DelayForKill { get; init; } = 3;

    protected override int Worth(EnemyKilled kill)
    {
        if (base.Worth(kill) == 0) return 0;
        var now = Player.Timers.Elapsed;
        if (_begun == null || now - _begun > TimeSpan.FromSeconds(DelayForKill))
        {
            _begun = now;
            _killCount = 0;
        }

        _killCount++;
        if (_killCount < CountKillTarget) return 0;
        _begun = null;
        _killCount = 0;
        return 1;
    }
}

public sealed class MissionKillEnemiesWithWeapon : Mission<EnemyKilled>
{
    public AssetRefEnemyConfig EnemyToKill { get; init; }

    protected override int Worth(EnemyKilled kill) => EnemyToKill.IsNone || kill.Enemy == EnemyToKill.Id ? 1 : 0;
}

/// <summary>Each practice target counts only once. Targets get up again, so the player could otherwise shoot the same one again and again.</summary>
public sealed class MissionKillPracticeTarget : Mission<TargetDestroyed>
{
    private HashSet<EntityHandle> _destroyed = [];

    protected override int? MostOn(MapDefinition map, AssetDatabase assets) => map.Entities.Count(static thing => thing.Prototype == "practice_target");

    protected override void RegisterProgress()
    {
        _destroyed = [];
        base.RegisterProgress();
    }

    protected override int Worth(TargetDestroyed deed) => _destroyed.Add(deed.Target) ? 1 : 0;
}

public sealed class MissionKillWithBarrel : Mission<EnemyKilledByBarrel>;

public sealed class MissionDefeatPlayer : Mission<PlayerDefeated>
{
    protected override string UsualDescription => $"Kill {TargetProgress} players";
}
