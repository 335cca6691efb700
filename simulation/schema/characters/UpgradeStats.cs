namespace Draskel.Simulation;

/// All that the skill tree gives a character.
[Record(Seed = 521)]
public partial struct UpgradeStats
{
    public ushort GearSlotUnlock;         // passive slots
    public ushort GoldPerEnemyModifier;
    public ushort PackpackSlotModifier;   // cells
    public ushort PocketSlotUnlock;       // cells of the pockets
    public ushort QuickItemSlotUnlock;    // quick-action slots
    private readonly short _gap;
    public Bool32 ArmorSlotUnlock;
    public Bool32 DashAvailable;
    public Bool32 SecondWeaponSlotUnlock;
    public Bool32 SquadManInfoUnlock;
    private readonly int _gap2;
    public Fixed BulletSpreadModifier;
    public Fixed CrawlSpeedModifier;
    public Fixed DashCooldownModifier;
    public Fixed DiscoverItemsModifier;
    public Fixed DodgeChanceModifier;     // percent
    public Fixed GoldStackModifier;
    public Fixed HealthModifier;          // points
    public Fixed HpGainWhenReviveModifier;
    public Fixed ReloadSpeedModifier;     // percent
    public Fixed ReviveCooldownModifier;
    public Fixed SpeedHealingModifier;
    public Fixed SpeedModifier;
    public Fixed TrinketConversionModifier;
    public Fixed WeaponDamageModifier;
    public Fixed WeaponMovementPenalityModifier;
}

/// The skill tree changed while the headquarters are open.
[Command(12, Sender.Headquarters)]
public partial class UpgradeStatsCommand
{
    public UpgradeStats upgrades;
}
