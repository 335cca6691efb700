/*
 * Defines the concrete skills: the classes choose the number in UpgradeStats that a skill changes
 * and word the text for its next step. SkillTrees.Calculate starts from its base totals and passes
 * them by reference through CalculateUpgrade, which most classes inherit from a shape such as
 * GrowingSkill or ReplacingSkill; that shape writes through the reference returned by Field. The
 * texts read the finished Skills.Totals, so they are right only after Calculate has run. Some also
 * read a component of the player's character and return SkillTrees.NoCharacter when there is none.
 */
namespace Draskel.Accounts;

public sealed class SkillTreeUpgradeAgility : ShorteningSkill
{
    /// <summary>
    /// With a cooldown of 2 s, steps of -10 and -10 and one of them done, this gives "1.8s &gt;
    /// 1.6s".
    /// </summary>
    public override string GetNextStepValue() =>
        Skills.TryRead(out Dash dash) ? Shrinking(dash.CooldownDash.ToFloat()) : SkillTrees.NoCharacter;

    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.DashCooldownModifier;
}

public sealed class SkillTreeUpgradeArmorUnlock : SkillTreeUpgrade
{
    public override string GetNextStepValue() => "Unlock Armor Slot";
    internal override void CalculateUpgrade(ref UpgradeStats totals) => totals.ArmorSlotUnlock = CurrentLevel > 0;
}

public sealed class SkillTreeUpgradeBag : CellSkill
{
    /// <summary>
    /// Totals hold only the gained cells, so the starting grid is added here: 20 basic cells, 5
    /// gained and a next step of 5 give "25 &gt; 30 slots".
    /// </summary>
    public override string GetNextStepValue()
    {
        var now = Skills.Totals.BackpackSlotModifier + Skills.BasicCells;
        return $"{now} > {Text(now + Next)} slots";
    }

    protected override ref ushort Field(ref UpgradeStats totals) => ref totals.BackpackSlotModifier;
}

public sealed class SkillTreeUpgradeCrawlSpeed : GrowingSkill
{
    /// <summary>
    /// Without a start value the text shows the bonus alone: steps of 5 and 10 give "5% &gt; 15%"
    /// at level 1.
    /// </summary>
    public override string GetNextStepValue() => Growth("%");
    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.CrawlSpeedModifier;
}

public sealed class SkillTreeUpgradeDashUnlock : SkillTreeUpgrade
{
    public override string GetNextStepValue() => "Unlock Dash";
    /// <summary>
    /// Any level above zero sets the flag. The step's value isn't read, yet TimedUpgrade.Check
    /// still demands one above zero.
    /// </summary>
    internal override void CalculateUpgrade(ref UpgradeStats totals) => totals.DashAvailable = CurrentLevel > 0;
}

public sealed class SkillTreeUpgradeDodge : ReplacingSkill
{
    public override string GetNextStepValue()
    {
        if (!Skills.TryRead(out Dodge dodge)) return SkillTrees.NoCharacter;
        var start = dodge.InitialChances.ToFloat();
        // The next step replaces the current one, so it is added to the start and not to the
        // present total. A start of 5 with steps 3 and 7 gives "8% > 12%" at level 1.
        return $"{Text(MathF.Abs(start + Skills.Totals.DodgeChanceModifier.ToFloat()))}% > {Text(MathF.Abs(start + Next))}%";
    }

    public override string GetNextStepValueSimple() => $"+{Text(Next)}%";
    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.DodgeChanceModifier;
}

/// <summary>
/// SkillTrees starts with one gear slot, so an unlearnt skill offers "Unlock Gear Slot 2". A step
/// of 1 brings the count to 2, and the text becomes "Maxed".
/// </summary>
public sealed class SkillTreeUpgradeGearUnlock : SlotSkill
{
    protected override string Slot => "Gear Slot";
    protected override ref ushort Field(ref UpgradeStats totals) => ref totals.GearSlotUnlock;
}

public sealed class SkillTreeUpgradeHealForRevive : GrowingSkill
{
    public override string GetNextStepValue() => Growth("hp");
    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.HpGainWhenReviveModifier;
}

public sealed class SkillTreeUpgradeHealth : GrowingSkill
{
    /// <summary>
    /// Without a character the start is 0, so the text shows only the bonus, "10hp &gt; 20hp"
    /// instead of "110hp &gt; 120hp" for a maximum of 100.
    /// </summary>
    public override string GetNextStepValue() => Growth("hp", Skills.TryRead(out Health health) ? health.MaxValue : 0);
    public override string GetNextStepValueSimple() => $"+{Text(Next)}hp";
    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.HealthModifier;
}

public sealed class SkillTreeUpgradePocketSecure : CellSkill
{
    public override string GetNextStepValue()
    {
        var now = Skills.Totals.PocketSlotUnlock;
        // The cast drops fractions just as CellSkill does when it adds the step, so text and
        // totals agree.
        return $"{now} slots > {now + (int)Next} slots";
    }

    protected override ref ushort Field(ref UpgradeStats totals) => ref totals.PocketSlotUnlock;
}

public sealed class SkillTreeUpgradeQuickItemActionUnlock : SlotSkill
{
    protected override string Slot => "Quick Item Slot";
    protected override ref ushort Field(ref UpgradeStats totals) => ref totals.QuickItemSlotUnlock;
}

/// <summary>Changes the time to reload. Only whole percentages above zero work, and they make reloading slower. So this skill isn't ready to be offered to
/// players.</summary>
public sealed class SkillTreeUpgradeQuickload : SkillTreeUpgrade
{
    public override string GetNextStepValue() => $"{Text(Last)}% > {Text(Next)}%";

    internal override void CalculateUpgrade(ref UpgradeStats totals)
    {
        foreach (var step in Reached) totals.ReloadSpeedModifier += (ushort)(int)step.Value;
    }
}

public sealed class SkillTreeUpgradeRunning : GrowingSkill
{
    public override string GetNextStepValue() => Growth("%");
    public override string GetNextStepValueSimple() => $"+{Text(Next)}%";
    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.SpeedModifier;
}

public sealed class SkillTreeUpgradeSeeker : HasteningSkill
{
    /// <summary>
    /// The rate is turned into seconds per discovery: a rate of 0.5 gives 2 s, which a first step
    /// of -25 shortens to 2 / 1.25 = 1.6 s. It comes from the rules, so no character is needed.
    /// </summary>
    public override string GetNextStepValue() => Shrinking(1 / Skills.Rules.Balancing.DiscoveryRate.ToFloat());
    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.DiscoverItemsModifier;
}

public sealed class SkillTreeUpgradeSpeedRevive : HasteningSkill
{
    public override string GetNextStepValue() =>
        Skills.TryRead(out LastStand stand) ? Shrinking(stand.RecoveryDuration.ToFloat()) : SkillTrees.NoCharacter;

    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.ReviveCooldownModifier;
}

public sealed class SkillTreeUpgradeSpreadWeapon : GrowingSkill
{
    public override string GetNextStepValue() => Growth("%");
    public override string GetNextStepValueSimple() => $"+{Text(Next)}% steadier";
    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.BulletSpreadModifier;
}

/// <summary>Enlarges one grid of the stash. The value of a step is how many cells the grid has gained by all steps up to this one.</summary>
public sealed class SkillTreeUpgradeStashSlots : SkillTreeUpgrade
{
    public ClientInventory.TypeInventory TypeInventory { get; init; }
    /// <summary>
    /// SkillTrees.GetStashCells sums this over the upgrades for one grid. Step values are running
    /// totals, so only the last one done counts.
    /// </summary>
    public int Cells => (int)Last;

    private int BasicCells
    {
        get
        {
            var sizes = Skills.Rules.Balancing;
            var size = TypeInventory switch
            {
                ClientInventory.TypeInventory.Weapon => sizes.WeaponInventorySize,
                ClientInventory.TypeInventory.Armor => sizes.ArmorInventorySize,
                ClientInventory.TypeInventory.ActionItem => sizes.ActionItemInventorySize,
                ClientInventory.TypeInventory.PassiveItem => sizes.PassiveItemInventorySize,
                _ => default,
            };
            return size.X * size.Y;
        }
    }

    /// <summary>
    /// Both sides start from the basic size, because Next already includes the earlier steps. With
    /// 20 basic cells and steps 5 and 15, level 1 gives "25 slots &gt; 35 slots".
    /// </summary>
    public override string GetNextStepValue() => $"{BasicCells + Cells} slots > {BasicCells + (int)Next} slots";

    /// <summary>
    /// Stays empty because stash cells aren't part of the totals; they are read through Cells.
    /// </summary>
    internal override void CalculateUpgrade(ref UpgradeStats totals) { }
}

public sealed class SkillTreeUpgradeWeaponDamage : ReplacingSkill
{
    /// <summary>
    /// The right side is Next alone, since a new step replaces the old: steps 5 and 12 give "5%
    /// &gt; 12%" at level 1.
    /// </summary>
    public override string GetNextStepValue() =>
        $"{Text(MathF.Abs(Skills.Totals.WeaponDamageModifier.ToFloat()))}% > {Text(MathF.Abs(Next))}%";

    public override string GetNextStepValueSimple() => $"+{Text(Next)}%";
    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.WeaponDamageModifier;
}
