namespace Draskel.Simulation;

public partial struct UpgradeStats
{
    /// Each skill within its limit, to both sides.
    public readonly UpgradeStats AtMost(in UpgradeStats most)
    {
        var skills = this;
        Limit(ref skills.GearSlotUnlock, most.GearSlotUnlock);
        Limit(ref skills.GoldPerEnemyModifier, most.GoldPerEnemyModifier);
        Limit(ref skills.PackpackSlotModifier, most.PackpackSlotModifier);
        Limit(ref skills.PocketSlotUnlock, most.PocketSlotUnlock);
        Limit(ref skills.QuickItemSlotUnlock, most.QuickItemSlotUnlock);
        Limit(ref skills.BulletSpreadModifier, most.BulletSpreadModifier);
        Limit(ref skills.CrawlSpeedModifier, most.CrawlSpeedModifier);
        Limit(ref skills.DashCooldownModifier, most.DashCooldownModifier);
        Limit(ref skills.DiscoverItemsModifier, most.DiscoverItemsModifier);
        Limit(ref skills.DodgeChanceModifier, most.DodgeChanceModifier);
        Limit(ref skills.GoldStackModifier, most.GoldStackModifier);
        Limit(ref skills.HealthModifier, most.HealthModifier);
        Limit(ref skills.HpGainWhenReviveModifier, most.HpGainWhenReviveModifier);
        Limit(ref skills.ReloadSpeedModifier, most.ReloadSpeedModifier);
        Limit(ref skills.ReviveCooldownModifier, most.ReviveCooldownModifier);
        Limit(ref skills.SpeedHealingModifier, most.SpeedHealingModifier);
        Limit(ref skills.SpeedModifier, most.SpeedModifier);
        Limit(ref skills.TrinketConversionModifier, most.TrinketConversionModifier);
        Limit(ref skills.WeaponDamageModifier, most.WeaponDamageModifier);
        Limit(ref skills.WeaponMovementPenalityModifier, most.WeaponMovementPenalityModifier);
        skills.ArmorSlotUnlock &= most.ArmorSlotUnlock;
        skills.DashAvailable &= most.DashAvailable;
        skills.SecondWeaponSlotUnlock &= most.SecondWeaponSlotUnlock;
        skills.SquadManInfoUnlock &= most.SquadManInfoUnlock;
        return skills;
    }

    private static void Limit(ref ushort skill, ushort most) => skill = Math.Min(skill, most);

    private static void Limit(ref Fixed skill, Fixed most) => skill = Fixed.Clamp(skill, -most, most);
}
