namespace Draskel.Accounts;

public sealed class SkillTreeUpgrade_Agility : ShorteningSkill
{
    public override string GetNextStepValue() =>
        Skills.TryRead(out Dash dash) ? Shrinking(dash.CooldownDash.ToFloat()) : SkillTrees.NoCharacter;

    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.DashCooldownModifier;
}

public sealed class SkillTreeUpgrade_ArmorUnlock : SkillTreeUpgrade
{
    public override string GetNextStepValue() => "Unlock Armor Slot";
    internal override void CalculateUpgrade(ref UpgradeStats totals) => totals.ArmorSlotUnlock = CurrentLevel > 0;
}

public sealed class SkillTreeUpgrade_Bag : CellSkill
{
    public override string GetNextStepValue()
    {
        var now = Skills.Totals.PackpackSlotModifier + Skills.BasicCells;
        return $"{now} > {Text(now + Next)} slots";
    }

    protected override ref ushort Field(ref UpgradeStats totals) => ref totals.PackpackSlotModifier;
}

public sealed class SkillTreeUpgrade_CrawlSpeed : GrowingSkill
{
    public override string GetNextStepValue() => Growth("%");
    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.CrawlSpeedModifier;
}

public sealed class SkillTreeUpgrade_DashUnlock : SkillTreeUpgrade
{
    public override string GetNextStepValue() => "Unlock Dash";
    internal override void CalculateUpgrade(ref UpgradeStats totals) => totals.DashAvailable = CurrentLevel > 0;
}

public sealed class SkillTreeUpgrade_Dodge : ReplacingSkill
{
    public override string GetNextStepValue()
    {
        if (!Skills.TryRead(out Dodge dodge)) return SkillTrees.NoCharacter;
        var start = dodge.InitialChances.ToFloat();
        return $"{Text(MathF.Abs(start + Skills.Totals.DodgeChanceModifier.ToFloat()))}% > {Text(MathF.Abs(start + Next))}%";
    }

    public override string GetNextStepValueSimple() => $"+{Text(Next)}%";
    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.DodgeChanceModifier;
}

public sealed class SkillTreeUpgrade_GearUnlock : SlotSkill
{
    protected override string Slot => "Gear Slot";
    protected override ref ushort Field(ref UpgradeStats totals) => ref totals.GearSlotUnlock;
}

public sealed class SkillTreeUpgrade_HealForRevive : GrowingSkill
{
    public override string GetNextStepValue() => Growth("hp");
    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.HpGainWhenReviveModifier;
}

public sealed class SkillTreeUpgrade_Health : GrowingSkill
{
    public override string GetNextStepValue() => Growth("hp", Skills.TryRead(out Health health) ? health.MaxValue : 0);
    public override string GetNextStepValueSimple() => $"+{Text(Next)}hp";
    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.HealthModifier;
}

public sealed class SkillTreeUpgrade_PocketSecure : CellSkill
{
    public override string GetNextStepValue()
    {
        var now = Skills.Totals.PocketSlotUnlock;
        return $"{now} slots > {now + (int)Next} slots";
    }

    protected override ref ushort Field(ref UpgradeStats totals) => ref totals.PocketSlotUnlock;
}

public sealed class SkillTreeUpgrade_QuickItemActionUnlock : SlotSkill
{
    protected override string Slot => "Quick Item Slot";
    protected override ref ushort Field(ref UpgradeStats totals) => ref totals.QuickItemSlotUnlock;
}

/// <summary>Changes the time to reload. Only whole percentages above zero work, and they make reloading slower. So this skill isn't ready to be offered to
/// players.</summary>
public sealed class SkillTreeUpgrade_Quickload : SkillTreeUpgrade
{
    public override string GetNextStepValue() => $"{Text(Last)}% > {Text(Next)}%";

    internal override void CalculateUpgrade(ref UpgradeStats totals)
    {
        foreach (var step in Reached) totals.ReloadSpeedModifier += (ushort)(int)step.Value;
    }
}

public sealed class SkillTreeUpgrade_Running : GrowingSkill
{
    public override string GetNextStepValue() => Growth("%");
    public override string GetNextStepValueSimple() => $"+{Text(Next)}%";
    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.SpeedModifier;
}

public sealed class SkillTreeUpgrade_Seeker : ShorteningSkill
{
    public override string GetNextStepValue() => Shrinking(Skills.Rules.Balancing.discoveryRate.ToFloat());
    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.DiscoverItemsModifier;
}

public sealed class SkillTreeUpgrade_SpeedRevive : ShorteningSkill
{
    public override string GetNextStepValue() =>
        Skills.TryRead(out LastStand stand) ? Shrinking(stand.RecoveryDuration.ToFloat()) : SkillTrees.NoCharacter;

    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.ReviveCooldownModifier;
}

public sealed class SkillTreeUpgrade_SpreadWeapon : GrowingSkill
{
    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.BulletSpreadModifier;
}

/// <summary>Enlarges one grid of the stash. The value of a step is how many cells the grid has gained by all steps up to this one.</summary>
public sealed class SkillTreeUpgrade_StashSlots : SkillTreeUpgrade
{
    public ClientInventory.TypeInventory typeInventory { get; init; }
    public int Cells => (int)Last;

    private int BasicCells
    {
        get
        {
            var sizes = Skills.Rules.Balancing;
            var size = typeInventory switch
            {
                ClientInventory.TypeInventory.Weapon => sizes.weaponInventorySize,
                ClientInventory.TypeInventory.Armor => sizes.armorInventorySize,
                ClientInventory.TypeInventory.ActionItem => sizes.actionItemInventorySize,
                ClientInventory.TypeInventory.PassiveItem => sizes.passiveItemInventorySize,
                _ => default,
            };
            return size.x * size.y;
        }
    }

    public override string GetNextStepValue() => $"{BasicCells + Cells} slots > {BasicCells + (int)Next} slots";

    internal override void CalculateUpgrade(ref UpgradeStats totals) { }
}

public sealed class SkillTreeUpgrade_WeaponDamage : ReplacingSkill
{
    public override string GetNextStepValue() =>
        $"{Text(MathF.Abs(Skills.Totals.WeaponDamageModifier.ToFloat()))}% > {Text(MathF.Abs(Next))}%";

    public override string GetNextStepValueSimple() => $"+{Text(Next)}%";
    protected override ref Fixed Field(ref UpgradeStats totals) => ref totals.WeaponDamageModifier;
}
