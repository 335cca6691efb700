namespace Draskel.Simulation;

[AssetFolder("armor")]
public class ArmorConfig : EffectItemConfig
{
    public override ItemType ItemType => ItemType.Armor;

    [Allowed(0, 10000)] public int BonusHealthPoints { get; init; }
    [Allowed(0, 1000)] public ushort ArmorBonusPercentPerLevel { get; init; }

    /// <summary>By how many percent the armour raises the damage of its wearer's hits. The percentage is that of a hit's original damage, before other
    /// bonuses.</summary>
    [Allowed(-100, 1000, IsPercent = true)] public Fixed BonusWeaponDamagePercentage { get; init; }
    [Allowed(0, 1000)] public int HealthRegenPerSecond { get; init; }
    [Allowed(0, 100)] public int BonusDashCharges { get; init; }

    protected override EffectTriggerType Triggers =>
        EffectTriggerType.OverTime | EffectTriggerType.OnDash | EffectTriggerType.OnDeath | EffectTriggerType.OnDamaged;

    public override void Check(CheckReport report)
    {
        base.Check(report);
        var hasBonus = BonusHealthPoints != 0 || BonusWeaponDamagePercentage != 0 || BonusMoveSpeedPercentage != 0
            || HealthRegenPerSecond != 0 || BonusDashCharges != 0;
        if (!hasBonus && SubEntityPrototype.Id.IsNone)
            report.Problem(
                nameof(BonusHealthPoints), "is missing, and so is all else that armor may give. Write what its wearer has of it.");
    }

    /// <summary>Readies armour that is being put on.</summary>
    public virtual void Init(Frame frame, EntityHandle owner, ref Armor armor)
    {
        armor.Source = owner;
        armor.EffectLastOccurrenceFrameNumber = StartOfCooldown(frame, !armor.IsInitialized, armor.EffectLastOccurrenceFrameNumber);
        armor.HealthRegenLastOccurrenceFrameNumber = frame.Clock;
        armor.IsInitialized = true;
    }

    /// <summary>How many health points the armour adds at its present level.</summary>
    public int GetArmor(in Armor armor) => GetArmorAtLevel(armor.Level);

    /// <summary>How many health points the armour adds at this level. The bonus for the level is rounded up.</summary>
    public int GetArmorAtLevel(int level) => BonusHealthPoints + (((BonusHealthPoints * level * ArmorBonusPercentPerLevel) + 99) / 100);

    public virtual bool CanBeTriggered(Frame frame, EntityHandle wearer, in Armor armor) => true;

    public virtual void TriggerArmorEffect(Frame frame, EntityHandle wearer, ref Armor armor)
    {
        armor.EffectLastOccurrenceFrameNumber = frame.Clock;
        var copy = armor;
        frame.Events.ArmorEffectTriggered(wearer, Id, copy);
        if (SpawnEffect(frame, wearer) is { IsNone: false } effect) frame.Events.ArmorSubEntitySpawned(wearer, Id, copy, effect);
    }
}
