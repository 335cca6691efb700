namespace Draskel.Generation;

/// The raid is as it is.
[AssetFolder("modifiers/none")]
public sealed class GameModifier_None : GameModifier;

/// Enemies that burst, and falls that cost nothing: the raid has no rule for either, so no mode promises them.
[AssetFolder("modifiers/explosive-enemies")]
public sealed class GameModifier_ExplosiveEnemies : GameModifier;

[AssetFolder("modifiers/free-insurance")]
public sealed class GameModifier_FreeInsurance : GameModifier;

/// Everybody runs faster.
[AssetFolder("modifiers/adrenaline")]
public sealed class GameModifier_Adrenaline : GameModifier, IChecked
{
    /// Added to a factor of 1.
    [Allowed(-1, 10)] public Fixed _sprintBonus { get; init; }

    public override ModifierLimits Limits => new() { SprintBonus = _sprintBonus };

    public override void OnStart(IModifiedRaid raid)
    {
        if (raid.IsLeader) raid.Send(new SetSprintBonusCommand { SprintBonus = _sprintBonus });
    }

    public void Check(CheckReport report)
    {
        if (_sprintBonus > 1)
            report.Problem(nameof(_sprintBonus), $"makes everybody {_sprintBonus + 1} times as fast. Write 0.15 for 15 %.");
    }
}

/// A boss guards good loot.
[AssetFolder("modifiers/boss-fight")]
public sealed class GameModifier_BossFight : GameModifier, IChecked
{
    public AssetRefEntityPrototype bossPrototype { get; init; }
    [Allowed(0, 100)] public int lootItems { get; init; } = 10;
    [Allowed(0, 100000)] public int gold { get; init; } = 10;

    public void Check(CheckReport report) => report.CheckEnemies(nameof(bossPrototype), bossPrototype);

    public override ModifierLimits Limits => new() { Boss = bossPrototype, BossItems = lootItems, BossGold = gold };

    public override void OnStart(IModifiedRaid raid)
    {
        if (!raid.IsLeader) return;
        var place = raid.BossSpawnPoints.Count > 0 ? raid.Random.Pick(raid.BossSpawnPoints) : default;
        raid.Send(new SpawnBossCommand
        {
            BossPrototype = bossPrototype, Position = place + (FixedVector3.Up / 2), LootItems = lootItems, GoldAmount = gold,
        });
    }
}

/// Players can't hurt each other.
[AssetFolder("modifiers/friendly")]
public sealed class GameModifier_Friendly : GameModifier
{
    public override ModifierLimits Limits => new() { IsFriendly = true };

    public override void OnStart(IModifiedRaid raid)
    {
        if (raid.IsLeader) raid.Send(new SetFriendlyCommand { IsFriendly = true });
    }
}

/// Packs of enemies drop on every team, again and again.
[AssetFolder("modifiers/infestation")]
public sealed class GameModifier_Infestation : GameModifier, IChecked
{
    /// Seconds.
    [Allowed(1, 100000)] public Fixed _timeBetweenInfestation { get; init; } = 15;
    public WeightedValue<AssetRefEntityPrototype>[] patterns { get; init; } = [];

    public override ModifierLimits Limits => new() { SecondsBetweenPacks = _timeBetweenInfestation };

    public override void OnStart(IModifiedRaid raid) => raid.SinceLastPack = 0;

    public override void OnUpdate(IModifiedRaid raid, float deltaTime)
    {
        raid.SinceLastPack += deltaTime;
        if (raid.SinceLastPack < _timeBetweenInfestation.Raw / 65536f) return;
        raid.SinceLastPack = 0;
        if (!raid.IsLeader) return;

        // One of each team, by chance.
        foreach (var (_, position) in raid.Random.Shuffled(raid.Characters).DistinctBy(character => character.Team))
        {
            raid.Send(new SpawnPatternCommand
            {
                Pattern = patterns.WeightedRandomValue(raid.Random), Position = position,
                Prototypes = [.. raid.EnemyTable.enemyPool.Select(enemy => enemy.Value)],
            });
        }
    }

    public void Check(CheckReport report)
    {
        if (patterns.Length == 0) report.Problem(nameof(patterns), "is empty. Name at least one.");
        if (_timeBetweenInfestation <= 0) report.Problem(nameof(_timeBetweenInfestation), "is 0: packs would drop in every frame.");
    }
}
