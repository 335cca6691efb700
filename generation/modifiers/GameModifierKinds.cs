namespace Draskel.Generation;

/// <summary>Changes nothing.</summary>
[AssetFolder("modifiers/none")]
public sealed class GameModifierNone : GameModifier;

/// <summary>Announces enemies that explode. The simulation has no rule for this or for <c>GameModifierFreeInsurance</c>, so no mode uses them.</summary>
[AssetFolder("modifiers/explosive-enemies")]
public sealed class GameModifierExplosiveEnemies : GameModifier;

[AssetFolder("modifiers/free-insurance")]
public sealed class GameModifierFreeInsurance : GameModifier;

/// <summary>Players and bots run faster.</summary>
[AssetFolder("modifiers/adrenaline")]
public sealed class GameModifierAdrenaline : GameModifier, IChecked
{
    /// <summary>Added to the normal speed, which is 1.</summary>
    [Allowed(-1, 10)] public Fixed SprintBonus { get; init; }

    public override RaidModifier InRaid => new() { SprintBonus = SprintBonus };

    public void Check(CheckReport report)
    {
        if (SprintBonus > 1)
            report.Problem(nameof(SprintBonus), $"makes everybody {SprintBonus + 1} times as fast. Write 0.15 for 15 %.");
    }
}

/// <summary>A boss guards good loot.</summary>
[AssetFolder("modifiers/boss-fight")]
public sealed class GameModifierBossFight : GameModifier, IChecked
{
    public AssetRefEntityPrototype BossPrototype { get; init; }
    [Allowed(0, 100)] public int LootItems { get; init; } = 10;
    [Allowed(0, InventoryItem.MostInStack)] public int Gold { get; init; } = 10;

    public void Check(CheckReport report)
    {
        report.CheckEnemies(nameof(BossPrototype), BossPrototype);
        if (LootItems + Gold == 0) report.Problem(nameof(LootItems), "and gold are 0: the boss would guard nothing. Write how many things he has.");
    }

    public override RaidModifier InRaid => new() { Boss = BossPrototype, BossItems = LootItems, BossGold = Gold };
}

/// <summary>Players can't hurt each other.</summary>
[AssetFolder("modifiers/friendly")]
public sealed class GameModifierFriendly : GameModifier
{
    public override RaidModifier InRaid => new() { IsFriendly = true };
}

/// <summary>Packs of enemies drop on every team, again and again.</summary>
[AssetFolder("modifiers/infestation")]
public sealed class GameModifierInfestation : GameModifier, IChecked
{
    /// <summary>How many seconds pass from one drop of packs to the next.</summary>
    [Allowed(1, 100000)] public Fixed TimeBetweenInfestation { get; init; } = 15;
    public WeightedValue<AssetRefEntityPrototype>[] Patterns { get; init; } = [];

    public override RaidModifier InRaid => new() { SecondsBetweenPacks = TimeBetweenInfestation, Packs = Patterns.ToWhole() };

    public void Check(CheckReport report)
    {
        if (Patterns.Length == 0) report.Problem(nameof(Patterns), "is empty. Name at least one.");
        if (TimeBetweenInfestation <= 0) report.Problem(nameof(TimeBetweenInfestation), "is 0: packs would drop in every frame.");
    }
}
