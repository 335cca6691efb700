namespace Draskel.Generation;

/// <summary>Changes nothing.</summary>
[AssetFolder("modifiers/none")]
public sealed class GameModifier_None : GameModifier;

/// <summary>Announces enemies that explode. The simulation has no rule for this or for <c>GameModifier_FreeInsurance</c>, so no mode uses them.</summary>
[AssetFolder("modifiers/explosive-enemies")]
public sealed class GameModifier_ExplosiveEnemies : GameModifier;

[AssetFolder("modifiers/free-insurance")]
public sealed class GameModifier_FreeInsurance : GameModifier;

/// <summary>Players and bots run faster.</summary>
[AssetFolder("modifiers/adrenaline")]
public sealed class GameModifier_Adrenaline : GameModifier, IChecked
{
    /// <summary>Added to the normal speed, which is 1.</summary>
    [Allowed(-1, 10)] public Fixed _sprintBonus { get; init; }

    public override RaidModifier InRaid => new() { SprintBonus = _sprintBonus };

    public void Check(CheckReport report)
    {
        if (_sprintBonus > 1)
            report.Problem(nameof(_sprintBonus), $"makes everybody {_sprintBonus + 1} times as fast. Write 0.15 for 15 %.");
    }
}

/// <summary>A boss guards good loot.</summary>
[AssetFolder("modifiers/boss-fight")]
public sealed class GameModifier_BossFight : GameModifier, IChecked
{
    public AssetRefEntityPrototype bossPrototype { get; init; }
    [Allowed(0, 100)] public int lootItems { get; init; } = 10;
    [Allowed(0, InventoryItem.MostInStack)] public int gold { get; init; } = 10;

    public void Check(CheckReport report)
    {
        report.CheckEnemies(nameof(bossPrototype), bossPrototype);
        if (lootItems + gold == 0) report.Problem(nameof(lootItems), "and gold are 0: the boss would guard nothing. Write how many things he has.");
    }

    public override RaidModifier InRaid => new() { Boss = bossPrototype, BossItems = lootItems, BossGold = gold };
}

/// <summary>Players can't hurt each other.</summary>
[AssetFolder("modifiers/friendly")]
public sealed class GameModifier_Friendly : GameModifier
{
    public override RaidModifier InRaid => new() { IsFriendly = true };
}

/// <summary>Packs of enemies drop on every team, again and again.</summary>
[AssetFolder("modifiers/infestation")]
public sealed class GameModifier_Infestation : GameModifier, IChecked
{
    /// <summary>How many seconds pass from one drop of packs to the next.</summary>
    [Allowed(1, 100000)] public Fixed _timeBetweenInfestation { get; init; } = 15;
    public WeightedValue<AssetRefEntityPrototype>[] patterns { get; init; } = [];

    public override RaidModifier InRaid => new() { SecondsBetweenPacks = _timeBetweenInfestation, Packs = patterns.ToWhole() };

    public void Check(CheckReport report)
    {
        if (patterns.Length == 0) report.Problem(nameof(patterns), "is empty. Name at least one.");
        if (_timeBetweenInfestation <= 0) report.Problem(nameof(_timeBetweenInfestation), "is 0: packs would drop in every frame.");
    }
}
